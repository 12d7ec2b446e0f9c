#pragma once

#include "Gate.h"
#include "LevelButton.h"

/// One of the screens that the map is made of: its land, the way through it, and the levels on the way.
class MapScreen : public LivingGroup {
 public:
  struct Params {
    int index = 0;
    int unlockedLevel = 0;  ///< the last one that was reached
    Callback<const LevelButton&> onSelect{};
    Callback<const ButtonEvent&> onDrag{};
  };

  explicit MapScreen(const Params& params);

  const int index;  ///< 1 is the uppermost
  // Nothing for what is not on this screen.
  Ref<LevelButton> levelButton(int level) const;
  Ref<Gate> gateBefore(int level) const;

  /// Of all map screens alike, whatever stands on it.
  std::optional<Bounds> boundsIn(const Transform& fromGroup) const override;

 private:
  void insertLevels(const Params& params);

  std::vector<Ref<LevelButton>> levels;
  Ref<Gate> gate;
  int gatedLevel = 0;
};
