#include "LevelBar.h"

#include "Format.h"
#include "QVAudio.h"

LevelBar::LevelBar(Params params)
    : levelTextLabel(insert(params.label)),
      fill(params.fill),
      levelStringFormat(std::move(params.levelStringFormat)),
      minX(params.minX),
      maxX(params.maxX) {
  const Ref<DisplayObject> background = insert(params.background);
  background->x = levelTextLabel->x + background->contentWidth() / 2 + params.xOffset;
  background->y = levelTextLabel->y + params.yOffset;
  centreOnChildren();  // before the fill is there: most of an empty one lies beside the bar, unseen
  const auto fillGroup = insert(make<Group>());
  fillGroup->x = background->x;
  fillGroup->y = background->y;
  fillGroup->mask.picture = params.mask;
  fillGroup->insert(fill);
  fill->x = minX;
  fill->y = 0;
}

std::string LevelBar::levelString(int level) const { return formatText(levelStringFormat, level); }

// --- filling --------------------------------------------------------------------------------------------------------

void LevelBar::setPercentComplete(double percent, Callback<> callback) {
  setPercentComplete({.percent = percent, .callback = std::move(callback)});
}

void LevelBar::setPercentComplete(const LevelBarFill& wanted) {
  if (isDestroyed()) return;
  if (isBusy) return addCallbackToActionBuffer([this, wanted] { setPercentComplete(wanted); });
  const Ref<Counted> alive(this);
  isBusy = true;
  wanted.onStart();
  if (!isBusy) return;  // that has stopped it
  cancelAllTransitions();
  stopAllTimers();
  const double start = std::exchange(currentPercent, wanted.percent).value_or(wanted.percent);
  play(wanted.sound, wanted.soundVolume);
  moveTo(*fill, {{kBarX, fillX(wanted.percent)}},
         {.animated = !wanted.notAnimated,
          .time = wanted.timeFactor * (wanted.percent - start),
          .id = "kFillTransition",
          .onComplete = [this, wanted] { arrive(wanted); }});
}

void LevelBar::arrive(const LevelBarFill& filled) {
  isBusy = false;
  if (filled.sound) QVAudio->stopSound(*filled.sound);  // first: the next one may sound the same
  const Callback<> next = filled.callback ? filled.callback : getCallbackFromActionBuffer();
  next();
}

void LevelBar::levelUp(int level, Callback<> callback) { levelUp({.level = level, .callback = std::move(callback)}); }

void LevelBar::levelUp(const LevelUp& next) {
  if (isBusy) return addCallbackToActionBuffer([this, next] { levelUp(next); });
  const Ref<Counted> alive(this);
  next.onStart();
  setPercentComplete(
      {.percent = 100, .sound = next.barSound, .soundVolume = next.barSoundVolume, .callback = [this, next] {
         play(next.sound, next.soundVolume);
         setLevelString(next.level);
         setPercentComplete(0);
         next.callback();
       }});
}

Callback<> LevelBar::getCallbackFromActionBuffer() {
  if (actionBuffer.empty()) return {};
  Callback<> next = std::move(actionBuffer.front());
  actionBuffer.pop_front();
  return next;
}

// --- its life -------------------------------------------------------------------------------------------------------

void LevelBar::play(const SoundInfo* sound, double volume) {
  if (!sound) return;
  sounds.push_back(sound);
  QVAudio->playSound(*sound, volume);
}

void LevelBar::stop() {
  stopAllTimers();
  Bar::stop();
  stopAllSounds();
  if (!isBusy || staysBusy) return;
  actionBuffer.clear();
  if (maxX != minX) currentPercent = (fill->x - minX) / (maxX - minX) * 100;
  isBusy = false;
}

void LevelBar::pause() {
  pauseAllTimers();
  Bar::pause();
  for (const SoundInfo* sound : sounds) QVAudio->pauseSound(*sound);
}

void LevelBar::resume() {
  resumeAllTimers();
  Bar::resume();
  for (const SoundInfo* sound : sounds) QVAudio->resumeSound(*sound);
}

void LevelBar::stopAllSounds() {
  for (const SoundInfo* sound : sounds) QVAudio->stopSound(*sound);
}
