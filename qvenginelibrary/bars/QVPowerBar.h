#pragma once

#include <optional>

#include "Bar.h"
#include "EnumNames.h"
#include "Events.h"

class QVPowerBar;

enum class PowerBarPhase { kStart, kPause, kResume, kStop };
inline constexpr const char* kPowerBarPhaseNames[] = {"start", "pause", "resume", "stop"};
constexpr Names<PowerBarPhase> namesOf(PowerBarPhase) { return kPowerBarPhaseNames; }

/// Sent to the listeners of the application. At a stop its value is what the player has got.
struct PowerBarEvent : Event {
  PowerBarEvent(QVPowerBar& bar, PowerBarPhase now);

  QVPowerBar& target;
  PowerBarPhase phase;
  double value;
};

/// A marker that runs to and fro along a bar until it is stopped: how strong is the kick?
///
///     const auto power = insert(make<QVPowerBar>({.backgroundImage = kScale, .markerImage = kArrow}));
///     app().events.addListener("powerBar", *this, &Kick::follow);  // void follow(const PowerBarEvent& event)
///     power->start();
class QVPowerBar : public Bar {
 public:
  struct Params {
    ImageParams backgroundImage{}, markerImage{};
    double markerInsetLeft = 0, markerInsetTop = 0, markerInsetRight = 0, markerInsetBottom = 0;  ///< of its way
    double speed = 0.25;      ///< units per millisecond
    int animationTimes = 10;  ///< how often it runs from one end to the other
    Point orientation{0, 1};  ///< where it runs to first, by its signs
  };

  explicit QVPowerBar(const Params& params);

  /// Sets the marker going from where it is; stop it before, if it runs. When `finalCount` runs are left it goes to
  /// `finalValue`, if there is one, and stops.
  void start(std::optional<int> finalCount = {}, std::optional<double> finalValue = {});
  /// Runs so many times, then goes to the value and stops.
  void startWithValue(std::optional<double> value, int animationCount = 0);
  void stop() override;
  void pause() override;
  void resume() override;

  // These tell nobody.

  /// Puts the marker where it starts.
  void reset() { setValue(0); }
  void setValue(double value);
  /// From 0 to 100, by where the marker is.
  double getValue() const;
  Point getMarkerPositionForValue(double value) const { return travel.at(value / 100); }
  void animateMarker(double x, double y, Callback<> onComplete = {});

  double speed;
  int animationTimes;
  Ref<Image> marker;
  BarTravel travel;

 private:
  struct Run {
    int count;  ///< how many are left
    bool isForward;
    std::optional<int> finalCount;
    std::optional<double> finalValue;
  };
  void goOn(Run run);
  void tell(PowerBarPhase phase);
};
