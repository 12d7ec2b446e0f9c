#pragma once

#include <span>

// Round a number onto a ladder of rising levels, so that many values fall into a few. The scale stretches the ladder.

/// From 1 to 1000, in steps that grow.
extern const std::span<const double> kDefaultLevels;

/// To the next level above; what lies beyond the top is the top.
double normalizeCeil(double value, double scale = 1, std::span<const double> levels = kDefaultLevels);
/// To the next level below; 0 below the first.
double normalizeFloor(double value, double scale = 1, std::span<const double> levels = kDefaultLevels);
