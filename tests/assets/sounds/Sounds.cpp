#include <gtest/gtest.h>

#include <array>
#include <filesystem>
#include <set>
#include <utility>

#include "../../../tools/sounds/Measurement.h"

namespace {

struct Effect {
  const char* name;  // the variants count up behind it
  std::size_t variants;
  double shortest, longest;  // milliseconds
  std::size_t channels = 1;
};
constexpr Effect kLinks = {"snd_ingame_link_combination_", 12, 200, 500};
constexpr Effect kButtons[] = {{"snd_menu_button_generic", 1, 200, 250},
                               {"snd_menu_button_menu_in", 1, 260, 350},
                               {"snd_menu_button_menu_out", 1, 260, 350},
                               {"snd_menu_button_buy", 1, 500, 800},
                               {"snd_menu_button_play", 1, 500, 600}};
constexpr Effect kEffects[] = {kButtons[0],
                               kButtons[1],
                               kButtons[2],
                               kButtons[3],
                               kButtons[4],
                               {"snd_menu_level_swipe_pick", 1, 80, 200},
                               {"snd_menu_level_swipe_drop", 1, 80, 200},
                               {"snd_menu_select_level_popup", 1, 300, 900},
                               {"snd_menu_level_map_anim_level_clear", 1, 600, 1000},
                               {"snd_menu_level_map_anim_unlock_new", 1, 500, 900},
                               kLinks,
                               {"snd_ingame_comb_create_white_var_", 4, 500, 1500},
                               {"snd_ingame_comb_white_clear_var_", 3, 500, 1500},
                               {"snd_ingame_objectives_shape_var_", 4, 650, 1700},
                               {"snd_ingame_comb_create_enchantement", 1, 500, 1500},
                               {"snd_ingame_enchantement_to_random_zibb_ready", 1, 400, 1100},
                               {"snd_ingame_enchantement_move_to_random_zibb", 1, 500, 900},
                               {"snd_ingame_enchantement_create_blaster", 1, 400, 1100},
                               {"snd_ingame_explosion_var_", 4, 500, 1000},
                               {"snd_ingame_item_use_color_magic_", 3, 500, 1500},
                               {"snd_ingame_item_use_bomb", 1, 500, 1500},
                               {"snd_item_wiper_explode_var_", 4, 800, 1500},
                               {"snd_ingame_lump_lose_life_var_", 3, 150, 400},
                               {"snd_ingame_lump_cleared_var_", 3, 300, 700},
                               {"snd_ingame_destroy_ooze", 1, 500, 700},
                               {"snd_ingame_nursepill_cleared_var_", 4, 600, 1200},
                               {"snd_ingame_reach_goal", 1, 500, 1000},
                               {"snd_ingame_extra_moves_countdown", 1, 150, 450},
                               {"snd_ingame_anim_level_cleared_var_", 2, 2000, 4000, 2},
                               {"snd_ingame_level_failed", 1, 2000, 4000, 2},
                               {"snd_results_level_cleared_mus_theme", 1, 2000, 5500, 2},
                               {"snd_results_level_failed_mus_theme", 1, 2000, 5500, 2},
                               {"snd_results_one_star", 1, 500, 1500},
                               {"snd_results_two_stars", 1, 500, 1500},
                               {"snd_results_three_stars", 1, 500, 1500}};
constexpr const char* kMenuMusic = "mus_vizorurezov_menu_theme_loop";
constexpr const char* kLevelMusic = "mus_vizorurezov_gameplay_theme_loop";
constexpr const char* kMusic[] = {kMenuMusic, kLevelMusic};

// The tones of a growing chain, counted in semitones with 69 for 440 Hz: D major without its fourth and seventh.
constexpr std::array kChain = {66, 69, 71, 74, 76, 78, 81, 83, 86, 88, 90, 93};
constexpr int kTonic = 62, kOctave = 12;
constexpr std::array kKey = {0, 2, 4, 5, 7, 9, 11};
constexpr std::array kKeyOfTheChain = {0, 2, 4, 7, 9};

const std::string kFolder = std::string(RESOURCES_FOLDER) + "/assets/Sounds/";

Recording readSound(const std::string& name) { return readRecording(kFolder + name + ".ogg"); }

std::string variantOf(const Effect& effect, std::size_t number) {
  if (effect.variants == 1) return effect.name;
  return effect.name + std::string(number < 10 ? "0" : "") + std::to_string(number);
}

void expectGoodEffect(const Recording& sound, double shortest, double longest, std::size_t channels = 1) {
  EXPECT_EQ(sound.channels.size(), channels);
  EXPECT_EQ(sound.sampleRate, 44100);
  EXPECT_GE(sound.milliseconds(), shortest - 0.1);
  EXPECT_LE(sound.milliseconds(), longest + 0.1);
  EXPECT_LT(inDecibels(peakOf(sound)), -0.5);
  EXPECT_LT(startOf(sound), 5);
  EXPECT_LT(endOf(sound), -48);
}

// What both sides play together, as one channel.
Recording mixed(const Recording& sound) {
  Recording mix{sound.sampleRate, {std::vector<double>(sound.frames())}};
  for (auto& channel : sound.channels) {
    for (std::size_t i = 0; i < channel.size(); ++i) mix.channels[0][i] += channel[i];
  }
  return mix;
}

// A part of a sound, in milliseconds.
Recording partOf(const Recording& sound, double from, double to) {
  Recording part{sound.sampleRate, {}};
  for (auto& channel : sound.channels) {
    part.channels.emplace_back(&channel[sound.frameAt(from)], &channel[sound.frameAt(to)]);
  }
  return part;
}

// How strong a tone is anywhere in a sound.
double powerAt(const Recording& sound, int semitone) {
  const double step = 2 * std::cos(2 * std::numbers::pi * 440 * std::exp2((semitone - 69) / 12.0) / sound.sampleRate);
  std::vector<double> window(std::min(sound.frames(), sound.frameAt(400)));
  for (std::size_t i = 0; i < window.size(); ++i) {
    window[i] = std::pow(std::sin(std::numbers::pi * static_cast<double>(i) / static_cast<double>(window.size())), 2);
  }
  double power = 0;
  for (std::size_t begin = 0; begin + window.size() <= sound.frames(); begin += window.size()) {
    const double* samples = &sound.channels[0][begin];
    double last = 0, before = 0;
    for (const double weight : window) {
      const double next = *samples++ * weight + step * last - before;
      before = std::exchange(last, next);
    }
    power += last * last + before * before - step * last * before;
  }
  return power;
}

// How much stronger the tones of a scale are than those between them.
template <std::size_t size>
double purityOf(const Recording& sound, const std::array<int, size>& scale) {
  double inside = 0, outside = 0;
  for (int step = 0; step < kOctave + kOctave / 2; ++step) {
    const bool isInside = std::ranges::find(scale, step % kOctave) != scale.end();
    (isInside ? inside : outside) += powerAt(sound, kTonic + step);
  }
  const auto count = static_cast<double>(size);
  return inside / count / (outside / (kOctave - count));
}

// A picture of a sound: its level in sixteen bands, a third of an octave each, every 50 ms.
std::vector<double> pictureOf(const Recording& sound) {
  constexpr double kFloor = 1e-8;
  const std::size_t step = sound.frameAt(50), columns = sound.frames() / step;
  std::vector<double> picture;
  for (int band = 0; band < 16; ++band) {
    const double turn = 2 * std::numbers::pi * 200 * std::exp2(band / 3.0) / sound.sampleRate;
    const double width = std::sin(turn) / 8.6;
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    for (std::size_t column = 0; column < columns; ++column) {
      double power = 0;
      for (std::size_t i = column * step; i < (column + 1) * step; ++i) {
        const double x = sound.channels[0][i];
        const double y = (width * (x - x2) + 2 * std::cos(turn) * y1 - (1 - width) * y2) / (1 + width);
        x2 = x1, x1 = x, y2 = y1, y1 = y;
        power += y * y;
      }
      picture.push_back(10 * std::log10(power / static_cast<double>(step) + kFloor));
    }
  }
  return picture;
}

double differenceOf(const std::vector<double>& first, const std::vector<double>& second) {
  double sum = 0;
  for (std::size_t i = 0; i < first.size(); ++i) sum += std::abs(first[i] - second.at(i));
  return sum / static_cast<double>(first.size());
}

TEST(Sounds, AreAllMeasured) {
  std::set<std::string> measured(std::begin(kMusic), std::end(kMusic));
  for (auto& effect : kEffects) {
    for (std::size_t i = 1; i <= effect.variants; ++i) measured.insert(variantOf(effect, i));
  }
  for (const auto& file : std::filesystem::directory_iterator(kFolder)) {
    EXPECT_TRUE(measured.contains(file.path().stem())) << file.path().stem() << " is missing in kEffects";
  }
}

TEST(Sounds, EffectsStartAtOnceLastAsLongAsTheirOccasionAndEndInSilence) {
  for (auto& effect : kEffects) {
    for (std::size_t i = 1; i <= effect.variants; ++i) {
      SCOPED_TRACE(variantOf(effect, i));
      expectGoodEffect(readSound(variantOf(effect, i)), effect.shortest, effect.longest, effect.channels);
    }
  }
  SCOPED_TRACE("the library's button");
  const std::string library = "/qvenginelibrary/QVAssets/Sounds/snd_generic_button.ogg";
  expectGoodEffect(readRecording(RESOURCES_FOLDER + library), 80, 250);
}

TEST(Sounds, MusicIsLongAndStartsWithoutAClick) {
  for (auto& name : kMusic) {
    SCOPED_TRACE(name);
    const Recording music = readSound(name);
    EXPECT_EQ(music.channels.size(), 2u);
    EXPECT_GE(music.milliseconds(), 45000);
    EXPECT_LT(inDecibels(peakOf(music)), -0.5);
    EXPECT_LT(inDecibels(peakOf(music.channels, 0, 1)), -50) << "it doesn't begin out of silence";
    EXPECT_LT(seamOf(music), -55);
    const Recording end = partOf(music, music.milliseconds() - 500, music.milliseconds());
    EXPECT_GT(loudnessOf(end), wholeLoudnessOf(music) - 10) << "it stops before it starts again";
  }
}

// What is cut short sounds broken.
TEST(Sounds, EffectsRingUntilTheyAreSoft) {
  constexpr double kSoft = 20, kFadesFrom = 0.8;  // decibels; of their length
  for (auto& effect : kEffects) {
    for (std::size_t i = 1; i <= effect.variants; ++i) {
      SCOPED_TRACE(variantOf(effect, i));
      const Recording sound = readSound(variantOf(effect, i));
      const std::size_t end = sound.frameAt(kFadesFrom * sound.milliseconds());
      const double left = inDecibels(peakOf(sound.channels, end - sound.frameAt(10), end));
      EXPECT_LT(left, inDecibels(peakOf(sound)) - kSoft);
    }
  }
}

TEST(Sounds, EffectsStandOutFromTheMusicAndNoneStartles) {
  const double music = std::max(wholeLoudnessOf(readSound(kMenuMusic)), wholeLoudnessOf(readSound(kLevelMusic)));
  for (auto& effect : kEffects) {
    const bool isLink = effect.name == kLinks.name;
    for (std::size_t i = 1; i <= effect.variants; ++i) {
      SCOPED_TRACE(variantOf(effect, i));
      const double loudness = loudnessOf(readSound(variantOf(effect, i)));
      EXPECT_GT(loudness, music + (isLink ? 8 : 2));
      EXPECT_LT(loudness, music + (isLink ? 11 : 12));
    }
  }
}

TEST(Sounds, APhoneLosesLittle) {
  constexpr double kLittle = 3;
  for (auto& effect : kEffects) {
    for (std::size_t i = 1; i <= effect.variants; ++i) {
      EXPECT_LT(lossOnAPhone(readSound(variantOf(effect, i))), kLittle) << variantOf(effect, i);
    }
  }
  for (auto& name : kMusic) EXPECT_LT(lossOnAPhone(readSound(name)), kLittle) << name;
}

TEST(Sounds, VariantsDiffer) {
  constexpr double kAudible = 2;  // decibels, on the average of the whole picture
  for (auto& effect : kEffects) {
    if (effect.name == kLinks.name) continue;  // these are one tune, not variants
    std::vector<std::vector<double>> pictures;
    for (std::size_t i = 1; i <= effect.variants; ++i) {
      pictures.push_back(pictureOf(readSound(variantOf(effect, i))));
      for (std::size_t other = 1; other < i; ++other) {
        EXPECT_GT(differenceOf(pictures.back(), pictures[other - 1]), kAudible)
            << variantOf(effect, i) << " and " << other;
      }
    }
  }
}

TEST(Sounds, TheWhiteCreatureIsHeardGreetingOverTheMusic) {
  constexpr double kChordIsOver = 350;
  const double music = wholeLoudnessOf(readSound(kLevelMusic));
  for (std::size_t i = 1; i <= 4; ++i) {
    const Recording join = readSound("snd_ingame_comb_create_white_var_0" + std::to_string(i));
    EXPECT_GT(loudnessOf(partOf(join, kChordIsOver, join.milliseconds())), music + 4) << "variant " << i;
  }
}

TEST(Sounds, AGrowingChainClimbsAScale) {
  for (std::size_t i = 0; i < kChain.size(); ++i) {
    const Recording link = readSound(variantOf(kLinks, i + 1));
    const auto strongest = std::max_element(kChain.begin(), kChain.end(), [&](int first, int second) {
      return powerAt(link, first) < powerAt(link, second);
    });
    EXPECT_EQ(*strongest, kChain[i]) << "link " << i + 1;
  }
}

TEST(Sounds, TheMusicIsInTheKeyOfTheChain) {
  EXPECT_GT(purityOf(mixed(readSound(kMenuMusic)), kKey), 30);
  EXPECT_GT(purityOf(mixed(readSound(kLevelMusic)), kKeyOfTheChain), 30);
}

TEST(Sounds, JinglesMeetNoToneOfTheLevelsMusicInASemitone) {
  for (auto& effect : kEffects) {
    if (effect.channels == 1) continue;
    for (std::size_t i = 1; i <= effect.variants; ++i) {
      EXPECT_GT(purityOf(mixed(readSound(variantOf(effect, i))), kKeyOfTheChain), 10) << variantOf(effect, i);
    }
  }
}

}  // namespace
