#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "EnumNames.h"
#include "LivingGroup.h"
#include "QVStyle.h"
#include "QVUtil.h"

inline constexpr const char* kDPadEvent = "dPad";

// What its buttons are called, unless they have an id of their own.
inline constexpr const char* kDPadLeft = "kDPadLeft";
inline constexpr const char* kDPadUp = "kDPadUp";
inline constexpr const char* kDPadRight = "kDPadRight";
inline constexpr const char* kDPadDown = "kDPadDown";

enum class DPadPhase { kPressed, kMoved, kReleased };
inline constexpr const char* kDPadPhaseNames[] = {"pressed", "moved", "released"};
constexpr Names<DPadPhase> namesOf(DPadPhase) { return kDPadPhaseNames; }

/// What the application hears of a pad. A held button that repeats is the `target` itself.
struct DPadEvent : Event {
  DPadEvent(DPadPhase now, DisplayObject& sender, std::string id)
      : Event(kDPadEvent), phase(now), target(sender), button(std::move(id)) {}
  DPadPhase phase;
  DisplayObject& target;
  std::string button;
};

struct DPadButtonParams {
  SheetSource imageSheet{};
  std::string defaultImageName{}, overImageName{};  ///< the frames while it is up and down
  double xButtonOffset = 0, yButtonOffset = 0;      ///< where it lies in the pad
  double anchorX = 0.5, anchorY = 0.5;
  std::optional<ReferencePoint> referencePoint{};  ///< in place of the anchor
  std::string id{};                                ///< what events call it; empty is the name of its direction
};

/// One of a pad's four. It shows one frame while it is up, and another one while it is down.
class DPadButton : public Group {
 public:
  DPadButton(const DPadButtonParams& params, const char* direction);

  void setPressed(bool isDown);
  bool isPressed() const { return pressed; }

  const std::string id;

 private:
  const Ref<Image> upImage, downImage;
  bool pressed = false;
};

/// Four buttons for the thumbs. They share the pad's area, a triangle each, and a finger can slide from one to the
/// next. The application hears it, so that a game needs no hold of the pad:
///
///     app().events.addListener(kDPadEvent, *this, &Creature::onPad);   // void onPad(const DPadEvent& event)
///
/// Of several buttons that are held, the one pressed last repeats. One that is held by two fingers is released with the
/// second.
class QVDPad : public LivingGroup {
 public:
  struct Params {
    double x = centerX - 160, y = centerY + 75;
    double anchorX = 0.5, anchorY = 0.5;             ///< of all that is in it
    std::optional<ReferencePoint> referencePoint{};  ///< in place of the anchor
    double padding = 0;                              ///< around the buttons, where touches count too
    std::optional<double> holdDelayTime{};           ///< milliseconds until a held button repeats; absent is never
    double holdRefreshTime = 75;                     ///< from one repetition to the next
    /// `std::nullopt` leaves one out.
    std::optional<DPadButtonParams> left = DPadButtonParams{}, up = DPadButtonParams{}, right = DPadButtonParams{},
                                    down = DPadButtonParams{};
    std::optional<ImageParams> center{};  ///< a picture beneath them
  };
  explicit QVDPad(const Params& params);

  /// The button in whose part of the pad a point of the content area lies.
  Ref<DPadButton> buttonAt(double contentX, double contentY) const;
  /// Holds a button down with a finger, which leaves the one that it held. False when it holds this one already
  /// or the pad is gone.
  bool pressButton(const Ref<DPadButton>& button, TouchId touchId);
  void releaseButton(TouchId touchId);
  /// Nobody hears of it.
  void releaseAllButtons();

  /// By their directions, such as `kDPadUp`.
  const std::map<std::string, Ref<DPadButton>>& buttons() const { return directions; }

 protected:
  void onPause() override { liftFingers(); }
  void onStop() override { liftFingers(); }
  void destroyParts() override;

 private:
  void addButton(const char* direction, const std::optional<DPadButtonParams>& button);
  bool onButtonTouch(const TouchEvent& event);
  void slide(const TouchEvent& event, const Ref<DPadButton>& next);
  void lift(TouchId touchId);
  void liftFingers();
  Ref<DPadButton> buttonOf(TouchId touchId) const;
  void tell(DPadPhase phase, const DPadButton& button);

  void resetHoldDelay();
  void stopHold();
  void startHoldRefresh();
  void refresh();

  const std::optional<double> holdDelayTime;
  const double holdRefreshTime;
  std::map<std::string, Ref<DPadButton>> directions;
  std::map<TouchId, Ref<DPadButton>> focusedTouches;
  std::vector<Ref<DPadButton>> pressedButtons;  // in the order they were pressed; once for each finger
};
