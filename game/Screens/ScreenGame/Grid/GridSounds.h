#pragma once

#include "SoundInfo.h"

// What happens in several places of the board at once is heard once: together they would only be louder.

void playOnce(const SoundInfo& sound);
void playOnce(SoundVariants sounds);

/// Of each sound of a row that come so many milliseconds apart: together they stay as loud as at an easy pace.
double volumeAtPace(double apart);
