#pragma once

#include "LevelProgress.h"
#include "MapStop.h"
#include "QVStyle.h"

/// A level on the map: locked, open, or completed with its stars.
class LevelButton : public MapStop {
 public:
  struct Params {
    int index = 0;
    Callback<const LevelButton&> onSelect{};  ///< never of a locked level
    Callback<const ButtonEvent&> onDrag{};
  };
  static constexpr Point kMarkOffset{0, 2};  ///< where the player's mark stands, from here

  explicit LevelButton(Params params);

  void setState(MapStopState state) override;

  const int index, starsEarned;
  // As they were when it was made.
  const bool lockedWithGate;
  const int gatePrice;

 private:
  LevelButton(const LevelProgress& progress, bool isLocked, Params params);

  Ref<StateButton> button;
  Ref<Sprite> stars;
};
