#pragma once

#include <cstdint>
#include <vector>

#include "../../tools/sounds/Measurement.h"

/// What both loudspeakers have played since the last call; the first one begins to listen. Sounds that were played
/// before that stay silent.
Recording takeHeard();
/// The same as it was written down: left and right take turns.
std::vector<std::int16_t> takeHeardSamples();
