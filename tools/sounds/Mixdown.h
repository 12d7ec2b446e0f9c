#pragma once

#include "Measurement.h"
#include "Score.h"

/// Plays all notes of a sound together in one room and brings it to its loudness. The end of music runs on
/// into its beginning; an effect ends in silence.
Channels mixDown(const Sound& sound);
