#include "QVAudioConfig.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <iterator>
#include <set>

#include "HeardSound.h"
#include "Image.h"
#include "LibraryModules.h"
#include "OggReader.h"
#include "QVAudio.h"
#include "TestApplication.h"

namespace {

/// Every sound of the catalogue.
std::vector<const SoundInfo*> allSounds() {
  std::vector<const SoundInfo*> all;
  const auto add = [&](const auto& entry) {
    if constexpr (std::same_as<std::decay_t<decltype(entry)>, SoundInfo>) {
      all.push_back(&entry);
    } else {
      for (const SoundInfo& sound : entry) all.push_back(&sound);
    }
  };
  const auto addAll = [&](const auto&... entries) { (add(entries), ...); };
  addAll(kBGMMenu, kBGMGame, kSFXButton, kSFXButtonIn, kSFXButtonOut, kSFXButtonBuy, kSFXButtonPlay, kSFXAddBlockToPath,
         kSFXReachCombineSingleBlock, kSFXReachCombineDoubleBlock, kSFXReachCombineShape, kSFXExplosion, kSFXCrystal,
         kSFXLumpDamage, kSFXLumpClear, kSFXRemoveOoze, kSFXReachPowerUpTrigger, kSFXPowerUp, kSFXPowerUpBlaster,
         kSFXPowerUpWiper, kSFXPowerUpType2, kSFXReachGoal, kSFXLevelClear, kSFXLevelFail, kSFXExtraMovesTally,
         kSFXGameOverStars, kSFXGameOverWin, kSFXGameOverFail, kSFXMapSwipe, kSFXMapLevelSelect, kSFXMapLevelClear,
         kSFXMapLevelUnlock);
  return all;
}

struct QVAudioConfigTest : TestApplication {
  QVAudioConfigTest() { addLibraryModules(); }
};

TEST_F(QVAudioConfigTest, EverySoundHasItsFileAndEveryFileItsSound) {
  std::set<std::string> named, made;
  for (const SoundInfo* sound : allSounds()) {
    const std::string file(sound->file.path());
    EXPECT_TRUE(named.insert(file).second) << file;
    EXPECT_TRUE(QVAudio->loadSound(*sound)) << file;
  }
  for (const auto& file :
       std::filesystem::directory_iterator(RESOURCES_FOLDER "/" + std::string(soundsResourcesFolder))) {
    made.insert(soundsResourcesFolder + file.path().filename().string());
  }
  std::vector<std::string> alone;
  std::ranges::set_symmetric_difference(named, made, std::back_inserter(alone));
  EXPECT_THAT(alone, testing::IsEmpty()) << "a name without a score, or a score without a name in allSounds";
}

// --- what is heard -------------------------------------------------------------------------------------------------

constexpr std::size_t kSecond = 44100 * 2;  // samples of both loudspeakers
constexpr std::size_t kLongestDelay = kSecond / 100;
constexpr int kRounding = 2;

std::vector<std::int16_t> unpacked(const SoundInfo& sound) {
  const auto reader = OggReader::open(RESOURCES_FOLDER "/" + std::string(sound.file.path()));
  std::vector<std::int16_t> samples;
  while (reader->read(samples, kSecond) > 0) continue;
  return samples;
}

/// Once around the whole loop and on, with a button at every full second, while the game draws and some frames take
/// very long. Between the buttons the music must be in the recording sample by sample.
TEST_F(QVAudioConfigTest, MusicAndEffectsPlayWithoutAGapWhileTheGameDraws) {
  const std::vector<std::int16_t> music = unpacked(kBGMGame);
  const std::size_t seconds = music.size() / kSecond + 3;
  app().stage.insert(Image::fromFile("assets/ScreenHome/Home-sheet.png"));
  QVAudio->loadSoundGroup(kGeneralSoundGroup);
  QVAudio->loadSoundGroup(kGameSoundGroup);
  takeHeardSamples();
  QVAudio->playSound(kBGMGame);
  for (std::size_t second = 0; second < seconds; ++second) {
    QVAudio->playSound(kSFXButton);
    for (const double frame : {16.0, 17.0, 120.0, 16.0, 31.0, 300.0, 250.0, 250.0}) {
      application->step(frame);
      application->draw();
    }
  }

  const std::vector<std::int16_t> heard = takeHeardSamples();
  ASSERT_EQ(heard.size(), seconds * kSecond);
  const auto difference = [&](std::size_t from, std::size_t to, std::size_t delay) {
    int greatest = 0;
    for (std::size_t i = from; i < to; ++i) {
      greatest = std::max(greatest, std::abs(heard[i] - music[(i - delay) % music.size()]));
    }
    return greatest;
  };
  std::size_t delay = 0;  // of the mixer
  while (delay < kLongestDelay && difference(kSecond / 2, kSecond, delay) > kRounding) delay += 2;
  for (std::size_t start = 0; start < heard.size(); start += kSecond) {
    EXPECT_LE(difference(start + kSecond / 2, start + kSecond, delay), kRounding) << start / kSecond << " s";
    EXPECT_GT(difference(start + delay, start + kSecond / 5, delay), 1000) << start / kSecond << " s";
  }
}

}  // namespace
