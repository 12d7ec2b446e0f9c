#pragma once

#include <functional>
#include <vector>

#include "Easing.h"

/// Makes new curves out of others, for every tween that takes an `Easing`.
///
///     .transition = QVEasing::loopEasing(Easing::kOutQuad)   // there and back in one run
namespace QVEasing {

// --- curves as they are ---

/// To the end value at half time, and back.
double continuousLoop(double elapsed, double duration, double start, double change);
/// Stays at the start value.
double constantFrom(double elapsed, double duration, double start, double change);

// --- curves to be made ---

/// Always this value, wherever the tween begins and ends.
Easing constant(double value);
/// A Bézier curve over the time. Its control points are shares of the way: `{0, 1}` is linear, `{0, 0, 1}` starts
/// slowly.
Easing bezier1D(const std::vector<double>& controlPoints);

/// Forwards in the first half, then backwards.
Easing loopEasing(Easing easing);
/// Begins so many milliseconds later in the curve, and ends with what was left out.
Easing phaseEasing(Easing easing, double phase);
/// The same by a fraction of the time.
Easing phaseFracEasing(Easing easing, double fraction);
/// Backwards.
Easing reverseEasing(Easing easing);
/// From the end value to the start value.
Easing mirrorEasing(Easing easing);
/// The stretch between two fractions of the time, which takes the whole time and the whole way. A stretch that leads
/// nowhere stays where it is.
Easing chopEasing(Easing easing, double startFraction, double endFraction);
/// The same stretch measured once, for one duration, start and change: a function of the elapsed time and the duration.
std::function<double(double elapsed, double duration)> chopEasing1D(Easing easing, double startFraction,
                                                                    double endFraction, double duration, double start,
                                                                    double change);

/// The first one forwards in the first half, then the second one backwards.
Easing zigZagEasings(Easing first, Easing second);
/// One after the other; the fraction is the first one's share of the time.
Easing concatEasingsFrac(Easing first, Easing second, double fraction = 0.5);

}  // namespace QVEasing
