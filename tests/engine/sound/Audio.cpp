#include "Audio.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <vector>

#include "Files.h"
#include "HeardSound.h"
#include "TestApplication.h"

namespace {

// tone.ogg: half a second of 490 Hz at half of full loudness, so that each wave has exactly 90 samples.
constexpr double kToneLength = 500;
constexpr double kFrame = 1000.0 / 60;
constexpr std::size_t kWave = 90, kSamplesPerTone = 22050;

/// An Ogg file whose pages say that they are whole, whatever was changed in them.
std::string withChecksums(std::string file) {
  constexpr std::size_t kChecksum = 22, kCount = 26, kLengths = 27;
  for (std::size_t page = file.find("OggS"); page != file.npos;) {
    const auto byte = [&](std::size_t at) { return static_cast<unsigned char>(file[page + at]); };
    std::size_t length = kLengths + byte(kCount);
    for (std::size_t i = 0; i < byte(kCount); ++i) length += byte(kLengths + i);
    file.replace(page + kChecksum, 4, 4, '\0');
    std::uint32_t sum = 0;
    for (std::size_t i = 0; i < length; ++i) {
      sum ^= std::uint32_t{byte(i)} << 24;
      for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum >> 31) * 0x04C11DB7u;
    }
    for (std::size_t i = 0; i < 4; ++i) file[page + kChecksum + i] = static_cast<char>(sum >> (8 * i));
    page = file.find("OggS", page + length);
  }
  return file;
}

class AudioTest : public TestApplication {
 protected:
  AudioTest() {
    ApplicationSettings settings = testSettings();
    settings.resourceFolder = TEST_DATA_FOLDER "/engine/sound/data";
    restart(settings);
    tone = audio().loadSound("tone.ogg");
    stream = audio().loadStream("tone.ogg");
    takeHeard();
  }

  Audio& audio() { return app().audio; }

  /// What the left loudspeaker has played since the last call.
  static std::vector<double> takeLeft() { return takeHeard().channels[0]; }
  double loudnessFor(double milliseconds) {
    advance(kFrame);  // a new volume is not reached at once
    takeHeard();
    advance(milliseconds);
    const std::vector<double> heard = takeLeft();
    return heard.empty() ? 0 : *std::ranges::max_element(heard);
  }

  Ref<Sound> tone, stream;
  std::vector<std::string> ended;
  Callback<bool> noting(const std::string& name) {
    return [this, name](bool isWhole) { ended.push_back(name + (isWhole ? " whole" : " stopped")); };
  }
};

TEST_F(AudioTest, RepeatsWithoutAGapAndEndsOnTime) {
  for (const Ref<Sound>& sound : {tone, stream}) {
    ended.clear();
    takeLeft();
    EXPECT_EQ(audio().play(sound, {.loops = 2, .onComplete = noting("tone")}).channel, 1);
    advance(3 * kToneLength - kFrame);
    EXPECT_TRUE(audio().isPlaying(1));
    EXPECT_TRUE(ended.empty());
    advance(kFrame);
    EXPECT_FALSE(audio().isPlaying(1));
    EXPECT_EQ(ended, std::vector<std::string>{"tone whole"});

    const std::vector<double> heard = takeLeft();
    ASSERT_EQ(heard.size(), 3 * kSamplesPerTone);
    const double peak = *std::ranges::max_element(heard);
    const double steepest = peak * 2 * M_PI / kWave;
    for (std::size_t i = kWave; i + kWave < heard.size(); ++i) {
      ASSERT_LT(std::abs(heard[i] - heard[i - 1]), 1.5 * steepest) << "a break at sample " << i;
      if (i % kWave != 0) continue;
      ASSERT_GT(*std::max_element(&heard[i], &heard[i + kWave]), 0.8 * peak) << "a gap at sample " << i;
    }
  }
}

TEST_F(AudioTest, WhatNobodyHearsTakesItsTime) {
  restart(ApplicationSettings(app().settings));  // records nothing
  const Ref<Sound> unheard[] = {audio().loadSound("tone.ogg"), audio().loadStream("tone.ogg")};
  ended.clear();
  for (const Ref<Sound>& sound : unheard) {
    audio().play(sound, {.loops = 2, .onComplete = noting("tone")});
    advance(3 * kToneLength - kFrame);
    EXPECT_TRUE(ended.empty());
    advance(kFrame);
    EXPECT_EQ(std::exchange(ended, {}), std::vector<std::string>{"tone whole"});
  }
  audio().play(unheard[1]);
  advance(300);
  audio().stop(1);
  advance(kFrame);
  ended.clear();
  audio().play(unheard[1], {.onComplete = noting("rest")});
  advance(kToneLength - 300);
  EXPECT_EQ(ended, std::vector<std::string>{"rest whole"});

  takeHeard();  // from now on somebody listens
  audio().play(audio().loadSound("tone.ogg"), {.loops = -1});
  EXPECT_GT(loudnessFor(200), 0.4);
}

TEST_F(AudioTest, EndlessSoundsOutliveLongFrames) {
  audio().play(tone, {.loops = -1});
  audio().play(stream, {.loops = -1});
  application->step(10000);
  EXPECT_TRUE(audio().isPlaying(1));
  EXPECT_TRUE(audio().isPlaying(2));
  EXPECT_GT(loudnessFor(100), 0.5);
}

TEST_F(AudioTest, TheLowerVolumeCounts) {
  audio().play(tone, {.loops = -1});
  const double full = loudnessFor(200);
  EXPECT_NEAR(full, 0.5, 0.05);
  audio().setVolume(0.8, 1);
  audio().setMaxVolume(0.5, 1);
  EXPECT_NEAR(loudnessFor(200), 0.5 * full, 0.05);
  audio().setVolume(0.25, 1);
  audio().setVolume(0.5, 0);
  EXPECT_NEAR(loudnessFor(200), 0.125 * full, 0.02);
  EXPECT_EQ(audio().volume(1), 0.25);
  EXPECT_EQ(audio().maxVolume(1), 0.5);
  EXPECT_EQ(audio().volume(), 0.5);
}

TEST_F(AudioTest, FadesInAndOut) {
  audio().play(tone, {.loops = -1, .onComplete = noting("tone")});
  audio().setVolume(0, 1);
  audio().fade(1, 1000, 1);
  const double quarter = loudnessFor(250);
  const double half = loudnessFor(250);
  advance(500);
  const double full = loudnessFor(100);
  EXPECT_NEAR(quarter, full / 4, 0.05);
  EXPECT_NEAR(half, full / 2, 0.05);

  audio().fade(1, 100, 0.5);
  advance(100);
  EXPECT_EQ(audio().volume(1), 0.5);
  EXPECT_EQ(audio().fadeOut(1, 1000), 1);
  advance(500);
  EXPECT_NEAR(loudnessFor(100), full / 4, 0.05);
  advance(400);
  EXPECT_EQ(ended, std::vector<std::string>{"tone stopped"});
  EXPECT_EQ(audio().findFreeChannel(), 1);
  EXPECT_EQ(audio().volume(1), 0.5);  // the next sound is heard
}

/// Where the curve of a tone breaks off; the number of samples when it never does.
std::size_t breakIn(const std::vector<double>& heard) {
  constexpr double kSteepest = 0.5 * 2 * M_PI / kWave;
  std::size_t i = 1;
  while (i < heard.size() && std::abs(heard[i] - heard[i - 1]) < 1.5 * kSteepest) ++i;
  return i;
}

TEST_F(AudioTest, WhatIsStoppedFallsSilentWithoutACrack) {
  const std::function<void()> ends[] = {[&] { audio().stop(1); }, [&] { audio().fadeOut(1, 1); }};
  for (const Ref<Sound>& sound : {tone, stream}) {
    for (const auto& end : ends) {
      audio().play(sound, {.loops = -1, .duration = 1000});
      advance(115);
      takeLeft();
      end();
      advance(100);
      const std::vector<double> heard = takeLeft();
      EXPECT_EQ(breakIn(heard), heard.size());
      EXPECT_LT(*std::max_element(heard.end() - 2000, heard.end()), 0.001);
      EXPECT_EQ(audio().findFreeChannel(), 1);
    }
  }
  audio().play(tone, {.duration = 115});
  advance(200);
  const std::vector<double> heard = takeLeft();
  EXPECT_EQ(breakIn(heard), heard.size());
}

TEST_F(AudioTest, AStreamThatFadesOutCanBePlayedAgainAndRewound) {
  audio().play(stream, {.loops = -1, .onComplete = noting("first")});
  audio().fadeOut(1, 200);
  advance(100);
  EXPECT_EQ(audio().play(stream, {.loops = -1}).channel, 1);
  EXPECT_GT(loudnessFor(200), 0.45);
  EXPECT_EQ(ended, std::vector<std::string>{"first stopped"});

  audio().fadeOut(1, 200);
  audio().rewind(*stream);
  EXPECT_FALSE(audio().isPlaying(1));
  audio().play(stream);
  advance(kToneLength - kFrame);
  EXPECT_TRUE(audio().isPlaying(1)) << "it has not begun anew";
  advance(kFrame);
  EXPECT_FALSE(audio().isPlaying(1));
}

TEST_F(AudioTest, APausedChannelIsSilentAndNotFree) {
  audio().play(tone, {.duration = 400, .onComplete = noting("tone")});
  advance(200);
  EXPECT_EQ(audio().pause(1), 1);
  EXPECT_EQ(audio().pause(1), 0);
  advance(100);
  EXPECT_LT(loudnessFor(2000), 0.001);
  EXPECT_FALSE(audio().isPlaying(1));
  EXPECT_TRUE(audio().isPaused(1));
  EXPECT_EQ(audio().play(stream).channel, 2);
  EXPECT_EQ(audio().play(tone, {.channel = 1}).channel, 0);
  EXPECT_EQ(audio().resume(1), 1);
  advance(200 - kFrame);
  EXPECT_TRUE(audio().isPlaying(1));
  advance(kFrame);
  EXPECT_EQ(ended, std::vector<std::string>{"tone whole"});
}

TEST_F(AudioTest, CompletionsComeLaterAndInOrder) {
  for (const char* name : {"first", "second", "third"}) audio().play(tone, {.onComplete = noting(name)});
  audio().stop(2);
  audio().stop(1);
  EXPECT_TRUE(ended.empty());
  advance(kFrame);
  EXPECT_EQ(ended, (std::vector<std::string>{"second stopped", "first stopped"}));
  advance(kToneLength);
  EXPECT_EQ(ended.back(), "third whole");

  // An error in one is reported and takes nothing from the others.
  audio().play(tone, {.onComplete = [] { throw Error("out of tune"); }});
  audio().play(tone, {.onComplete = noting("last")});
  advance(kToneLength);
  EXPECT_EQ(ended.back(), "last whole");
  EXPECT_NE(takePrinted().find("out of tune"), std::string::npos);
}

TEST_F(AudioTest, WhatCannotBePlayedAnswersZero) {
  app().files.write("noise.ogg", Directory::kDocuments, std::string(5000, 'x'));
  EXPECT_FALSE(audio().loadSound("missing.ogg"));
  EXPECT_FALSE(audio().loadStream("../data/tone.ogg"));
  EXPECT_FALSE(audio().loadSound("noise.ogg", Directory::kDocuments));
  EXPECT_EQ(audio().play({}).channel, 0);
  EXPECT_EQ(audio().play(tone, {.channel = Audio::kChannels + 1}).channel, 0);
  EXPECT_EQ(audio().play(tone, {.channel = -1}).channel, 0);

  EXPECT_EQ(audio().play(stream).channel, 1);
  EXPECT_EQ(audio().play(stream).channel, 0);  // it plays already
  for (int i = 2; i <= Audio::kChannels; ++i) EXPECT_EQ(audio().play(tone).channel, i);
  EXPECT_EQ(audio().play(tone).channel, 0);
  EXPECT_EQ(audio().findFreeChannel(), 0);

  EXPECT_EQ(audio().stop(Audio::kChannels + 1), -1);
  audio().dispose(*tone);
  EXPECT_EQ(audio().stop(), 1);
  EXPECT_EQ(audio().stop(1), 0);
  EXPECT_EQ(audio().play(tone).channel, 0);
}

TEST_F(AudioTest, DamagedSoundsAreRefusedOrEnd) {
  const std::string whole = *app().files.read("tone.ogg", Directory::kResource);
  const auto load = [&](std::string damaged) {
    app().files.write("damaged.ogg", Directory::kDocuments, withChecksums(std::move(damaged)));
    return std::pair(audio().loadSound("damaged.ogg", Directory::kDocuments),
                     audio().loadStream("damaged.ogg", Directory::kDocuments));
  };
  constexpr std::size_t kRate = 40;
  for (const std::string& rate : {std::string("\5\0\0\0", 4), std::string("\xFF\xFF\xFF\x7F")}) {
    const auto [sound, opened] = load(std::string(whole).replace(kRate, 4, rate));
    EXPECT_FALSE(sound || opened);
  }
  // What the decoder needs to know of the sound lies in front of it.
  const std::size_t tables = whole.find("vorbis", whole.find("vorbis", kRate) + 1);
  for (std::size_t at = tables; at < tables + 1000; at += 9) {
    std::string damaged = whole;
    damaged[at] = static_cast<char>(damaged[at] ^ 0x15);
    const auto [sound, opened] = load(damaged);
    audio().play(sound, {.loops = 1});
    audio().play(opened, {.loops = 1});
    advance(2 * kToneLength + kFrame, 100);
    EXPECT_EQ(audio().stop(), 0) << "changed at " << at;
  }
}

TEST_F(AudioTest, AStreamGoesOnWhereItWasStoppedUnlessItIsRewound) {
  const auto untilEnd = [&] {
    int frames = 0;
    for (audio().play(stream); audio().isPlaying(1); ++frames) advance(kFrame);
    return frames;
  };
  const auto playSome = [&] {
    audio().play(stream);
    advance(300);
    audio().stop(1);
  };
  playSome();
  EXPECT_EQ(untilEnd(), 12);
  EXPECT_EQ(untilEnd(), 30);  // one that has ended starts anew
  playSome();
  audio().rewind(*stream);
  EXPECT_EQ(untilEnd(), 30);
}

TEST_F(AudioTest, ASoundThatIsRewoundWhileItPlaysStartsAnew) {
  for (const Ref<Sound>& sound : {tone, stream}) {
    for (const bool isPaused : {false, true}) {
      audio().play(sound);
      advance(300);
      if (isPaused) audio().pause(1);
      audio().rewind(*sound);
      audio().resume(1);
      advance(kToneLength - kFrame);
      EXPECT_TRUE(audio().isPlaying(1)) << "paused: " << isPaused;
      advance(kFrame);
      EXPECT_FALSE(audio().isPlaying(1)) << "paused: " << isPaused;
    }
  }
}

TEST_F(AudioTest, PitchSpeedsASoundUpUntilTheNext) {
  const auto playing = audio().play(tone);
  audio().setPitch(playing.source, 2);
  advance(kToneLength / 2 + kFrame);
  EXPECT_FALSE(audio().isPlaying(1));
  audio().play(tone);
  advance(kToneLength / 2 + kFrame);
  EXPECT_TRUE(audio().isPlaying(1));
}

TEST_F(AudioTest, AMachineWithoutLoudspeakersPlaysInSilence) {
  restart(ApplicationSettings(app().settings));  // whose own device stays closed
  testing::internal::CaptureStderr();
  {
    Audio real(false);
    tone = real.loadSound("tone.ogg");
    const Audio::Playing playing = real.play(tone, {.duration = 100, .onComplete = noting("tone")});
    EXPECT_NE(playing.channel, 0);
    for (int i = 0; i < 6; ++i) real.update(kFrame);
    EXPECT_EQ(ended, std::vector<std::string>{"tone whole"});
  }
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

TEST_F(AudioTest, SoundsMayOutliveTheApplication) {
  audio().play(tone, {.loops = -1});
  audio().play(stream, {.loops = -1});
  advance(100);
  restart();
  const Ref<Sound> next = audio().loadSound("assets/Sounds/snd_menu_button_generic.ogg");
  EXPECT_EQ(audio().play(next).channel, 1);
  tone = stream = nullptr;
  advance(kFrame);
  EXPECT_TRUE(audio().isPlaying(1));
}

}  // namespace
