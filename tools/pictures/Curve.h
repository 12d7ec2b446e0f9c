#pragma once

#include <string>
#include <string_view>

/// Path data of a smooth line through points, given as "x y, x y, ...". It bends evenly, however far apart they lie.
std::string curveThrough(std::string_view points);

/// The length of that line.
double lengthOfCurve(std::string_view points);
