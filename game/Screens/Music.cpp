#include "Music.h"

#include "QVAudio.h"
#include "QVAudioConfig.h"

namespace {

constexpr double kFade = 500;

}  // namespace

void changeMusic(const SoundInfo& music) {
  const SoundInfo& last = &music == &kBGMMenu ? kBGMGame : kBGMMenu;
  QVAudio->stopWithFadeOut(last, kFade);
  QVAudio->stopSound(last);
  QVAudio->playSound(music);
  QVAudio->setSoundVolume(music, 1, kFade);
}
