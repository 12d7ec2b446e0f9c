#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Calendar.h"
#include "Events.h"
#include "Value.h"

/// What a local notification shows, and what it brings back to the program.
struct LocalNotification {
  std::string alert{};
  std::optional<int> badge{};
  std::string sound{};
  Record custom{};
};

/// A notification that reached the running program: of type "local", "remote" or "remoteRegistration".
struct NotificationEvent : Event {
  explicit NotificationEvent(std::string type) : Event("notification"), type(std::move(type)) {}
  std::string type;
  std::string alert;
  Record custom;
  std::string token;
  std::string applicationState;
};

/// The system's reminders. The desktop keeps the pending ones and shows nothing; one that falls due while the program
/// runs is sent to it as an event.
class LocalNotifier {
 public:
  using Id = int;

  /// At so many seconds from now.
  Id schedule(double seconds, LocalNotification notification);
  /// At a date in UTC.
  Id schedule(const CalendarTime& time, LocalNotification notification);
  void cancel(Id id);
  void cancelAll();

  int badge = 0;  ///< the number on the program's icon

  struct Pending {
    Id id;
    double time;  ///< seconds since 1970
    LocalNotification content;
  };
  /// The next one first.
  const std::vector<Pending>& pending() const { return waiting; }

  // --- for the engine ---
  void update();
  /// What fell due while the program was suspended was the system's to show.
  void forgetMissed();

 private:
  Id add(double time, LocalNotification notification);

  std::vector<Pending> waiting;
  Id lastId = 0;
};
