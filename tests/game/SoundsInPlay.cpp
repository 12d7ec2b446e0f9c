#include <gmock/gmock.h>

#include <random>
#include <utility>
#include <vector>

#include "HeardSound.h"
#include "LibraryModules.h"
#include "Places.h"
#include "PlayedLevel.h"
#include "PopupGameOverWin.h"
#include "QVAds.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"

namespace {

constexpr double kMinute = 60'000;
constexpr double kQuietEnd = 5000;  // for what still rings
constexpr double kFrame = 50;       // the sound is rendered as it is, however long the frames

/// A minute of a level as it is played: chains of two to nine links and all that follows from them.
class SoundsInPlay : public TestApplication {
 protected:
  Recording playMinute(unsigned seed) {
    restart();
    addLibraryModules();
    QVAudio->loadSound(kBGMGame);
    dice.seed(seed);
    takeHeard();
    QVAudio->playSound(kBGMGame);
    now = 0;
    playPowerUp(3);  // a boost
    while (now < kMinute - kQuietEnd) playMove();
    wait(kMinute - now);
    return takeHeard();
  }

 private:
  static constexpr std::size_t kLengths[] = {2, 3, 3, 4, 4, 5, 6, 7, 9};
  static constexpr std::size_t kPowerUp = 9;

  void playMove() {
    wait(between(1200, 3200));
    const std::size_t length = kLengths[dice() % std::size(kLengths)];
    const double apart = between(100, 220);
    for (std::size_t i = 0; i < length; ++i) {
      QVAudio->playSound(kSFXAddBlockToPath[i]);
      wait(apart);
    }
    if (length == kPowerUp) QVAudio->playSound(kSFXReachPowerUpTrigger);
    wait(150);
    QVAudio->playSound(happens(0.8) ? SoundVariants(kSFXReachCombineSingleBlock)
                                    : SoundVariants(kSFXReachCombineDoubleBlock));
    if (happens(0.3)) QVAudio->playSound(kSFXLumpDamage);
    if (happens(0.15)) QVAudio->playSound(kSFXLumpClear);
    if (happens(0.2)) {
      wait(500);
      QVAudio->playSound(kSFXCrystal);
    }
    if (length == kPowerUp) playPowerUp(1);
    if (happens(0.15)) playBlasts();
  }

  /// Orbs rise together, leave, and land together.
  void playPowerUp(int orbs) {
    for (int i = 0; i < orbs; ++i) QVAudio->playSound(kSFXPowerUp[0]);
    wait(700);
    QVAudio->playSound(kSFXPowerUp[1]);
    wait(500);
    for (int i = 0; i < orbs; ++i) QVAudio->playSound(kSFXPowerUp[2]);
    wait(300);
  }

  /// One blaster sets off two more.
  void playBlasts() {
    wait(1000);
    for (const int blasters : {1, 2}) {
      for (int i = 0; i < blasters; ++i) {
        QVAudio->playSound(kSFXExplosion);
        QVAudio->playSound(kSFXPowerUpBlaster);
      }
      wait(120);
    }
  }

  void wait(double milliseconds) {
    advance(milliseconds, kFrame);
    now += milliseconds;
  }
  double between(double least, double most) {
    return least + (most - least) * static_cast<double>(dice()) / static_cast<double>(dice.max());
  }
  bool happens(double chance) { return between(0, 1) < chance; }

  std::minstd_rand dice;
  double now = 0;
};

TEST_F(SoundsInPlay, MusicAndEffectsTogetherAreLoudEnoughAndNeverOverload) {
  for (const unsigned seed : {1u, 2u, 3u}) {
    SCOPED_TRACE(seed);
    const Recording minute = playMinute(seed);
    const double loudness = wholeLoudnessOf(minute);
    const double peak = inDecibels(peakOf(minute));
    EXPECT_GT(loudness, -19);
    EXPECT_LT(loudness, -16);
    EXPECT_LT(peak, -1);
  }
}

/// Sounds as they come while somebody plays.
struct SoundsOfAPlay : PlayedLevel {
  SoundsOfAPlay() { play("tap btPlay\nwait 2000\ntap 160 240\nwait 1000\n"); }

  /// The music counts as one.
  static int heard() {
    int count = 0;
    for (int channel = 1; channel <= Audio::kChannels; ++channel) count += app().audio.isPlaying(channel);
    return count;
  }
};

TEST_F(SoundsOfAPlay, TheMusicChangesWithTheScreenAndPlaysOnUnderTheResult) {
  ASSERT_EQ(heard(), 1);
  playUntil<PopupGameOverWin>();
  advance(10000);
  EXPECT_EQ(heard(), 1) << "the jingle is over";
  play("tap btNext\nwait 1000\n");
  EXPECT_EQ(screen(), mapScreenScriptFile);
  EXPECT_EQ(heard(), 1);
}

TEST_F(SoundsOfAPlay, AWinThatIsCountedWhenThePlayerHasGoneBringsNoJingle) {
  play("tap btPause\nwait 600\n");
  const Ref<Block> creature = grid().available.findMove().front();
  for (int i = 0; i < 40; ++i) QVNotification->notify(kGridRemovedBlockWithPowerUpNotification, creature, 0, 0);
  ASSERT_TRUE(find<Game>()->isOver());
  advance(5000);
  play("tap btMap\nwait 400\n");
  EXPECT_EQ(heard(), 1);
}

TEST_F(SoundsOfAPlay, AVideoThatComesWhileTheMapAppearsOnlyInterruptsItsMusic) {
  app().scenes.gotoScene(mapScreenScriptFile, {.time = 800});
  advance(400);
  QVNotification->notify(kQVAdsWillStartVideo);
  advance(1000);
  EXPECT_EQ(heard(), 0);
  QVNotification->notify(kQVAdsDidStopVideo);
  advance(1000);
  EXPECT_EQ(heard(), 1);
}

TEST_F(SoundsOfAPlay, TheMapIsHeardWhenAFingerPicksItUpAndWhenItLetsGo) {
  app().scenes.gotoScene(mapScreenScriptFile, {.time = 0});
  advance(2000);
  ASSERT_EQ(heard(), 1) << "the music";
  app().touches.feed(TouchPhase::kBegan, {3, 300});
  EXPECT_EQ(heard(), 2);
  advance(2000);
  ASSERT_EQ(heard(), 1);
  app().touches.feed(TouchPhase::kEnded, {3, 300});
  EXPECT_EQ(heard(), 2);
}

TEST_F(SoundsOfAPlay, OozeThatGoesInSeveralPlacesIsHeardOnce) {
  constexpr int kLevelWithOoze = 40;
  GameLevelsManager->setLevel(kLevelWithOoze);
  app().scenes.gotoScene(gameScreenScriptFile, {.time = 0});
  advance(4000);
  std::vector<Ref<Block>> blocks = grid().space.all();
  std::erase_if(blocks, [](const Ref<Block>& block) { return !grid().hasOoze(block->col, block->row); });
  const int before = heard();
  for (const std::size_t i : {0, 1, 2}) grid().removeBlock(*blocks.at(i));
  EXPECT_EQ(heard(), before + 1);
}

TEST_F(SoundsOfAPlay, AVideoDoesNotSwallowTheMusicOfTheHomeScreen) {
  struct Videos final : Adverts {
    bool showInterstitialIfNoCredits(const std::string&) override {
      QVNotification->notify(kQVAdsWillStartVideo);
      return true;
    }
  };
  QVAds.bind(make<Videos>());
  QVSettings->write(kLastLevelReached, 7);
  app().scenes.gotoScene(homeScreenScriptFile, {.time = 0});
  advance(100);
  EXPECT_EQ(heard(), 0);
  QVNotification->notify(kQVAdsDidStopVideo);
  EXPECT_EQ(heard(), 1);
}

}  // namespace
