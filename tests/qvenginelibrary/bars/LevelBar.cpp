#include "LevelBar.h"

#include <gmock/gmock.h>

#include "BarTest.h"
#include "QVAudio.h"
#include "QVStyle.h"

using testing::ElementsAre;

namespace {

constexpr SoundInfo kFilling{.file = "assets/Sounds/snd_results_level_cleared_mus_theme.ogg", .loops = -1};
constexpr SoundInfo kFull{.file = "assets/Sounds/snd_menu_button_generic.ogg"};

struct LevelBarTest : BarTest {
  static LevelBarStyle style() {
    return {.text = TextStyle{.size = 12}, .background = picture(100, 20), .fill = picture(100, 20)};
  }
  /// One that shows a percent as a unit.
  Ref<LevelBar> bar(LevelBarParams params = {}) {
    params.minX = -100;
    return app().stage.insert(QVStyle->newLevelBar(style(), params));
  }
  int soundsPlaying() {
    int playing = 0;
    for (int channel = 1; channel <= Audio::kChannels; ++channel) playing += app().audio.isPlaying(channel);
    return playing;
  }
};

TEST_F(LevelBarTest, ShowsLevelAndPercentage) {
  const auto plain = bar();
  EXPECT_EQ(plain->levelTextLabel->text(), "LEVEL 01");
  EXPECT_EQ(plain->fill->x, -100);
  EXPECT_FALSE(plain->isBusy);
  EXPECT_EQ(bar({.initialPercent = 50})->fill->x, -50);

  const double end = plain->levelTextLabel->contentBounds().xMax;
  plain->setLevelString(1000);
  EXPECT_NEAR(plain->levelTextLabel->contentBounds().xMax, end, 0.01);
}

TEST_F(LevelBarTest, FillsInTheTimeOfTheWayAndEmptiesAtOnce) {
  const auto level = bar({.initialPercent = 40});
  const std::pair<double, double> cases[] = {{12, 720}, {5, 300}};
  for (const auto& [timeFactor, time] : cases) {
    level->setPercentComplete({.percent = 40, .notAnimated = true});
    level->setPercentComplete({.percent = 100, .timeFactor = timeFactor});
    advance(time - 10, 10);
    EXPECT_TRUE(level->isBusy);
    advance(20, 10);
    EXPECT_FALSE(level->isBusy);
    EXPECT_EQ(level->fill->x, 0);
  }
  level->setPercentComplete(20);
  advance(20, 10);
  EXPECT_EQ(level->fill->x, -80);
}

TEST_F(LevelBarTest, RequestsWaitForAFillWithoutACallback) {
  const auto level = bar();
  std::vector<std::string> done;
  level->setPercentComplete(10, [&] { done.push_back("10"); });
  level->setPercentComplete({.percent = 30, .onStart = [&] { done.push_back("to 30"); }});
  level->addCallbackToActionBuffer([&] { done.push_back("other"); });
  EXPECT_THAT(done, ElementsAre());
  advance(600, 10);
  EXPECT_THAT(done, ElementsAre("10"));
  level->stop();  // there is nothing to stop
  level->setPercentComplete(20);
  advance(600, 10);
  EXPECT_THAT(done, ElementsAre("10", "to 30", "other"));
  EXPECT_EQ(level->fill->x, -70);
}

TEST_F(LevelBarTest, LevelUpFillsTheBarAndBeginsAnew) {
  QVAudio->loadSound(kFilling);
  QVAudio->loadSound(kFull);
  const auto level = bar({.initialPercent = 50});
  bool isDone = false;
  level->levelUp(
      {.level = 3, .sound = &kFull, .barSound = &kFilling, .barSoundVolume = 0.5, .callback = [&] { isDone = true; }});
  level->setPercentComplete(10);
  advance(500, 10);
  EXPECT_EQ(level->levelTextLabel->text(), "LEVEL 01");
  EXPECT_EQ(soundsPlaying(), 1);
  EXPECT_THAT(level->sounds, ElementsAre(&kFilling));
  advance(120, 10);
  EXPECT_TRUE(isDone);
  EXPECT_EQ(level->levelTextLabel->text(), "LEVEL 03");
  EXPECT_THAT(level->sounds, ElementsAre(&kFilling, &kFull));
  advance(200, 10);
  EXPECT_EQ(level->fill->x, -90);
  advance(5000);
  EXPECT_EQ(soundsPlaying(), 0);
}

TEST_F(LevelBarTest, TheNextFillKeepsTheSoundTheyShare) {
  QVAudio->loadSound(kFilling);
  const auto level = bar();
  level->setPercentComplete({.percent = 10, .sound = &kFilling});
  level->setPercentComplete({.percent = 50, .sound = &kFilling});
  advance(300, 10);
  EXPECT_EQ(soundsPlaying(), 1);
  level->destroy();
  EXPECT_EQ(soundsPlaying(), 0);
}

TEST_F(LevelBarTest, StopsHalfWayAndGoesOnFromThere) {
  const auto level = bar();
  level->setPercentComplete(100, [] { FAIL() << "it was stopped"; });
  level->setPercentComplete(0);
  advance(600, 10);
  level->stop();
  EXPECT_NEAR(*level->currentPercent, 50, 1);
  level->setPercentComplete(100);
  advance(550, 10);
  EXPECT_TRUE(level->isBusy);
  advance(100, 10);
  EXPECT_EQ(level->fill->x, 0);
}

TEST_F(LevelBarTest, CanBeRemovedInItsOwnCallbacks) {
  const auto asked = {
      +[](LevelBar& level, const Callback<>& remove) { level.setPercentComplete(50, remove); },
      +[](LevelBar& level, const Callback<>& remove) { level.setPercentComplete({.percent = 50, .onStart = remove}); },
      +[](LevelBar& level, const Callback<>& remove) {
        level.setPercentComplete({.percent = 50, .notAnimated = true, .callback = remove});
      },
      +[](LevelBar& level, const Callback<>& remove) { level.levelUp({.onStart = remove}); },
      +[](LevelBar& level, const Callback<>& remove) { level.levelUp(2, remove); },
  };
  for (const auto ask : asked) {
    const Weak<LevelBar> level(bar());
    ask(*level.get(), [level] { level->destroy(); });
    if (level) level->setPercentComplete(80);
    advance(1500);
    EXPECT_FALSE(level);
  }
  EXPECT_EQ(takePrinted(), "");
}

TEST_F(LevelBarTest, SaysWhichPictureIsMissing) {
  LevelBarStyle broken = style();
  broken.fill = {.name = "missing.png", .width = 10, .height = 10};
  try {
    QVStyle->newLevelBar(broken);
    FAIL();
  } catch (const Error& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr("ERROR : QVStyle : newLevelBar - Cant find level bar fill\n"));
  }
}

}  // namespace
