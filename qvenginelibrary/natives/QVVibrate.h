#pragma once

#include "NativeBridge.h"
#include "StoredSwitch.h"

/// Makes the device vibrate, unless the player has switched that off.
class Vibration : public Counted {
 public:
  /// Once and briefly. Not every device can.
  void vibrate() const {
    if (isEnabled) vibrator.call("vibrate");
  }
  bool getEnabled() const { return static_cast<bool>(isEnabled); }
  /// With `force` it is written even if nothing changes.
  void setEnabled(bool enabled, bool force = false) { isEnabled.set(enabled, force); }

 private:
  const NativeBridge vibrator = NativeBridge::ifThere("vibrator");
  StoredSwitch isEnabled{"kQVVibrateEnabled", true};
};

inline constexpr Handle<Vibration> QVVibrate{"qvenginelibrary.QVVibrate"};
