#include "QVNativeLocalNotifications.h"

#include "QVDevices.h"

namespace {
constexpr int kFirstAndroid = 5;
}

NativeLocalNotifications::NativeLocalNotifications()
    : bridge("QVNNativeLocalNotifications", "qvenginelibrary.QVWPWrappers.WPLocalNotifications") {}

bool NativeLocalNotifications::isAvailable() const {
  return bridge && (!platform->android || platform->majorVersion >= kFirstAndroid);
}

Value NativeLocalNotifications::scheduleNotification(const Value& time, const Record& options) const {
  return bridge.call("scheduleNotification", time, options);
}

void NativeLocalNotifications::cancelNotification() const { bridge.call("cancelNotification"); }
