#include "QVEasing.h"

#include <cmath>
#include <optional>
#include <ranges>

#include "QVMath.h"

// In all of these, t is the elapsed time of the duration T, and the value goes from b on by c.

namespace {

/// The remainder that is never negative.
double wrapped(double t, double T) { return t - T * std::floor(t / T); }

/// A stretch of a curve, measured for one duration, start and change, and stretched to run all the way.
class Stretch {
 public:
  Stretch(const Easing& e, double startFraction, double endFraction, double T, double b, double c)
      : begin(startFraction * T), pace(endFraction - startFraction), from(e(begin, T, b, c)) {
    const double way = e(endFraction * T, T, b, c) - from;
    if (way == 0) return;
    start = c / way * b + (b - c / way * from);
    change = c / way * c;
  }
  double at(const Easing& e, double t, double T) const { return start ? e(pace * t + begin, T, *start, change) : from; }

 private:
  double begin, pace, from;
  std::optional<double> start;  // nothing when the stretch leads nowhere
  double change = 0;
};

}  // namespace

double QVEasing::continuousLoop(double t, double T, double b, double c) {
  return b + c * (1 - std::abs(t - T / 2) / (T / 2));
}
double QVEasing::constantFrom(double, double, double b, double) { return b; }

Easing QVEasing::constant(double value) {
  return [value](double, double, double, double) { return value; };
}

Easing QVEasing::bezier1D(const std::vector<double>& controlPoints) {
  const int degree = static_cast<int>(controlPoints.size()) - 1;
  std::vector<double> coefficients;  // of the powers of the time
  for (int power = 0; power <= degree; ++power) {
    double sum = 0;
    for (int i = 0; i <= power; ++i) {
      const double sign = (i + power) % 2 == 0 ? 1 : -1;
      sum += sign * controlPoints[static_cast<std::size_t>(i)] / (factorial(i) * factorial(power - i));
    }
    coefficients.push_back(factorial(degree) / factorial(degree - power) * sum);
  }
  return [coefficients](double t, double T, double b, double c) {
    double share = 0;
    for (const double coefficient : coefficients | std::views::reverse) share = share * t / T + coefficient;
    return b + c * share;
  };
}

Easing QVEasing::loopEasing(Easing e) {
  return [e](double t, double T, double b, double c) { return e(T - std::abs(2 * t - T), T, b, c); };
}
Easing QVEasing::phaseEasing(Easing e, double phase) {
  return [e, phase](double t, double T, double b, double c) { return e(wrapped(t + phase, T), T, b, c); };
}
Easing QVEasing::phaseFracEasing(Easing e, double fraction) {
  return [e, fraction](double t, double T, double b, double c) { return e(wrapped(t + fraction * T, T), T, b, c); };
}
Easing QVEasing::reverseEasing(Easing e) {
  return [e](double t, double T, double b, double c) { return e(T - t, T, b, c); };
}
Easing QVEasing::mirrorEasing(Easing e) {
  return [e](double t, double T, double b, double c) { return e(t, T, b + c, -c); };
}

Easing QVEasing::chopEasing(Easing e, double startFraction, double endFraction) {
  return [=](double t, double T, double b, double c) {
    return Stretch(e, startFraction, endFraction, T, b, c).at(e, t, T);
  };
}
std::function<double(double, double)> QVEasing::chopEasing1D(Easing e, double startFraction, double endFraction,
                                                             double T0, double b, double c) {
  return [e, stretch = Stretch(e, startFraction, endFraction, T0, b, c)](double t, double T) {
    return stretch.at(e, t, T);
  };
}

Easing QVEasing::zigZagEasings(Easing first, Easing second) {
  return [=](double t, double T, double b, double c) {
    return t <= T / 2 ? first(2 * t, T, b, c) : second(2 * T - 2 * t, T, b, c);
  };
}

Easing QVEasing::concatEasingsFrac(Easing first, Easing second, double fraction) {
  return [=](double t, double T, double b, double c) {
    const double change = fraction * T;
    const bool isFirst = fraction >= 1 || (fraction > 0 && t <= change);  // either may have no time at all
    return isFirst ? first(t / fraction, T, b, c) : second((t - change) / (1 - fraction), T, b, c);
  };
}
