/*
 * Measures what it costs to keep all audio channels busy, beside a plain mixing loop over the same
 * number of channels. Two looping streams are started first and one looping effect fills the
 * channels that are left. Each pass then updates the audio sixty times, a second's worth, while
 * the plain loop adds up as many blocks of samples.
 */
#include "Audio.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "BareLoop.h"

namespace {

constexpr int kRate = 44100;
constexpr int kFramesPerSecond = 60;

/// The unavoidable part: each sample of each sound is weighed and added.
void mixBarely(const std::vector<std::int16_t>& sound, std::vector<float>& sum, std::vector<std::int16_t>& heard) {
  for (int frame = 0; frame < kFramesPerSecond; ++frame) {
    std::ranges::fill(sum, 0.0f);
    for (int channel = 0; channel < Audio::kChannels; ++channel) {
      // Volumes differ by channel. With 32 channels they add up to 8.16, so samples of 1000 give
      // about 8160: the clamp below is paid for but cuts nothing.
      const float volume = 0.1f + 0.01f * static_cast<float>(channel);
      for (std::size_t i = 0; i < sum.size(); ++i) sum[i] += volume * sound[i];
    }
    for (std::size_t i = 0; i < sum.size(); ++i) {
      heard[i] = static_cast<std::int16_t>(std::clamp(sum[i], -32768.0f, 32767.0f));
    }
    benchmark::DoNotOptimize(heard.data());
  }
}

/// One second of 32 sounds at once, two of them streams. Under "core" stands the share of a processor core it takes.
void everyChannelPlays(benchmark::State& state) {
  BenchApplication bench;
  Audio& audio = app().audio;
  for (const char* music :
       {"assets/Sounds/mus_vizorurezov_menu_theme_loop.ogg", "assets/Sounds/mus_vizorurezov_gameplay_theme_loop.ogg"}) {
    audio.play(audio.loadStream(music), {.loops = -1});
  }
  // Comes after the streams, because the loop below takes every free channel until findFreeChannel
  // gives 0. Endless loops keep the channels from falling silent during the measurement.
  const Ref<Sound> effect = audio.loadSound("assets/Sounds/snd_results_level_cleared_mus_theme.ogg");
  while (audio.findFreeChannel() != 0) audio.play(effect, {.loops = -1});

  // One frame of two interleaved sides: 2 * 44100 / 60 = 1470 samples, 735 for each side.
  const std::vector<std::int16_t> sound(2 * kRate / kFramesPerSecond, 1000);
  std::vector<float> sum(sound.size());
  std::vector<std::int16_t> heard(sound.size());
  double seconds = 0;
  besideBareLoop(
      state,
      [&] {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < kFramesPerSecond; ++i) audio.update(1000.0 / kFramesPerSecond);
        seconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
      },
      [&] { mixBarely(sound, sum, heard); });
  // A pass stands for one second of sound, so seconds per pass are already a share: 0.02 means 2%
  // of a core.
  state.counters["core"] = seconds / static_cast<double>(state.iterations());
}
BENCHMARK(everyChannelPlays)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
