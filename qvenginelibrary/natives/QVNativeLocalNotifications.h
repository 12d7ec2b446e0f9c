#pragma once

#include "Handle.h"
#include "NativeBridge.h"

/// The maker's own plug-in for local notifications.
class NativeLocalNotifications {
 public:
  NativeLocalNotifications();

  /// Older Android devices do without it.
  bool isAvailable() const;
  /// At so many seconds from now, or at a date in UTC. Answers what the plug-in knows the notification by.
  Value scheduleNotification(const Value& time, const Record& options) const;
  /// Cancels all.
  void cancelNotification() const;

 private:
  NativeBridge bridge;
};

inline constexpr Handle<NativeLocalNotifications> QVNativeLocalNotifications{
    "qvenginelibrary.QVNatives.QVNativeLocalNotifications"};
