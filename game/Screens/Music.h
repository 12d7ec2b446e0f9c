#pragma once

#include "SoundInfo.h"

/// Goes over to the music of a screen. That of the screen before fades out, and begins anew the next time; one that
/// both have in common goes on, at full volume again.
void changeMusic(const SoundInfo& music);
