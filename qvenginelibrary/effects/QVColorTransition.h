#pragma once

#include <optional>

#include "Transitions.h"

class Tinted;
struct Colour;

/// The parts of a colour from 0 to 1. Those that are absent stay as the object has them: `{1, 0, 0}` leaves its alpha
/// alone, `{{}, 0.5, {}}` is a green only.
struct ColorChannels {
  ColorChannels(std::optional<double> red, std::optional<double> green, std::optional<double> blue,
                std::optional<double> alpha = {})
      : r(red), g(green), b(blue), a(alpha) {}
  ColorChannels(const Colour& colour);

  std::optional<double> r, g, b, a;
};

struct ColorTransitionParams {
  ColorChannels colorFrom{1, 1, 1, 1};  ///< only the parts that it names are changed
  ColorChannels colorTo{0, 0, 0, 1};    ///< a part that is missing here stays at its start
  double time = 1000;
  double delay = 0;
  Easing transition{};
  Callback<Tinted&> onComplete{};  ///< never, when the object is gone by then
};

/// Leads the fill colour of an object from one colour to another. Several can run at once when each has its own parts.
///
///     startTransition("blush", colorTransition(*cheek, {.colorFrom = {1, 1, 1}, .colorTo = {1, 0.4, 0.4}}));
///     colorTransition(*title->main, {.colorTo = rgb(255, 200, 0)});   // a styled text
Ref<Transition> colorTransition(Tinted& object, const ColorTransitionParams& params = {});
