/*
 * Computes eased values from a few curves over 0 to 1. The templates `in`, `out` and `inOut` turn
 * such a curve into a function of elapsed time, duration, start and change, and each constant
 * pairs one of these with the function that leads back. `mirror` swaps that pair, or wraps a curve
 * of one's own in a new one.
 */
#include "Easing.h"

#include <cmath>
#include <iterator>
#include <numbers>

namespace {

constexpr double kPi = std::numbers::pi;

// Every family is one curve from 0 to 1 that starts slowly. Its ease-out is the same curve backwards, and its
// ease-in-out runs the one over the first half and the other over the second.

template <int kPower>
double power(double t) {
  double result = t;
  for (int i = 1; i < kPower; ++i) result *= t;
  return result;
}
// At 0 the power of two is still about 0.001, so the ends are set by hand; otherwise a move would
// begin with a small jump.
double exponential(double t) { return t <= 0 ? 0 : t >= 1 ? 1 : std::exp2(10 * (t - 1)); }
double sine(double t) { return 1 - std::cos(t * kPi / 2); }
double circular(double t) { return 1 - std::sqrt(1 - t * t); }

template <int kPeriodInHundredths>
double elastic(double t) {
  constexpr double kPeriod = kPeriodInHundredths / 100.0;
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - kPeriod / 4) * 2 * kPi / kPeriod);
}

constexpr double kOvershoot = 1.70158;
template <int kFactorInThousandths>
double back(double t) {
  constexpr double kReach = kOvershoot * kFactorInThousandths / 1000;
  // Below 0 until t = kReach / (kReach + 1), about 0.63 for a factor of 1000: t = 0.5 gives about
  // -0.088.
  return t * t * ((kReach + 1) * t - kReach);
}

double bounce(double t) {
  struct Arc {
    double end, centre, height;  // on a way of 2.75
  };
  constexpr Arc kArcs[] = {{1, 0, 0}, {2, 1.5, 0.75}, {2.5, 2.25, 0.9375}, {2.75, 2.625, 0.984375}};
  // Measured back from the end: t = 1 gives left = 0 and the value 1. At t = 0 left is 2.75, which
  // no arc's end exceeds, so the search stops at the last one: 1 - 0.015625 - 0.984375 = 0.
  const double left = 2.75 * (1 - t);
  const Arc* arc = kArcs;
  while (left >= arc->end && arc != std::end(kArcs) - 1) ++arc;
  return 1 - (left - arc->centre) * (left - arc->centre) - arc->height;
}

using Curve = double (*)(double t);

double linear(double elapsed, double duration, double start, double change) {
  return change * elapsed / duration + start;
}
template <Curve kCurve>
double in(double elapsed, double duration, double start, double change) {
  // The duration must not be 0. `Transitions` keeps to this by calling a curve only before the
  // time is over.
  return change * kCurve(elapsed / duration) + start;
}
template <Curve kCurve>
double out(double elapsed, double duration, double start, double change) {
  return change * (1 - kCurve(1 - elapsed / duration)) + start;
}
template <Curve kCurve>
double inOut(double elapsed, double duration, double start, double change) {
  // With `power<2>`, a quarter of the duration gives t = 0.5 and 0.25 / 2 = 0.125 of the change;
  // three quarters give t = 1.5 and 1 - 0.125 = 0.875.
  const double t = 2 * elapsed / duration;
  return change * (t < 1 ? kCurve(t) / 2 : 1 - kCurve(2 - t) / 2) + start;
}

}  // namespace

// Set at compile time, so that an Easing built by another file's static initialiser already finds
// `kLinear` filled in.
constinit const Easing Easing::kLinear(linear, linear), Easing::kInQuad(in<power<2>>, out<power<2>>),
    Easing::kOutQuad(out<power<2>>, in<power<2>>), Easing::kInOutQuad(inOut<power<2>>, inOut<power<2>>),
    Easing::kInCubic(in<power<3>>, out<power<3>>), Easing::kOutCubic(out<power<3>>, in<power<3>>),
    Easing::kInOutCubic(inOut<power<3>>, inOut<power<3>>), Easing::kInQuart(in<power<4>>, out<power<4>>),
    Easing::kOutQuart(out<power<4>>, in<power<4>>), Easing::kInOutQuart(inOut<power<4>>, inOut<power<4>>),
    Easing::kInQuint(in<power<5>>, out<power<5>>), Easing::kOutQuint(out<power<5>>, in<power<5>>),
    Easing::kInOutQuint(inOut<power<5>>, inOut<power<5>>), Easing::kInExpo(in<exponential>, out<exponential>),
    Easing::kOutExpo(out<exponential>, in<exponential>), Easing::kInOutExpo(inOut<exponential>, inOut<exponential>),
    Easing::kInSine(in<sine>, out<sine>), Easing::kOutSine(out<sine>, in<sine>),
    Easing::kInOutSine(inOut<sine>, inOut<sine>), Easing::kInCirc(in<circular>, out<circular>),
    Easing::kOutCirc(out<circular>, in<circular>), Easing::kInOutCirc(inOut<circular>, inOut<circular>),
    Easing::kInElastic(in<elastic<30>>, out<elastic<30>>), Easing::kOutElastic(out<elastic<30>>, in<elastic<30>>),
    Easing::kInOutElastic(inOut<elastic<45>>, inOut<elastic<45>>), Easing::kInBack(in<back<1000>>, out<back<1000>>),
    Easing::kOutBack(out<back<1000>>, in<back<1000>>), Easing::kInOutBack(inOut<back<1525>>, inOut<back<1525>>),
    Easing::kInBounce(in<bounce>, out<bounce>), Easing::kOutBounce(out<bounce>, in<bounce>),
    Easing::kInOutBounce(inOut<bounce>, inOut<bounce>);

Easing Easing::mirror() const {
  if (!made) return {mirrored, curve};
  // Runs the copied curve backwards in time, from the far end by the opposite change. The result
  // has no plain function.
  return [forth = *this](double elapsed, double duration, double start, double change) {
    return forth(duration - elapsed, duration, start + change, -change);
  };
}
