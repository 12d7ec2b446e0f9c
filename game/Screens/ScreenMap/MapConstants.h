#pragma once

#include "QVGameObject.h"

// What all parts of the map share.

inline constexpr double kMapScreenWidth = 384, kMapScreenHeight = 503.5;

inline constexpr Notification<> kPauseMap{"kPauseMap"}, kResumeMap{"kResumeMap"}, kStopMap{"kStopMap"};
/// What the map and its counters follow; whatever stands on them lives with them.
inline const GameObjectNotifications kGameObjectNotifications{
    .pause = kPauseMap, .resume = kResumeMap, .stop = kStopMap};

inline constexpr Notification<> kHomeButtonNotification{"kHomeButtonNotification"};
