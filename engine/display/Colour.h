#pragma once

#include <algorithm>

#include "EnumNames.h"

/// A colour by its parts from 0 to 1; what lies beyond is cut off.
struct Colour {
  double r = 1, g = 1, b = 1, a = 1;

  constexpr Colour() = default;
  constexpr Colour(double grey) : Colour(grey, grey, grey, 1) {}
  constexpr Colour(double grey, double alpha) : Colour(grey, grey, grey, alpha) {}
  constexpr Colour(double red, double green, double blue, double alpha = 1)
      : r(std::clamp(red, 0.0, 1.0)),
        g(std::clamp(green, 0.0, 1.0)),
        b(std::clamp(blue, 0.0, 1.0)),
        a(std::clamp(alpha, 0.0, 1.0)) {}
  bool operator==(const Colour&) const = default;
};

/// The same with red, green and blue from 0 to 255, as painters write them.
constexpr Colour rgb(double red, double green, double blue, double alpha = 1) {
  return {red / 255, green / 255, blue / 255, alpha};
}

enum class BlendMode { kNormal, kAdd, kMultiply, kScreen };
inline constexpr const char* kBlendModeNames[] = {"normal", "add", "multiply", "screen"};
constexpr Names<BlendMode> namesOf(BlendMode) { return kBlendModeNames; }
