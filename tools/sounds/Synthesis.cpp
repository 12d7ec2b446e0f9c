#include "Synthesis.h"

#include <algorithm>
#include <numbers>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;
constexpr double kSilence = 1e-4;        // -80 dB: a note that has faded to this is over
constexpr double kLongestNote = 15;      // seconds
constexpr double kShortestRelease = 30;  // milliseconds, for tones that would otherwise stop with a click
constexpr int kControlStep = 16;         // samples between two looks at pitch and filters
constexpr double kPluckedAt = 0.18;      // of a string's length
constexpr double kBreath = 0.08;         // the share of air in a voice
constexpr double kMouthResonance = 3.5;  // wide enough to catch an overtone of a high voice
constexpr double kMouthMoves = 0.6;      // of a note's length: then the vowel is reached

/// How much a sample keeps of the one before it in order to fall by 60 dB in the time; 1 for none.
double fading(double milliseconds) {
  return milliseconds > 0 ? std::pow(0.001, 1000 / (milliseconds * kSampleRate)) : 1;
}

double arrival(double seconds, double milliseconds) {
  return milliseconds > 0 ? std::min(1.0, seconds * 1000 / milliseconds) : 1;
}

class Noise {
 public:
  explicit Noise(std::uint32_t seed) : state(seed * 2654435761u + 1) {}
  double next() {
    state = state * 1664525u + 1013904223u;
    return static_cast<double>(state) / 2147483648.0 - 1;
  }

 private:
  std::uint32_t state;
};

/// A state-variable filter that stays steady while its frequency moves.
class Filter {
 public:
  void tune(double hertz, double resonance) {
    const double g = std::tan(std::numbers::pi * std::clamp(hertz, 20.0, 0.45 * kSampleRate) / kSampleRate);
    damping = 1 / resonance;
    first = 1 / (1 + g * (g + damping));
    second = g * first;
    third = g * second;
  }
  void feed(double input) {
    const double rest = input - low2;
    band = first * band2 + second * rest;
    low = low2 + second * band2 + third * rest;
    band2 = 2 * band - band2;
    low2 = 2 * low - low2;
    high = input - damping * band - low;
  }
  double lowpass(double input) { return feed(input), low; }
  double highpass(double input) { return feed(input), high; }
  double bandpass(double input) { return feed(input), band * damping; }

 private:
  double damping = 1, first = 0, second = 0, third = 0;
  double low = 0, band = 0, high = 0, low2 = 0, band2 = 0;
};

/// A plucked string: its shape runs round and loses its edges on the way.
class String {
 public:
  explicit String(double hertz) {
    const double turn = kSampleRate / hertz - 0.5;
    const double whole = std::floor(turn - 0.1);
    correction = (1 - (turn - whole)) / (1 + (turn - whole));
    shape.resize(static_cast<std::size_t>(std::max(2.0, whole)));
    const auto plucked = static_cast<std::size_t>(std::ceil(kPluckedAt * static_cast<double>(shape.size())));
    const double rest = static_cast<double>(plucked) / static_cast<double>(shape.size() - plucked);
    for (std::size_t i = 0; i < shape.size(); ++i) shape[i] = i < plucked ? 1 : -rest;
  }
  double next() {
    const double out = shape[place], smooth = (out + before) / 2;
    before = out;
    tuned = correction * (smooth - tuned) + smoothBefore;
    smoothBefore = smooth;
    shape[place] = tuned;
    place = (place + 1) % shape.size();
    return out;
  }

 private:
  std::vector<double> shape;
  std::size_t place = 0;
  double correction = 0, before = 0, smoothBefore = 0, tuned = 0;
};

/// A sawtooth without the mirrored overtones that its edge would make.
double saw(double phase, double step) {
  double value = 2 * phase - 1;
  if (phase < step) {
    const double t = phase / step;
    value -= t + t - t * t - 1;
  } else if (phase > 1 - step) {
    const double t = (phase - 1) / step;
    value -= t * t + t + t + 1;
  }
  return value;
}

class Tone {
 public:
  Tone(const Layer& played, const Note& note, std::uint32_t seed)
      : layer(played), noise(seed), base(pitchOf(played, note)), string(base), noteLength(note.length / 1000) {
    // Short bars and strings ring shorter. Overtones fall behind when a note is struck softly.
    const double shortness = layer.fixed > 0 ? 1 : std::pow(261.6 / (base / layer.ratio), 0.35);
    decay = fading(layer.decay * shortness);
    const bool neverEnds = layer.decay == 0 && layer.release == 0;
    release = fading(neverEnds ? kShortestRelease : layer.release);
    level = amplitudeOf(layer.level) * std::pow(note.strength, layer.ratio > 1.5 ? 2.5 : 1.3);
  }

  void addTo(std::vector<double>& out) {
    const auto longest = static_cast<std::size_t>(kLongestNote * kSampleRate);
    const double attackEnd = layer.attack / 1000;
    double fade = 1;
    for (std::size_t i = 0; i < longest && fade > kSilence; ++i) {
      const double seconds = static_cast<double>(i) / kSampleRate;
      if (i % kControlStep == 0) steer(seconds);
      const double rising = seconds < attackEnd ? std::sin(seconds / attackEnd * kTurn / 4) : 1;
      if (i >= out.size()) out.resize(i + kSampleRate / 4);
      out[i] += filtered(source()) * level * fade * rising * tremolo;
      if (seconds >= attackEnd) fade *= decay;
      if (seconds >= noteLength) fade *= release;
    }
  }

 private:
  static double pitchOf(const Layer& layer, const Note& note) {
    return layer.fixed > 0 ? layer.fixed : layer.ratio * 440 * std::exp2((note.pitch - 69) / 12);
  }

  void steer(double seconds) {
    const double away = layer.glide * std::pow(1 - arrival(seconds, layer.glideTime), 2);
    const double shake = layer.vibratoDepth * std::sin(kTurn * layer.vibratoRate * seconds) * arrival(seconds, 150);
    step = base * std::exp2((away + shake) / 12) / kSampleRate;
    tremolo = 1 - layer.tremoloDepth * (0.5 - 0.5 * std::cos(kTurn * layer.tremoloRate * seconds));
    const double moved = std::pow(layer.sweep, arrival(seconds, layer.sweepTime));
    if (layer.lowpass > 0) low.tune(layer.lowpass * moved, layer.resonance);
    if (layer.highpass > 0) high.tune(layer.highpass * moved, layer.resonance);
    if (layer.band > 0) band.tune(layer.band * moved, layer.resonance);
    if (layer.source != Source::kVoice) return;
    const double opened = arrival(seconds, kMouthMoves * noteLength * 1000);
    for (std::size_t i = 0; i < 3; ++i) {
      mouth[i].tune(std::lerp(layer.mouthFrom.formants[i], layer.mouthTo.formants[i], opened), kMouthResonance);
    }
  }

  double source() {
    if (layer.source == Source::kNoise) return noise.next();
    if (layer.source == Source::kString) return string.next();
    phase += step;
    phase -= std::floor(phase);
    switch (layer.source) {
      case Source::kTriangle:
        return 1 - 4 * std::abs(phase - 0.5);
      case Source::kSaw:
        return saw(phase, step);
      case Source::kVoice:
        return spoken(saw(phase, step) + kBreath * noise.next());
      default:
        return std::sin(kTurn * phase);
    }
  }

  double spoken(double sound) {
    return 2.5 * mouth[0].bandpass(sound) + 3.5 * mouth[1].bandpass(sound) + 3.5 * mouth[2].bandpass(sound);
  }

  double filtered(double sound) {
    if (layer.lowpass > 0) sound = low.lowpass(sound);
    if (layer.highpass > 0) sound = high.highpass(sound);
    if (layer.band > 0) sound = band.bandpass(sound);
    return sound;
  }

  const Layer& layer;
  Noise noise;
  double base;
  String string;
  double noteLength, decay = 1, release = 1, level = 1;
  double phase = 0, step = 0, tremolo = 1;
  Filter low, high, band, mouth[3];
};

}  // namespace

std::vector<double> playNote(const Instrument& instrument, const Note& note, std::uint32_t seed) {
  std::vector<double> out;
  for (auto& layer : instrument) Tone(layer, note, seed++).addTo(out);
  return out;
}
