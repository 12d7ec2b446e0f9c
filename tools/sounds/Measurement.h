#pragma once

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <stdexcept>
#include <string>
#include <vector>

// What can be measured of a sound. Kept in one header, because the tool and the tests of its files both need it.

using Channels = std::vector<std::vector<double>>;

/// Turns a level into decibels below full scale; silence is -120.
inline double inDecibels(double level) { return 20 * std::log10(std::max(level, 1e-6)); }

/// The greatest level in the frames from begin to end.
inline double peakOf(const Channels& sound, std::size_t begin, std::size_t end) {
  double peak = 0;
  for (auto& channel : sound) {
    for (std::size_t i = begin; i < std::min(end, channel.size()); ++i) peak = std::max(peak, std::abs(channel[i]));
  }
  return peak;
}

/// One stage of a filter: two poles, two zeros.
struct FilterStage {
  double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
  double next(double x) {
    const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    x2 = x1, x1 = x, y2 = y1, y1 = y;
    return y;
  }
};

inline FilterStage highpassOf(double hertz, double resonance, int sampleRate) {
  const double k = std::tan(std::numbers::pi * hertz / sampleRate), norm = 1 + k / resonance + k * k;
  return {1 / norm, -2 / norm, 1 / norm, 2 * (k * k - 1) / norm, (1 - k / resonance + k * k) / norm};
}

/// What the ear makes of a sound, sample by sample, as power: deep tones count less and high ones more (the weighting
/// of ITU-R BS.1770). One channel is heard from both sides.
inline std::vector<double> heardPowerOf(const Channels& sound, int sampleRate) {
  const double k = std::tan(std::numbers::pi * 1681.97 / sampleRate), q = 0.7072, high = 1.5849, middle = 1.2587;
  const double norm = 1 + k / q + k * k, offset = std::pow(10, -0.0691), sides = sound.size() == 1 ? 2 : 1;
  std::vector<double> power(sound.at(0).size());
  for (auto& channel : sound) {
    FilterStage shelf{(high + middle * k / q + k * k) / norm, 2 * (k * k - high) / norm,
                      (high - middle * k / q + k * k) / norm, 2 * (k * k - 1) / norm, (1 - k / q + k * k) / norm};
    FilterStage cut = highpassOf(38.135, 0.5003, sampleRate);
    for (std::size_t i = 0; i < channel.size(); ++i) {
      power[i] += offset * sides * std::pow(cut.next(shelf.next(channel[i])), 2);
    }
  }
  return power;
}

/// Power in decibels.
inline double loudnessOfPower(double power) { return 10 * std::log10(std::max(power, 1e-12)); }

/// How loud the loudest fifth of a second is to the ear, in decibels. Brief effects and music compare by it: what is
/// shorter than that seems softer.
inline double loudnessOf(const Channels& sound, int sampleRate) {
  const auto window = static_cast<std::size_t>(sampleRate / 5);
  std::vector<double> power = heardPowerOf(sound, sampleRate);
  power.resize(power.size() + window);
  double sum = 0, loudest = 0;
  for (std::size_t i = 0; i < power.size(); ++i) {
    sum += power[i] - (i >= window ? power[i - window] : 0);
    loudest = std::max(loudest, sum);
  }
  return loudnessOfPower(loudest / static_cast<double>(window));
}

/// How loud a long sound is as a whole, in LUFS: its quiet stretches don't count.
inline double wholeLoudnessOf(const Channels& sound, int sampleRate) {
  constexpr double kSilence = -70, kQuiet = -10;  // the second from the average of what is no silence
  const std::vector<double> power = heardPowerOf(sound, sampleRate);
  const auto block = static_cast<std::size_t>(sampleRate * 2 / 5), step = block / 4;
  std::vector<double> blocks;
  for (std::size_t i = 0; i + block <= power.size(); i += step) {
    blocks.push_back(std::accumulate(&power[i], &power[i] + block, 0.0) / static_cast<double>(block));
  }
  const auto averageAbove = [&blocks](double threshold) {
    std::erase_if(blocks, [threshold](double one) { return loudnessOfPower(one) <= threshold; });
    const double count = static_cast<double>(std::max<std::size_t>(blocks.size(), 1));
    return loudnessOfPower(std::accumulate(blocks.begin(), blocks.end(), 0.0) / count);
  };
  return averageAbove(averageAbove(kSilence) + kQuiet);
}

/// What is left of a sound on the one small speaker of a phone, which is deaf to all that is deep.
inline Channels onAPhone(const Channels& sound, int sampleRate) {
  constexpr double kDeepest = 450;
  FilterStage first = highpassOf(kDeepest, 0.5412, sampleRate), second = highpassOf(kDeepest, 1.3066, sampleRate);
  std::vector<double> heard(sound.at(0).size());
  for (std::size_t i = 0; i < heard.size(); ++i) {
    double sum = 0;
    for (auto& channel : sound) sum += channel[i];
    heard[i] = second.next(first.next(sum / static_cast<double>(sound.size())));
  }
  return {heard};
}

struct Recording {
  int sampleRate = 0;
  Channels channels;
  std::size_t frames() const { return channels.at(0).size(); }
  double milliseconds() const { return 1000.0 * static_cast<double>(frames()) / sampleRate; }
  std::size_t frameAt(double time) const { return static_cast<std::size_t>(std::max(0.0, time) * sampleRate / 1000); }
};

/// Decodes an Ogg Vorbis file.
inline Recording readRecording(const std::string& path) {
  OggVorbis_File file;
  if (ov_fopen(path.c_str(), &file) != 0) throw std::runtime_error(path + " is no Ogg Vorbis file");
  const vorbis_info* info = ov_info(&file, -1);
  Recording recording{static_cast<int>(info->rate), Channels(static_cast<std::size_t>(info->channels))};
  float** samples = nullptr;
  int section = 0;
  for (long count; (count = ov_read_float(&file, &samples, 4096, &section)) != 0;) {
    if (count < 0) throw std::runtime_error(path + " is damaged");
    for (std::size_t c = 0; c < recording.channels.size(); ++c) {
      recording.channels[c].insert(recording.channels[c].end(), samples[c], samples[c] + count);
    }
  }
  ov_clear(&file);
  return recording;
}

inline double peakOf(const Recording& recording) { return peakOf(recording.channels, 0, recording.frames()); }
inline double loudnessOf(const Recording& recording) { return loudnessOf(recording.channels, recording.sampleRate); }
inline double wholeLoudnessOf(const Recording& recording) {
  return wholeLoudnessOf(recording.channels, recording.sampleRate);
}

/// How much softer it is on a phone, in decibels.
inline double lossOnAPhone(const Recording& recording) {
  return loudnessOf(recording) - loudnessOf(onAPhone(recording.channels, recording.sampleRate), recording.sampleRate);
}

/// When it can first be heard, in milliseconds.
inline double startOf(const Recording& recording) {
  constexpr double kAudible = 0.01;
  std::size_t frame = 0;
  while (frame < recording.frames() && peakOf(recording.channels, frame, frame + 1) < kAudible) ++frame;
  return 1000.0 * static_cast<double>(frame) / recording.sampleRate;
}

/// The level of its last five milliseconds.
inline double endOf(const Recording& recording) {
  return inDecibels(peakOf(recording.channels, recording.frameAt(recording.milliseconds() - 5), recording.frames()));
}

/// The click that a loop makes when it starts again, in decibels: how far its first sample lies from where the curve of
/// the last ones was heading.
inline double seamOf(const Recording& recording) {
  const std::size_t end = recording.frames();
  double worst = 0;
  for (auto& channel : recording.channels) {
    const double expected = 3 * (channel[end - 1] - channel[end - 2]) + channel[end - 3];
    worst = std::max(worst, std::abs(channel[0] - expected));
  }
  return inDecibels(worst);
}
