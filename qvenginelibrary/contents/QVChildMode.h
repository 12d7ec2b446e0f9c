#pragma once

#include <optional>

#include "QVNotification.h"

/// Child mode was switched on or off.
inline constexpr Notification<bool> kChildModeNotification{"kChildModeNotification"};

/// Whether the player is a child. The settings remember it.
class ChildMode : public Counted {
 public:
  /// Up to 13 years it is on. An unknown age changes nothing.
  void updateChildMode(std::optional<double> age);
  void setChildModeState(bool enabled);
  bool isChildModeEnabled() const;
};

inline constexpr Handle<ChildMode> QVChildMode{"qvenginelibrary.QVChildMode"};
