#pragma once

#include "SoundInfo.h"

// What happens in several places of the board at once is heard once: together they would only be louder.

void playOnce(const SoundInfo& sound);
void playOnce(SoundVariants sounds);
