#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "QVGameObject.h"

/// A notification by its name, or by its path. The name alone and a path of one name are two different ones.
using AlarmNotification = std::variant<std::string, std::vector<std::string>>;

/// Sends notifications at moments of the wall clock, with that moment as their value. The schedule is stored, and
/// counts again after a restart; what fell due in between is not sent by itself. Alarms stay in the schedule after they
/// were sent, until they are cleaned. Moments are seconds since 1970.
///
///     alarms = make<QVRealWorldAlarms>();
///     alarms->gameObject_start();
///     alarms->newAlarm("kCakeIsReady", 20 * 60 * 1000);
class QVRealWorldAlarms : public Counted, public GameObject {
 public:
  struct Params {
    std::string filename = "qvrealworldalarms.json";
    GameObjectNotifications gameObjectNotifications{};
  };

  explicit QVRealWorldAlarms(Params params);
  QVRealWorldAlarms() : QVRealWorldAlarms(Params()) {}

  /// In so many milliseconds.
  void newAlarm(const AlarmNotification& notification, double deltaTime);
  void newAbsoluteAlarm(const AlarmNotification& notification, double absoluteTime);

  /// Takes away those before a moment.
  void cleanAlarmsOfUpTo(const AlarmNotification& notification, double upTo);
  /// Takes away those that are due.
  void cleanAlarmsOf(const AlarmNotification& notification);
  void cancelAllAlarmsOf(const AlarmNotification& notification);
  void cancelAllAlarms();
  /// Sends those that are due, once more if need be.
  void notifyPastAlarmsOf(const AlarmNotification& notification) const;

  void save() const;
  void load();

 protected:
  void onStart() override;
  void onStop() override;

 private:
  struct Alarm {
    AlarmNotification notification;
    double time;
    void send() const;
  };
  void arm(double from);
  void ring(double armedFor);

  const Params params;
  std::vector<Alarm> schedule;        // the earliest first
  std::optional<double> skippedTime;  // the moment that the timer was set to, until it rings
};
