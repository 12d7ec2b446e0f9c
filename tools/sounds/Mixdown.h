#pragma once

#include "Measurement.h"
#include "Score.h"

/// Plays all notes of a sound together in one room and brings it to its loudness. Music is two channels whose end runs
/// on into their beginning; an effect is one channel that ends in silence.
Channels mixDown(const Sound& sound);
