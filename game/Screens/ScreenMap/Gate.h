#pragma once

#include "MapStop.h"
#include "Sprite.h"

class Gate;

/// An active gate was touched.
inline constexpr Notification<Ref<Gate>> kGateTouchedNotification{"kGateTouchedNotification"};
/// The way is free.
inline constexpr Notification<> kGateDestroyedNotification{"kGateDestroyedNotification"};

/// A monster on the way to a level. It stays until its price is paid, and hides the level's button from every finger.
class Gate : public MapStop {
 public:
  static constexpr Point kMarkOffset{5, 65};  ///< where the player's mark stands, from here

  explicit Gate(int price);

  void setState(MapStopState state) override;
  /// Cures the monster, which vanishes.
  void unlockGate();

  const int gatePrice;
  std::string label() const override { return "btGate"; }

 protected:
  void onStart() override { monster->play(); }

 private:
  bool touch();
  void destroyGate();

  Ref<Sprite> monster, antidote;
  std::optional<MapStopState> state;
  bool isUnlocked = false;
};
