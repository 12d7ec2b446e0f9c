#include "QVAudio.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "QVNotification.h"
#include "TestApplication.h"

using testing::AllOf;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr char kTune[] = "assets/Sounds/mus_vizorurezov_menu_theme_loop.ogg";
constexpr char kJingle[] = "assets/Sounds/snd_results_level_cleared_mus_theme.ogg";  // longer than any test waits

constexpr SoundInfo kMusic{.file = kTune, .loops = -1, .isBackground = true, .mediaAPIType = MediaAPIType::kSound};
constexpr SoundInfo kEffect{.file = kJingle, .loops = -1};
constexpr SoundInfo kStubborn{.file = kJingle, .loops = -1, .dontStopSoundWhenDisablingSfx = true};
constexpr std::array kPair = {SoundInfo{.file = kJingle}, SoundInfo{.file = kJingle}};
constexpr std::array kThree = {SoundInfo{.file = kJingle}, SoundInfo{.file = kJingle}, SoundInfo{.file = kJingle}};
constexpr GroupedSound kGroup[] = {kMusic, kEffect, kPair};

struct QVAudioTest : TestApplication {
  QVAudioTest() { start(); }

  void start() {
    addLibraryModules();
    QVAudio->loadSound(kMusic);
    QVAudio->loadSound(kEffect);
    QVAudio->loadSound(kStubborn);
  }
  void startAnew() {
    restart();
    start();
  }

  /// Whether it can be heard.
  bool plays(const SoundInfo& sound) {
    std::vector<int> silenced;
    for (int channel = 1; channel <= Audio::kChannels; ++channel) {
      if (app().audio.isPlaying(channel)) silenced.push_back(channel);
    }
    QVAudio->pauseSound(sound);
    const auto isItsOwn = [](int channel) { return app().audio.isPaused(channel); };
    const bool isHeard = std::ranges::any_of(silenced, isItsOwn);
    for (const int channel : silenced) app().audio.resume(channel);
    return isHeard;
  }
  /// The place in the list of the one that a play chooses.
  template <std::size_t N>
  std::size_t chosen(const SoundVariants& list, const std::array<SoundInfo, N>& members) {
    app().audio.stop();
    QVAudio->playSound(list);
    return static_cast<std::size_t>(
        std::ranges::find_if(members, [this](const SoundInfo& sound) { return plays(sound); }) - members.begin());
  }
};

// --- choosing ---

TEST_F(QVAudioTest, AListByChanceNeverRepeatsItself) {
  std::array<int, 3> counts{};
  std::size_t last = 3;
  for (int i = 0; i < 300; ++i) {
    const std::size_t now = chosen(kThree, kThree);
    ASSERT_LT(now, 3u);
    ASSERT_NE(now, last);
    ++counts[last = now];
  }
  EXPECT_THAT(counts, Each(testing::Gt(60)));
}

TEST_F(QVAudioTest, AListInTurnBeginsAnewWhenItIsStopped) {
  constexpr SoundVariants kInTurn(kThree, SoundVariants::Mode::kSequentialLoop);
  EXPECT_EQ(QVAudio->stopSound(kInTurn), std::nullopt);
  for (const std::size_t expected : {0u, 1u, 2u, 0u, 1u}) EXPECT_EQ(chosen(kInTurn, kThree), expected);
  EXPECT_EQ(QVAudio->stopSound(kInTurn), 1);
  EXPECT_EQ(chosen(kInTurn, kThree), 0u);
}

TEST_F(QVAudioTest, MusicWithoutEndStaysUntilItIsStopped) {
  static constexpr std::array kTracks = {SoundInfo{.file = kTune, .loops = -1, .isBackground = true},
                                         SoundInfo{.file = kTune, .loops = -1, .isBackground = true}};
  const std::size_t first = chosen(kTracks, kTracks);
  for (int i = 0; i < 10; ++i) EXPECT_EQ(chosen(kTracks, kTracks), first);
}

TEST_F(QVAudioTest, MusicThatCanBeHeardGoesOn) {
  const int channel = QVAudio->playSound(kMusic)->channel;
  takePrinted();
  EXPECT_FALSE(QVAudio->playSound(kMusic));  // as every screen does that has the same music
  EXPECT_EQ(takePrinted(), "");
  EXPECT_TRUE(app().audio.isPlaying(channel));
  QVAudio->stopSound(kMusic);
  EXPECT_NE(QVAudio->playSound(kMusic)->channel, 0);
}

TEST_F(QVAudioTest, MusicThatFadesOutCanBeStartedAndStopped) {
  static constexpr SoundInfo kTheme{.file = kTune, .loops = -1, .isBackground = true};
  QVAudio->loadSound(kTheme);
  QVAudio->playSound(kTheme);
  QVAudio->stopWithFadeOut(kTheme, 200);
  advance(100);
  const auto again = QVAudio->playSound(kTheme);
  ASSERT_TRUE(again && again->channel != 0);
  advance(300);
  EXPECT_TRUE(plays(kTheme));
  QVAudio->stopWithFadeOut(kTheme, 200);
  QVAudio->stopSound(kTheme);
  EXPECT_FALSE(app().audio.isPlaying(again->channel));
}

// --- dropping ---

TEST_F(QVAudioTest, PlaysThatComeTooSoonAreDropped) {
  static constexpr SoundInfo kClick{.file = kJingle, .minimumInterval = 100};
  constexpr SoundVariants kClicks(kPair, SoundVariants::Mode::kRandom, 100);
  const auto isPlayed = [](const auto& sound) { return QVAudio->playSound(sound).has_value(); };
  advance(100, 100);
  EXPECT_FALSE(isPlayed(kClick));  // as if one had come when the program started
  advance(1);
  EXPECT_TRUE(isPlayed(kClick));
  EXPECT_TRUE(isPlayed(kClicks));  // each of them by itself
  advance(100, 100);
  EXPECT_FALSE(isPlayed(kClick));
  EXPECT_FALSE(isPlayed(kClicks));
  advance(1);
  QVAudio->setEnableSfx(false);
  EXPECT_FALSE(isPlayed(kClick));
  QVAudio->setEnableSfx(true);
  EXPECT_FALSE(isPlayed(kClick));  // the silent one counts
  EXPECT_TRUE(isPlayed(kClicks));
}

TEST_F(QVAudioTest, TheSwitchesAreRemembered) {
  const auto playAll = [] {
    for (const SoundInfo* sound : {&kMusic, &kEffect, &kStubborn}) QVAudio->playSound(*sound);
  };
  const auto heard = [this] { return std::array{plays(kMusic), plays(kEffect), plays(kStubborn)}; };
  playAll();
  EXPECT_THAT(heard(), ElementsAre(true, true, true));
  QVAudio->setEnableSfx(false);
  EXPECT_THAT(heard(), ElementsAre(true, false, true));
  QVAudio->setEnableBgm(false);
  EXPECT_THAT(heard(), ElementsAre(false, false, true));

  startAnew();
  playAll();
  EXPECT_THAT(heard(), ElementsAre(false, false, false));
  QVAudio->setEnableBgm(true);
  EXPECT_THAT(heard(), ElementsAre(false, false, false));
  playAll();
  EXPECT_THAT(heard(), ElementsAre(true, false, false));
  EXPECT_FALSE(QVAudio->getEnableSfx());

  // Setting what is set does nothing unless it is forced.
  QVAudio->setEnableSfx(true);
  playAll();
  QVSettings->write("kQVSfxEnabled", nullptr);
  QVAudio->setEnableSfx(true);
  EXPECT_TRUE(QVSettings->read("kQVSfxEnabled").isAbsent());
  QVAudio->setEnableSfx(true, true);
  EXPECT_EQ(QVSettings->read("kQVSfxEnabled"), Value(true));
}

// --- adverts and suspension ---

TEST_F(QVAudioTest, TheMusicComesBackAfterEveryInterruption) {
  const auto startVideo = [] { QVNotification->notify(kQVAdsWillStartVideo); };
  const auto stopVideo = [] { QVNotification->notify(kQVAdsDidStopVideo); };
  const auto suspend = [] { app().suspend(); };
  const auto resume = [] { app().resume(); };
  using Steps = std::vector<std::function<void()>>;
  const Steps cases[] = {
      {startVideo, stopVideo},
      {suspend, resume},
      {startVideo, startVideo, stopVideo},
      {startVideo, suspend, resume, stopVideo},
      {startVideo, suspend, stopVideo, resume},
      {suspend, startVideo, resume, stopVideo},
  };
  for (const Steps& steps : cases) {
    startAnew();
    QVAudio->playSound(kMusic);
    QVAudio->playSound(kStubborn);
    QVAudio->pauseSound(kStubborn);
    for (const auto& step : steps) {
      EXPECT_EQ(plays(kMusic), &step == &steps.front()) << &step - &steps.front();
      step();
    }
    EXPECT_TRUE(plays(kMusic));
    EXPECT_FALSE(plays(kStubborn));  // somebody else has paused it
    EXPECT_TRUE(QVAudio->playSound(kEffect));
  }

  QVNotification->notify(kQVAdsWillStartVideo);
  QVAudio->stopSound(kEffect);
  EXPECT_FALSE(QVAudio->playSound(kEffect));
  QVNotification->notify(kQVAdsDidStopVideo);
  EXPECT_FALSE(plays(kEffect));  // dropped, not put off
}

// --- groups ---

TEST_F(QVAudioTest, GroupsAreLoadedPausedStoppedAndMuted) {
  QVAudio->stopAll(true);
  EXPECT_FALSE(QVAudio->soundIsLoaded(kMusic));
  takePrinted();
  QVAudio->loadSoundGroup(kGroup);
  EXPECT_EQ(takePrinted(), "QVAudio : WARNING : Trying to load an array of sounds, skipped.\n");
  EXPECT_TRUE(QVAudio->soundIsLoaded(kMusic));
  EXPECT_TRUE(QVAudio->soundIsLoaded(kEffect));
  EXPECT_FALSE(QVAudio->soundIsLoaded(kPair[0]));

  const auto playAll = [] {
    QVAudio->playSound(kMusic);
    QVAudio->playSound(kEffect);
    QVAudio->playSound(kPair);
  };
  const auto heard = [this] { return std::array{plays(kMusic), plays(kEffect), plays(kPair[0]) || plays(kPair[1])}; };
  playAll();
  QVAudio->pauseGroup(kGroup);
  EXPECT_THAT(heard(), ElementsAre(false, false, true));
  QVAudio->resumeGroup(kGroup);
  EXPECT_THAT(heard(), ElementsAre(true, true, true));
  QVAudio->muteGroup(kGroup, true);
  EXPECT_THAT(heard(), ElementsAre(true, true, true));
  QVAudio->muteGroup(kGroup);
  playAll();
  EXPECT_THAT(heard(), ElementsAre(false, false, true));  // a list is no sound of the group
  QVAudio->unmuteGroup(kGroup);
  EXPECT_FALSE(QVAudio->isGroupMuted(kGroup));
  QVAudio->stopAll();
  playAll();
  QVAudio->stopGroup(kGroup);
  EXPECT_THAT(heard(), ElementsAre(false, false, false));
}

// --- one sound ---

TEST_F(QVAudioTest, TheChannelsAreTriedInTurn) {
  static constexpr int kVoices[] = {5, 6};
  static constexpr SoundInfo kVoice{.file = kJingle, .channel = kVoices};
  QVAudio->loadSound(kVoice);
  takePrinted();
  EXPECT_EQ(QVAudio->playSound(kVoice)->channel, 5);
  EXPECT_EQ(QVAudio->playSound(kVoice)->channel, 6);
  EXPECT_EQ(takePrinted(), "");
  EXPECT_EQ(QVAudio->playSound(kVoice)->channel, 0);
  EXPECT_THAT(takePrinted(), HasSubstr("WARNING: QVAudio : playSound - Failed on "));
  EXPECT_EQ(QVAudio->pauseChannels({5, 7, 99}), 1);
  EXPECT_EQ(QVAudio->resumeChannels({5, 6}), 1);
  EXPECT_EQ(QVAudio->stopChannels({5}), 1);
  EXPECT_EQ(QVAudio->stopSound(kVoice), 1);
}

TEST_F(QVAudioTest, WhatIsNotLoadedComesLateOrNever) {
  static constexpr SoundInfo kLate{.file = kJingle}, kMissing{.file = "nowhere.ogg"}, kNameless{},
      kNeverLate{.file = kTune, .isBackground = true, .mediaAPIType = MediaAPIType::kSound};
  takePrinted();
  EXPECT_NE(QVAudio->playSound(kLate)->channel, 0);
  EXPECT_THAT(takePrinted(), HasSubstr("was not loaded (will load sound file: '" + std::string(kJingle) + "')"));
  EXPECT_NE(QVAudio->playSound(kLate)->channel, 0);
  EXPECT_EQ(takePrinted(), "");
  EXPECT_EQ(QVAudio->playSound(kNeverLate)->channel, 0);
  EXPECT_EQ(QVAudio->playSound(kMissing)->channel, 0);
  EXPECT_THROW(QVAudio->loadSound(kNameless), Error);
}

TEST_F(QVAudioTest, NoSoundGetsLouderThanItWasStarted) {
  const int channel = QVAudio->playSound(kEffect, 0.5)->channel;
  QVAudio->setSoundVolume(kEffect, 1);
  EXPECT_EQ(app().audio.maxVolume(channel), 0.5);
  QVAudio->setSoundVolume(kEffect, 0.2);
  EXPECT_EQ(app().audio.volume(channel), 0.2);
}

TEST_F(QVAudioTest, SoundsFadeInAndOut) {
  static constexpr SoundInfo kSoft{.file = kJingle, .loops = -1, .fadein = 200, .fadeout = 200};
  QVAudio->loadSound(kSoft);
  const int channel = QVAudio->playSound(kSoft)->channel;
  EXPECT_EQ(app().audio.volume(channel), 0);
  advance(100);
  EXPECT_NEAR(app().audio.volume(channel), 0.5, 0.1);
  advance(110);
  EXPECT_EQ(app().audio.volume(channel), 1);
  EXPECT_EQ(QVAudio->stopSound(kSoft, true), 0);
  advance(190);
  EXPECT_TRUE(app().audio.isPlaying(channel));
  advance(20);
  EXPECT_FALSE(app().audio.isPlaying(channel));
  EXPECT_TRUE(QVAudio->soundIsLoaded(kSoft));
  QVAudio->stopSound(kSoft, true);
  EXPECT_FALSE(QVAudio->soundIsLoaded(kSoft));
}

}  // namespace
