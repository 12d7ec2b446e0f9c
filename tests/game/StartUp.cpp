#include "StartUp.h"

#include <gmock/gmock.h>

#include "Constants.h"
#include "GameModules.h"
#include "GiftsManager.h"
#include "LibraryModules.h"
#include "LocalNotifier.h"
#include "NativeInterface.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVConfigSelectorByStore.h"
#include "QVLibrary.h"
#include "QVLocalNotifications.h"
#include "QVSettings.h"
#include "QVShop.h"
#include "QVStoreRedirector.h"
#include "Scenes.h"
#include "TestApplication.h"

using testing::IsEmpty;

namespace {

struct StartUpTest : TestApplication {
  StartUpTest() { application->start(startUp); }
};

TEST_F(StartUpTest, LoadsTheSoundsOfTheFirstScreens) {
  for (const SoundInfo* sound : {&kBGMMenu, &kBGMGame, &kSFXButton, &kSFXExplosion[3], &kSFXCrystal[2]}) {
    EXPECT_TRUE(QVAudio->soundIsLoaded(*sound)) << sound->file.path();
  }
  for (const SoundInfo* sound : {&kSFXCrystal[3], &kSFXLumpClear[0], &kSFXAddBlockToPath[6], &kSFXPowerUpWiper[0]}) {
    EXPECT_FALSE(QVAudio->soundIsLoaded(*sound)) << sound->file.path();
  }
}

TEST_F(StartUpTest, AsksThePlayerBackSevenDaysAfterTheLastVisit) {
  constexpr double kWeek = 604800;
  const auto& pending = app().notifier.pending();
  EXPECT_THAT(pending, IsEmpty());
  for (int visit = 0; visit < 2; ++visit) {
    advance(60'000, 1000);
    application->suspend();
    ASSERT_EQ(pending.size(), 1u);
    EXPECT_EQ(pending[0].time, app().clock.wall() + kWeek);
    EXPECT_EQ(pending[0].content.alert, "Come and play zIzivud Wendrel!");
    EXPECT_EQ(pending[0].content.custom["pretty"], Value("BasicLocalNotification"));
    app().notifier.badge = 1;
    application->resume();
    EXPECT_EQ(app().notifier.badge, 0);
  }
  QVLocalNotifications->setEnableLocalNotifications(false);
  application->suspend();
  EXPECT_THAT(pending, IsEmpty());
}

TEST_F(StartUpTest, CanPlayTheBuildOfAnotherStore) {
  EXPECT_EQ(QVConfigSelectorByStore->getCurrentStore(), Store::kGoogle);
  ApplicationSettings settings = testSettings();
  settings.facts->store = "amazon";
  restart(settings);
  application->start(startUp);
  EXPECT_EQ(QVConfigSelectorByStore->getCurrentStore(), Store::kAmazon);

  std::string opened;
  app().native.fakeOpenUrl = [&](const std::string& url) { return opened = url, true; };
  QVStoreRedirector->redirect({.bundleID = "a.b"});
  EXPECT_EQ(opened, "http://www.amazon.com/gp/mas/dl/android?p=a.b");
}

TEST_F(StartUpTest, EntersTheHomeScreenWhenTheLoadingBarIsFull) {
  ApplicationSettings settings = testSettings();
  settings.facts = SystemFacts::ofMachine("iphone");
  restart(settings);
  application->start(startUp);
  advance(4900);
  EXPECT_EQ(app().scenes.currentName(), "");
  advance(110);
  EXPECT_EQ(app().scenes.currentName(), homeScreenScriptFile);
}

TEST_F(StartUpTest, LivesComeBackThoughAllDelayedCallsAreCancelled) {
  GiftsManager->consumeAGift();
  QVTimer->cancelAll();
  advance(1000 * (kReplenishGiftTime + 1), 100);
  EXPECT_EQ(GiftsManager->numberOfGifts(), kMaxGifts);
}

TEST_F(StartUpTest, GoesOnWhenTheFirstUseOfAServiceFails) {
  for (const std::string service :
       {"QVRegister", "QVRating", "QVMoreGames", "QVAds", "QVShop", "QVCredits", "QVVersionChecker"}) {
    restart();
    app().modules.bind("qvenginelibrary." + service, "something else");
    application->start(startUp);
    advance(100);
    EXPECT_EQ(app().scenes.currentName(), homeScreenScriptFile) << service;
  }
}

TEST_F(StartUpTest, GoesOnWithoutTheReportOfTheInstall) {
  restart();
  addLibraryModules();
  addGameModules();
  app().modules.add("qvenginelibrary.QVRegister", []() -> Value { throw Error("broken"); });
  EXPECT_NO_THROW(app().modules.load(QVLibrary.moduleName()));
  EXPECT_TRUE(QVShop.isLoaded());
}

TEST_F(StartUpTest, LoadsTheNativeServicesOfThePhone) {
  constexpr const char* kServices[] = {"qvenginelibrary.QVNatives.QVAppTracker",
                                       "qvenginelibrary.QVWPWrappers.WPDisplayWrapper"};
  ApplicationSettings settings = testSettings();
  settings.facts = SystemFacts::ofMachine("windowsphone");
  restart(settings);
  application->start(startUp);
  for (const char* service : kServices) EXPECT_TRUE(app().modules.isLoaded(service)) << service;
}

}  // namespace
