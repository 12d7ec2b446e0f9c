#pragma once

#include "EnumNames.h"
#include "LivingGroup.h"

enum class MapStopState { kLocked, kActive, kComplete };
inline constexpr const char* kMapStopStateNames[] = {"locked", "active", "complete"};
constexpr Names<MapStopState> namesOf(MapStopState) { return kMapStopStateNames; }

/// Where the player's mark can stand: at the button of a level, or at the gate before it.
class MapStop : public LivingGroup {
 public:
  virtual void setState(MapStopState state) = 0;
};
