#pragma once

#include "MapStop.h"
#include "QVStyle.h"

/// Shows on the map where the player stands. It bobs there, and walks on when a level was won or a gate has opened.
class PlayerMark : public LivingGroup {
 public:
  PlayerMark();

  struct Walk {
    Ref<MapStop> wonLevel{};  ///< where it starts, if that is a level: it sparkles, and shows its stars
    Ref<MapStop> destination{};
    Point place{};               ///< of the mark at its destination
    bool isThroughGate = false;  ///< to a gate or from one: nothing sparkles on arrival
    Callback<> onComplete{};
  };
  void startNextLevelAnimation(const Walk& walk);

 protected:
  void onStart() override { startIdleAnimation(); }

 private:
  void startIdleAnimation();
  void moveOn(const Walk& walk);
  void arrive(const Walk& walk);
  void sparkle(const Ref<Sprite>& sparkles, double time, std::function<void()> onEnd);

  Ref<Image> playerMark;
  Ref<Sprite> starSparkleSprite, idleSparkleSprite;
};
