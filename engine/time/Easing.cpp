#include "Easing.h"

#include <cmath>
#include <iterator>
#include <numbers>
#include <utility>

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
  return t * t * ((kReach + 1) * t - kReach);
}

double bounce(double t) {
  struct Arc {
    double end, centre, height;  // on a way of 2.75
  };
  constexpr Arc kArcs[] = {{1, 0, 0}, {2, 1.5, 0.75}, {2.5, 2.25, 0.9375}, {2.75, 2.625, 0.984375}};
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
  return change * kCurve(elapsed / duration) + start;
}
template <Curve kCurve>
double out(double elapsed, double duration, double start, double change) {
  return change * (1 - kCurve(1 - elapsed / duration)) + start;
}
template <Curve kCurve>
double inOut(double elapsed, double duration, double start, double change) {
  const double t = 2 * elapsed / duration;
  return change * (t < 1 ? kCurve(t) / 2 : 1 - kCurve(2 - t) / 2) + start;
}

constexpr std::pair<std::string_view, Easing> kEasings[] = {
    {"linear", linear},
    {"inQuad", in<power<2>>},
    {"outQuad", out<power<2>>},
    {"inOutQuad", inOut<power<2>>},
    {"inCubic", in<power<3>>},
    {"outCubic", out<power<3>>},
    {"inOutCubic", inOut<power<3>>},
    {"inQuart", in<power<4>>},
    {"outQuart", out<power<4>>},
    {"inOutQuart", inOut<power<4>>},
    {"inQuint", in<power<5>>},
    {"outQuint", out<power<5>>},
    {"inOutQuint", inOut<power<5>>},
    {"inExpo", in<exponential>},
    {"outExpo", out<exponential>},
    {"inOutExpo", inOut<exponential>},
    {"inSine", in<sine>},
    {"outSine", out<sine>},
    {"inOutSine", inOut<sine>},
    {"inCirc", in<circular>},
    {"outCirc", out<circular>},
    {"inOutCirc", inOut<circular>},
    {"inElastic", in<elastic<30>>},
    {"outElastic", out<elastic<30>>},
    {"inOutElastic", inOut<elastic<45>>},
    {"inBack", in<back<1000>>},
    {"outBack", out<back<1000>>},
    {"inOutBack", inOut<back<1525>>},
    {"inBounce", in<bounce>},
    {"outBounce", out<bounce>},
    {"inOutBounce", inOut<bounce>},
};

}  // namespace

Easing easingNamed(std::string_view name) {
  for (const auto& [known, easing] : kEasings) {
    if (known == name) return easing;
  }
  return nullptr;
}
