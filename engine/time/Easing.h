#pragma once

#include <string_view>

/// A curve over time: the value after `elapsed` of `duration`, from `start` on by `change` in all.
using Easing = double (*)(double elapsed, double duration, double start, double change);

/// The curve of that name ("linear", "outQuad", "inOutBack" ...); nullptr for an unknown one.
Easing easingNamed(std::string_view name);
