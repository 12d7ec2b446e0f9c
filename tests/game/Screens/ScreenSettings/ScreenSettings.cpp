#include "ScreenSettings.h"

#include <gmock/gmock.h>

#include "Audio.h"
#include "Constants.h"
#include "LocalNotifier.h"
#include "NativeInterface.h"
#include "Places.h"
#include "QVAudio.h"
#include "QVLocalNotifications.h"
#include "StartedGame.h"

namespace {

using testing::IsEmpty;

struct ScreenSettingsTest : StartedGame {
  /// The rows in which a tick is shown.
  static std::string ticks() {
    std::string rows;
    std::istringstream lines(app().stage.describe());
    for (std::string line, before; std::getline(lines, line); before = line) {
      const bool isShown = before.find("hidden") == line.npos;
      if (isShown && line.find("\"checked_pressed\"") != line.npos) rows += "x";
      if (isShown && line.find("\"checked_notpressed\"") != line.npos) rows += "-";
    }
    return rows;
  }
  /// What can still be heard when all effects are over.
  bool isMusicPlaying() {
    advance(3000);
    for (int channel = 1; channel <= Audio::kChannels; ++channel) {
      if (app().audio.isPlaying(channel)) return true;
    }
    return false;
  }
};

constexpr char kOpenSettings[] = "tap btSettings\nwait 500\n", kGoBack[] = "tap btBack\nwait 500\n";
constexpr char kTapMusic[] = "tap btMusic\nwait 100\n", kTapSounds[] = "tap btSounds\nwait 100\n",
               kTapAlerts[] = "tap btAlerts\nwait 100\n";

TEST_F(ScreenSettingsTest, MusicThatWasSwitchedOffStaysOff) {
  EXPECT_TRUE(isMusicPlaying());
  play(std::string(kOpenSettings) + kTapMusic);
  EXPECT_EQ(ticks(), "-xx");
  EXPECT_FALSE(isMusicPlaying());
  play(kGoBack);
  EXPECT_EQ(screen(), homeScreenScriptFile);
  EXPECT_FALSE(isMusicPlaying());

  startAgain();
  EXPECT_FALSE(isMusicPlaying());
  play(kOpenSettings);
  EXPECT_EQ(ticks(), "-xx");
  play(kTapMusic);
  EXPECT_EQ(ticks(), "xxx");
  EXPECT_TRUE(isMusicPlaying());
}

TEST_F(ScreenSettingsTest, SwitchesActAtOnce) {
  play(kOpenSettings);
  play(kTapSounds);
  EXPECT_EQ(ticks(), "x-x");
  EXPECT_FALSE(QVAudio->getEnableSfx());

  app().notifier.schedule(5000, {});
  play(kTapAlerts);
  EXPECT_EQ(ticks(), "x--");
  EXPECT_THAT(app().notifier.pending(), IsEmpty());
  play(kTapAlerts);
  EXPECT_TRUE(QVLocalNotifications->getEnableLocalNotifications());
  EXPECT_THAT(app().notifier.pending(), IsEmpty());
}

TEST_F(ScreenSettingsTest, RestoreAsksTheStore) {
  play(std::string(kOpenSettings) + "tap btRestore\nwait 100\n");
  EXPECT_TRUE(app().native.isActivityIndicatorShown());
  EXPECT_EQ(takePrinted(), "");
}

TEST_F(ScreenSettingsTest, BackKeyLeadsHomeAndThenAsks) {
  play(std::string(kOpenSettings) + "key back\nwait 500\n");
  EXPECT_EQ(screen(), homeScreenScriptFile);
  play("key back\n");
  EXPECT_NE(app().native.alert(), nullptr);
}

}  // namespace
