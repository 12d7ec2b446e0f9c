#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "Bar.h"
#include "QVText.h"
#include "QVTimer.h"
#include "SoundInfo.h"

/// How a level bar fills. A callback comes in place of what waits, which then waits for the next fill without one.
struct LevelBarFill {
  double percent = 0;
  const SoundInfo* sound = nullptr;  ///< while it fills
  double soundVolume = 1;
  bool notAnimated = false;
  double timeFactor = 12;  ///< milliseconds for each percent more
  Callback<> onStart{}, callback{};
};

struct LevelUp {
  int level = 1;
  const SoundInfo* sound = nullptr;  ///< when the bar is full
  double soundVolume = 1;
  const SoundInfo* barSound = nullptr;  ///< while it fills
  double barSoundVolume = 1;
  Callback<> onStart{}, callback{};
};

/// The player's level and how much of it is done, as experience bars show it. `QVStyle->newLevelBar` makes one. What is
/// asked of it while it fills waits its turn.
///
///     bar->setPercentComplete(80);
///     bar->levelUp({.level = 4, .sound = &kSFXFanfare, .barSound = &kSFXFilling});
///     bar->setPercentComplete(15);
class LevelBar : public Bar, public TimerControls {
 public:
  struct Params {
    Ref<TextObject> label{};  ///< its anchor stays where it is
    Ref<DisplayObject> background{}, fill{};
    Ref<MaskPicture> mask{};
    std::string levelStringFormat{};
    double xOffset = 0, yOffset = 0;  ///< of the background's left side from the label
    double minX = 0, maxX = 0;
  };

  explicit LevelBar(Params params);

  std::string levelString(int level) const;
  void setLevelString(int level) { levelTextLabel->setText(levelString(level)); }

  /// Fills the bar in the time that the way takes. It empties at once.
  void setPercentComplete(const LevelBarFill& fill);
  void setPercentComplete(double percent, Callback<> callback = {});
  /// Fills the bar, shows the level and begins anew.
  void levelUp(const LevelUp& next);
  void levelUp(int level, Callback<> callback = {});

  /// Something else that waits its turn.
  void addCallbackToActionBuffer(Callback<> action) { actionBuffer.push_back(std::move(action)); }
  /// Takes the next one out; nothing when none waits.
  Callback<> getCallbackFromActionBuffer();

  /// Leaves the fill where it stands. What waits for it is forgotten.
  void stop() override;
  void pause() override;
  void resume() override;
  void stopAllSounds();

  const Ref<TextObject> levelTextLabel;
  const Ref<DisplayObject> fill;
  const std::string levelStringFormat;
  bool isBusy = false;
  bool staysBusy = false;  ///< when it is stopped while it fills: what is asked of it from then on only waits
  std::optional<double> currentPercent;  ///< where it is, or where it is going
  std::deque<Callback<>> actionBuffer;
  std::vector<const SoundInfo*> sounds;  ///< each that it has started, in order

 protected:
  void onDestroy() override { stop(); }

 private:
  double fillX(double percent) const { return minX + percent / 100 * (maxX - minX); }
  void arrive(const LevelBarFill& filled);
  void play(const SoundInfo* sound, double volume);

  const double minX, maxX;
};
