#pragma once

#include <cmath>
#include <cstdint>
#include <vector>

#include "Score.h"

constexpr int kSampleRate = 44100;

inline double amplitudeOf(double decibels) { return std::pow(10, decibels / 20); }

/// Plays one note and lets it ring out. The length of the note is in milliseconds; noise follows the seed, so that the
/// same seed sounds the same.
std::vector<double> playNote(const Instrument& instrument, const Note& note, std::uint32_t seed);
