#include "GridSounds.h"

#include <algorithm>
#include <cmath>

#include "QVAudio.h"

namespace {

constexpr double kApart = 60;  // milliseconds, in which nobody hears two sounds
constexpr double kEasyPace = 320, kSoftest = 0.2;

}  // namespace

void playOnce(const SoundInfo& sound) { QVAudio->playSound(SoundVariants(sound, kApart)); }

void playOnce(SoundVariants sounds) {
  sounds.minimumInterval = kApart;
  QVAudio->playSound(sounds);
}

double volumeAtPace(double apart) { return std::clamp(std::sqrt(apart / kEasyPace), kSoftest, 1.0); }
