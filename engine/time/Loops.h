#pragma once

/// For the `loopCount` of tweens and sprites. Timers have 0 for it.
inline constexpr int kForever = -1;

/// Every run starts anew, or leads back.
enum class LoopDirection { kForward, kBounce };
