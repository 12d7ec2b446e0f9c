#pragma once

#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "Calendar.h"
#include "Handle.h"
#include "NativeBridge.h"
#include "StoredSwitch.h"

/// What a local notification shows, and at which hours of the day.
struct NotificationDescription {
  struct TimeWindow {
    int from = 0, to = 24;        ///< hours of the local day; the last one is outside
    bool dontReschedule = false;  ///< a time outside is dropped, not moved to the next `from`
  };

  std::string alert{};
  std::optional<int> badge{};  ///< the number on the program's icon
  std::string sound{};         ///< a file, or "default" for the system's own
  std::optional<TimeWindow> timeWindow{};
  Record custom{};  ///< comes back when the player opens the notification; "pretty" is the description's name
};

struct QVLocalNotificationsConfig {
  bool startsDisabled = false;
  std::map<std::string, NotificationDescription> descriptions{};
};

/// Messages that the system shows at a later time, whether or not the game runs then. The player can switch them off.
///
///     QVLocalNotifications->registerIfEnabled(QVLocalNotifications->configured("BasicLocalNotification"), 3600);
class LocalNotifications : public Counted {
 public:
  LocalNotifications();

  /// A description of the game's configuration.
  const NotificationDescription& configured(const std::string& name) const;

  struct Occurrence {
    bool scheduled = true;
    bool rescheduled = false;  ///< it fell outside of the time window
    double secondsFromNow = 0;
  };
  struct Registration {
    bool scheduled = false;
    bool disabled = false;  ///< the player wants none
    std::vector<Occurrence> occurrences{};
  };
  /// Schedules a notification and its repeats: all of them, or none if one is dropped for its hour.
  Registration register_(const NotificationDescription& description, double secondsFromNow, int repeatTimes = 0,
                         double repeatAfterSeconds = 0);
  Registration registerIfEnabled(const NotificationDescription& description, double secondsFromNow, int repeatTimes = 0,
                                 double repeatAfterSeconds = 0);
  /// At any hour, and without anything that comes back.
  void registerUTC(const NotificationDescription& description, const CalendarTime& utcDate);
  CalendarTime formatUTCDate(double seconds) const { return universalTime(seconds); }
  CalendarTime getUTCDate() const;

  /// Cancels all that are still to come.
  void unregisterAll();
  void clearBadge();

  bool getEnableLocalNotifications() const { return static_cast<bool>(isEnabled); }
  /// With `force` it is done even if nothing changes.
  void setEnableLocalNotifications(bool enabled, bool force = false);

 private:
  using Time = std::variant<double, CalendarTime>;  // seconds from now, or a date in UTC

  Value schedule(const Time& time, const NotificationDescription& description);
  /// An absent one stands for all.
  void cancel(const Value& notification);
  void askForPermission();

  QVLocalNotificationsConfig configuration;
  StoredSwitch isEnabled;
  std::optional<NativeBridge> plugIn;  // the engine's, where the maker's own isn't available
};

inline constexpr Handle<LocalNotifications> QVLocalNotifications{"qvenginelibrary.QVLocalNotifications"};
