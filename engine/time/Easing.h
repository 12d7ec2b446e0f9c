#pragma once

#include <concepts>
#include <functional>

#include "Ref.h"

/// The curve by which something moves: `.transition = Easing::kOutQuad`. "In" starts slowly, "out" ends slowly.
class Easing {
 public:
  static const Easing kLinear;
  static const Easing kInQuad, kOutQuad, kInOutQuad;
  static const Easing kInCubic, kOutCubic, kInOutCubic;
  static const Easing kInQuart, kOutQuart, kInOutQuart;
  static const Easing kInQuint, kOutQuint, kInOutQuint;
  static const Easing kInExpo, kOutExpo, kInOutExpo;
  static const Easing kInSine, kOutSine, kInOutSine;
  static const Easing kInCirc, kOutCirc, kInOutCirc;
  static const Easing kInElastic, kOutElastic, kInOutElastic;  ///< swings around the slow end
  static const Easing kInBack, kOutBack, kInOutBack;           ///< goes too far there, and comes back
  static const Easing kInBounce, kOutBounce, kInOutBounce;     ///< falls there like a ball

  using Curve = double (*)(double elapsed, double duration, double start, double change);

  Easing() : Easing(kLinear) {}
  /// A curve of one's own: a function that takes the same as the call below.
  template <class F>
  requires std::is_invocable_r_v<double, F&, double, double, double, double> Easing(F function)
      : made(make<Made>(std::move(function))) {}

  /// The value after `elapsed` of `duration`, from `start` on by `change` in all.
  double operator()(double elapsed, double duration, double start, double change) const {
    return made ? made->curve(elapsed, duration, start, change) : curve(elapsed, duration, start, change);
  }
  /// The function behind one of the constants, for whoever calls it ten thousand times a frame; nullptr for a curve of
  /// one's own.
  Curve plain() const { return curve; }
  /// The curve that leads back as this one came: that of `kInQuad` is `kOutQuad`.
  Easing mirror() const;

  bool operator==(const Easing&) const = default;

 private:
  struct Made final : Counted {
    template <class F>
    explicit Made(F function) : curve(std::move(function)) {}
    const std::function<double(double, double, double, double)> curve;
  };
  constexpr Easing(Curve forth, Curve back) : curve(forth), mirrored(back) {}

  Curve curve = nullptr;
  Ref<Made> made;  // in place of the plain functions
  Curve mirrored = nullptr;
};
