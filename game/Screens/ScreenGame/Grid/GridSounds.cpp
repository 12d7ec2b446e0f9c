#include "GridSounds.h"

#include "QVAudio.h"

namespace {

constexpr double kApart = 60;  // milliseconds, in which nobody hears two sounds

}  // namespace

void playOnce(const SoundInfo& sound) { QVAudio->playSound(SoundVariants(sound, kApart)); }

void playOnce(SoundVariants sounds) {
  sounds.minimumInterval = kApart;
  QVAudio->playSound(sounds);
}
