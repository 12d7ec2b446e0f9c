#include "Mixdown.h"

#include <array>
#include <random>

#include "Synthesis.h"

namespace {

constexpr double kCeiling = 0.5;          // several sounds play at once
constexpr double kHighestSpike = 9;       // decibels from the loudness: what is soft must not use up the common room
constexpr double kLimiterReach = 0.004;   // seconds that the limiter looks ahead and back
constexpr double kFade = 0.2;             // of an effect's length, at its end
constexpr double kSilentEnd = 0.006;      // seconds
constexpr double kUpbeat = 25;            // milliseconds of music before its first note: nothing is struck at the seam
constexpr double kStrengthVaries = 0.12;  // in the hands of a human

std::size_t framesOf(double milliseconds) {
  return static_cast<std::size_t>(std::lround(milliseconds * kSampleRate / 1000));
}

/// Eight echoes that feed each other, of lengths that never meet, behind four that blur what comes in.
class Room {
 public:
  explicit Room(double milliseconds) {
    for (std::size_t i = 0; i < kLengths.size(); ++i) {
      echoes[i].resize(kLengths[i]);
      kept[i] = std::pow(0.001, 1000.0 * static_cast<double>(kLengths[i]) / (milliseconds * kSampleRate));
    }
    for (std::size_t i = 0; i < kBlurs.size(); ++i) blurs[i].resize(kBlurs[i]);
  }

  void next(double input, double& left, double& right) {
    for (auto& blur : blurs) {
      double& delayed = blur[time % blur.size()];
      const double out = delayed - 0.6 * input;
      delayed = input + 0.6 * out;
      input = out;
    }
    double sum = 0;
    for (std::size_t i = 0; i < echoes.size(); ++i) {
      const double heard = echoes[i][time % echoes[i].size()];
      dulled[i] += kWarmth * (heard - dulled[i]);
      sum += dulled[i];
      (i % 2 == 0 ? left : right) += (i % 4 < 2 ? 0.5 : -0.5) * heard;
    }
    for (std::size_t i = 0; i < echoes.size(); ++i) {
      echoes[i][time % echoes[i].size()] = input * 0.7 + kept[i] * (dulled[i] - sum / 4);
    }
    ++time;
  }

 private:
  static constexpr std::array<std::size_t, 8> kLengths = {1123, 1307, 1499, 1693, 1877, 2081, 2293, 2521};
  static constexpr std::array<std::size_t, 4> kBlurs = {149, 211, 347, 521};
  static constexpr double kWarmth = 0.55;

  std::array<std::vector<double>, 8> echoes;
  std::array<std::vector<double>, 4> blurs;
  std::array<double, 8> kept{}, dulled{};
  std::size_t time = 0;
};

struct Mix {
  Channels dry;
  std::vector<double> sent;  // to the room
};

void addNote(Mix& mix, const Part& part, const std::vector<double>& tone, std::size_t start, bool wraps) {
  const double volume = amplitudeOf(part.volume), sent = amplitudeOf(part.reverb);
  const double angle = (part.pan + 1) * std::numbers::pi / 4;
  const double left = volume * std::numbers::sqrt2 * std::cos(angle);
  const double right = volume * std::numbers::sqrt2 * std::sin(angle);
  const std::size_t frames = mix.sent.size();
  for (std::size_t i = 0; i < tone.size(); ++i) {
    std::size_t frame = start + i;
    if (frame >= frames && !wraps) return;
    frame %= frames;
    mix.dry[0][frame] += tone[i] * left;
    mix.dry[1][frame] += tone[i] * right;
    mix.sent[frame] += tone[i] * volume * sent;
  }
}

Mix playNotes(const Sound& sound) {
  const std::size_t frames = framesOf(sound.length);
  Mix mix{Channels(2, std::vector<double>(frames)), std::vector<double>(frames)};
  std::minstd_rand dice;
  double strummed = 0;
  for (std::size_t i = 0; i < sound.notes.size(); ++i) {
    Note note = sound.notes[i];
    const Part& part = sound.parts[note.part];
    const bool inChord = i > 0 && sound.notes[i - 1].part == note.part && sound.notes[i - 1].start == note.start;
    strummed = inChord ? strummed + part.strum : 0;
    const auto seed = static_cast<std::uint32_t>(dice());
    const double chance = static_cast<double>(seed) / static_cast<double>(dice.max());
    if (part.human > 0) note.strength *= 1 + kStrengthVaries * (2 * std::fmod(chance * 97, 1) - 1);
    const double start = note.start + strummed + chance * part.human + (sound.isMusic ? kUpbeat : 0);
    addNote(mix, part, playNote(part.instrument, note, seed), framesOf(start), sound.isMusic);
  }
  return mix;
}

/// Music hears the room as it is when the piece has already been playing: the first of two rounds only fills it.
void addRoom(Mix& mix, const Sound& sound) {
  Room room(sound.room);
  for (int round = sound.isMusic ? 0 : 1; round < 2; ++round) {
    for (std::size_t i = 0; i < mix.sent.size(); ++i) {
      double left = 0, right = 0;
      room.next(mix.sent[i], left, right);
      if (round == 0) continue;
      mix.dry[0][i] += left;
      mix.dry[1][i] += right;
    }
  }
}

/// A loop may begin anywhere in its upbeat: where both sides are nearest to silence, so that its first play makes no
/// click.
void beginWhereItIsStill(Channels& channels) {
  std::size_t stillest = 0;
  for (std::size_t i = 1; i < framesOf(kUpbeat); ++i) {
    if (peakOf(channels, i, i + 1) < peakOf(channels, stillest, stillest + 1)) stillest = i;
  }
  for (auto& channel : channels) std::ranges::rotate(channel, channel.begin() + static_cast<std::ptrdiff_t>(stillest));
}

void endInSilence(Channels& channels) {
  const auto silent = static_cast<std::size_t>(kSilentEnd * kSampleRate);
  for (auto& channel : channels) {
    const std::size_t end = channel.size() - std::min(channel.size(), silent);
    const auto fade = static_cast<std::size_t>(kFade * static_cast<double>(channel.size()));
    for (std::size_t i = end - std::min(end, fade); i < channel.size(); ++i) {
      const double left = i < end ? static_cast<double>(end - i) / static_cast<double>(fade) : 0;
      channel[i] *= std::pow(std::sin(left * std::numbers::pi / 2), 2);
    }
  }
}

/// Ducks the sound smoothly around whatever would pass the ceiling. The frames form a ring, for loops.
void limit(Channels& channels, double ceiling) {
  const std::size_t frames = channels[0].size();
  const std::size_t reach = std::min(frames / 4, static_cast<std::size_t>(kLimiterReach * kSampleRate));
  const std::size_t window = 2 * reach + 1;
  std::vector<double> allowed(frames, 1);
  for (std::size_t i = 0; i < frames; ++i) {
    const double gain = ceiling / std::max(ceiling, peakOf(channels, i, i + 1));
    if (gain == 1) continue;
    for (std::size_t j = 0; j < window; ++j) {
      double& near = allowed[(i + frames + j - reach) % frames];
      near = std::min(near, gain);
    }
  }
  double sum = 0;
  for (std::size_t j = 0; j < window; ++j) sum += allowed[(frames + j - reach) % frames];
  for (std::size_t i = 0; i < frames; ++i) {
    for (auto& channel : channels) channel[i] *= sum / static_cast<double>(window);
    sum += allowed[(i + reach + 1) % frames] - allowed[(i + frames - reach) % frames];
  }
}

}  // namespace

Channels mixDown(const Sound& sound) {
  Mix mix = playNotes(sound);
  addRoom(mix, sound);
  Channels& channels = mix.dry;
  if (sound.channels == 1) {
    for (std::size_t i = 0; i < channels[0].size(); ++i) channels[0][i] = (channels[0][i] + channels[1][i]) / 2;
    channels.pop_back();
  }
  sound.isMusic ? beginWhereItIsStill(channels) : endInSilence(channels);
  const double gain = amplitudeOf(sound.loudness - loudnessOf(channels, kSampleRate));
  for (auto& channel : channels) {
    for (auto& sample : channel) sample *= gain;
  }
  limit(channels, std::min(kCeiling, amplitudeOf(sound.loudness + kHighestSpike)));
  return channels;
}
