/*
 * Restarts the application with invented system facts and checks what the modules make of them:
 * the platform flags, the visible part of the screen and the entry meant for the current store.
 * The facts go in with the restart, while the store and configuration flags are set after it and
 * before the values that depend on them are read.
 */
#include "QVDevices.h"

#include "LibraryModules.h"
#include "NativeInterface.h"
#include "QVConfigSelectorByStore.h"
#include "QVConfiguration.h"
#include "QVScreenDimensions.h"
#include "TestApplication.h"

class QVDevicesTest : public TestApplication {
 protected:
  // Starts from the usual test settings, replaces only the facts, and adds the modules again for
  // the new run.
  void restartAs(SystemFacts facts) {
    ApplicationSettings settings = testSettings();
    settings.facts = std::move(facts);
    restart(std::move(settings));
    addLibraryModules();
  }
};

TEST_F(QVDevicesTest, KnowsPhonesFromTabletsAndOldFromNew) {
  struct Case {
    const char* description;
    SystemFacts facts;
    bool Platform::*system;  // the one flag that is set
    bool isTablet;
    bool hasHighPrecision;
    int majorVersion;
  };
  // A display of 4 by 6 inches makes a tablet and one of 4 by 5 does not; without a size it is a
  // phone. The iPhone numbers must be compared as numbers, since as text "10" would come before
  // "4". A missing version counts as 0.
  const Case kCases[] = {
      {"android tablet",
       {.platformName = "Android", .systemVersion = "4.4.2", .displayWidthInches = 4, .displayHeightInches = 6},
       &Platform::android,
       true,
       false,
       4},
      {"android phone",
       {.platformName = "Android", .systemVersion = "5", .displayWidthInches = 4, .displayHeightInches = 5},
       &Platform::android,
       false,
       false,
       5},
      {"android without a display size", {.platformName = "Android"}, &Platform::android, false, false, 0},
      {"iPad", {.platformName = "iPhone OS", .model = "iPad", .systemVersion = "10.3"}, &Platform::ios, true, true, 10},
      {"old iPhone", {.platformName = "iPhone OS", .architecture = "iPhone4,1"}, &Platform::ios, false, false, 0},
      {"new iPhone", {.platformName = "iPhone OS", .architecture = "iPhone10,3"}, &Platform::ios, false, true, 0},
      {"iPod", {.platformName = "iPhone OS", .architecture = "iPod4,1"}, &Platform::ios, false, false, 0},
      {"Windows phone", {.platformName = "WinPhone"}, &Platform::winphone, false, true, 0},
      {"desktop", {.platformName = "Linux"}, nullptr, false, true, 0},
  };
  for (const Case& expected : kCases) {
    SCOPED_TRACE(expected.description);
    restartAs(expected.facts);
    // For the desktop the expected flag is null and equals none of these, so all five must be off.
    for (const auto flag : {&Platform::android, &Platform::ios, &Platform::win, &Platform::mac, &Platform::winphone}) {
      EXPECT_EQ((*platform).*flag, flag == expected.system);
    }
    EXPECT_EQ(platform->tablet, expected.isTablet);
    EXPECT_EQ(platform->shouldEnableHighP, expected.hasHighPrecision);
    EXPECT_EQ(platform->majorVersion, expected.majorVersion);
  }
}

TEST_F(QVDevicesTest, MeasuresTheVisibleScreen) {
  // At two pixels a unit, 1136 pixels are 568 units. The 88 beyond 480 are split evenly, so the
  // screen runs from -44 to 524 and its centre stays at 240.
  restartAs({.platformName = "iPhone OS", .windowWidth = 640, .windowHeight = 1136});
  EXPECT_EQ(screenTop, -44);
  EXPECT_EQ(screenHeight, 568);
  EXPECT_EQ(screenBottom, 524);
  EXPECT_EQ(screenWidth, 320);
  EXPECT_EQ(centerY, 240);

  // The Kindle loses 10 units at the bottom only, which moves the centre up to 470 / 2 = 235.
  restartAs({.platformName = "Android", .model = "Kindle Fire", .windowWidth = 320, .windowHeight = 480});
  EXPECT_EQ(centerY, 235);
  EXPECT_EQ(screenBottom, 470);
}

TEST_F(QVDevicesTest, GainsThePlaceOfTheSystemsBars) {
  restartAs({.platformName = "Android", .windowWidth = 320, .windowHeight = 480});
  *QVStore = {.google = true};
  configQV->forceImmersive = true;
  int requests = 0;
  app().native.hideSystemBars.replace([&] { ++requests; });
  // Reading the height is what brings the first request to hide the bars, so the flags and the
  // counter have to be in place before it.
  EXPECT_EQ(screenHeight, 480);
  EXPECT_EQ(requests, 1);

  Event resized("resize");
  for (const int height : {520, 500}) {  // the second time only scales what is there
    app().window.resize(320, height);
    app().events.dispatch(resized);
    EXPECT_EQ(screenHeight, 520);
    EXPECT_EQ(screenTop, -20);
  }
  application->suspend();
  application->resume();
  // Three requests have joined the first one, over two resizes and one suspend and resume.
  EXPECT_EQ(requests, 4);
}

TEST_F(QVDevicesTest, PicksWhatIsMeantForTheStore) {
  const Record urls{{"urlAndroid", "a"}, {"google", "b"}, {"microsoft", "c"}};
  restartAs({});
  EXPECT_FALSE(QVConfigSelectorByStore->getCurrentStore());
  EXPECT_TRUE(QVConfigSelectorByStore->indexTable(urls).isAbsent());

  restartAs({});
  *QVStore = {.apple = true, .google = true};
  EXPECT_EQ(QVConfigSelectorByStore->getCurrentStore(), Store::kGoogle);
  EXPECT_TRUE(QVConfigSelectorByStore->getMultipleStoresDetected());
  // The mapping decides which key stands for a store: for Google the one for ads leads to
  // "urlAndroid", the default one to "google".
  EXPECT_EQ(QVConfigSelectorByStore->indexTable(urls, QVConfigSelectorByStore->defaultMappings.ads), Value("a"));
  EXPECT_EQ(QVConfigSelectorByStore->indexTable(urls), Value("b"));

  restartAs({});
  *QVStore = {.microsoft = true};
  EXPECT_FALSE(QVConfigSelectorByStore->getMultipleStoresDetected());
  EXPECT_EQ(QVConfigSelectorByStore->indexTable(urls, QVConfigSelectorByStore->defaultMappings.gtm), Value("c"));
}
