#pragma once

#include <optional>
#include <string>

#include "QVAsyncData.h"
#include "QVGameObject.h"

/// A clock that runs from one moment to another, or was paused at a third. Moments are seconds since 1970.
struct RealWorldClock {
  double startTime = 0, endTime = 0;
  std::optional<double> pauseTime{};

  Record toRecord() const;
  /// Nothing for a record that is none.
  static std::optional<RealWorldClock> fromRecord(const Value& stored);
};

/// Clocks by name that go on while the program is closed. Started, it announces all of them at every tick, and each at
/// every change, by a notification of the clock's name with the clock's record and the name:
///
///     QVNotification->register_("oven", *this, &Kitchen::showOven);   // void showOven(Record clock)
///     clocks->setClock("oven", 20 * 60 * 1000);
///
/// They are stored at every change, unless `dontSave` leaves it to a later one. An operation on a name without a clock
/// does nothing.
class QVRealWorldClocks : public Counted, public GameObject {
 public:
  struct Params {
    std::string filename = "qvrealworldclocks.json";
    double tickDelay = 1000;  ///< milliseconds from announcement to announcement
    GameObjectNotifications gameObjectNotifications{};
    // As those of `QVAsyncData`.
    std::map<std::string, SignalPath> dataNotifications{};
    SignalPath notificationsPrefix{};
    bool staticFields = false;
  };

  explicit QVRealWorldClocks(const Params& params);
  QVRealWorldClocks() : QVRealWorldClocks(Params()) {}

  /// From now on, for so many milliseconds.
  void setClock(const std::string& key, double deltaTime, bool dontSave = false);
  void setAbsoluteClock(const std::string& key, const RealWorldClock& clock, bool dontSave = false);
  std::optional<RealWorldClock> getClock(const std::string& key) const;
  void clearClock(const std::string& key);
  void clearAllClocks();
  void saveClock() { asyncData->overwriteSavedData(); }

  // Both at a moment, which is now unless it is given.
  void pauseClock(const std::string& key, std::optional<double> pauseTime = {}, bool dontSave = false);
  void resumeClock(const std::string& key, std::optional<double> resumeTime = {}, bool dontSave = false);

  /// Stretches what is before and after the moment; a paused clock is stretched about its pause.
  void scaleClockRelativeTo(const std::string& key, double scale, double anchorTime, bool dontSave = false);
  void scaleClock(const std::string& key, double scale, bool dontSave = false);
  /// Moves the clock by seconds.
  void translateClock(const std::string& key, double translationTime, bool dontSave = false);

  void startUpdateTask(double tick);
  void update() { asyncData->notifyAllCurrentData(); }

  struct Values {
    double elapsedFraction;  ///< below 0 before the start, above 1 after the end
    double currentTime, startTime, endTime;
  };
  static Values getValuesOf(const RealWorldClock& clock);
  static double clampElapsedFraction(double fraction);

 protected:
  void onStart() override;
  void onStop() override;

 private:
  const double tickDelay;
  const Ref<QVAsyncData> asyncData;
};
