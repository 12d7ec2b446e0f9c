#include <algorithm>
#include <cmath>

#include "Application.h"
#include "NativeInterface.h"
#include "Pages.h"
#include "QVAccelerometerControl.h"
#include "QVDPad.h"
#include "Sheets.h"

namespace {

constexpr double kMargin = 10, kCreature = 22;  // of a field, and half a creature

}  // namespace

// --- a pad ----------------------------------------------------------------------------------------------------------

namespace {

constexpr double kPadHeight = 190, kReach = 56;
constexpr double kStep = 14, kStepTime = 70;

DPadButtonParams arrow(const std::string& name, double x, double y) {
  return {.imageSheet = "gallery/Pad-sheet.png",
          .defaultImageName = "pad_" + name + "_notpressed",
          .overImageName = "pad_" + name + "_pressed",
          .xButtonOffset = x * kReach,
          .yButtonOffset = y * kReach};
}

/// Leads a creature about, a step each time the pad says so.
class PadPage : public LivingGroup {
 public:
  PadPage() {
    insert(newField(pageTop(), fieldBottom));
    insert(creature);
    insert(make<QVDPad>({.x = centerX,
                         .y = fieldBottom + kPadHeight / 2,
                         .padding = 8,
                         .holdDelayTime = 250,
                         .left = arrow("left", -1, 0),
                         .up = arrow("up", 0, -1),
                         .right = arrow("right", 1, 0),
                         .down = arrow("down", 0, 1)}));
  }

 protected:
  void onStart() override { app().events.addListener(kDPadEvent, *this, &PadPage::steer); }
  void onStop() override { app().events.removeListener(kDPadEvent, *this, &PadPage::steer); }

 private:
  void steer(const DPadEvent& event) {
    if (event.phase == DPadPhase::kMoved) return;
    tell(event.button + " " + nameOf(event.phase));
    if (event.phase == DPadPhase::kReleased) return;
    if (event.button == kDPadLeft) place.x -= kStep;
    if (event.button == kDPadRight) place.x += kStep;
    if (event.button == kDPadUp) place.y -= kStep;
    if (event.button == kDPadDown) place.y += kStep;
    place.x = std::clamp(place.x, screenLeft + kMargin + kCreature, screenRight - kMargin - kCreature);
    place.y = std::clamp(place.y, pageTop() + kMargin + kCreature, fieldBottom - kMargin - kCreature);
    transitionTo(*creature, {.x = place.x, .y = place.y, .time = kStepTime}, "step");
  }

  const double fieldBottom = pageBottom() - kPadHeight;
  Point place{centerX, (pageTop() + fieldBottom) / 2};
  const Ref<Image> creature =
      QVStyle->newImage({.name = "purple_00", .imageSheet = kBlocksSheet, .x = place.x, .y = place.y});
};

}  // namespace

Ref<LivingGroup> padPage() { return make<PadPage>(); }

// --- tilting --------------------------------------------------------------------------------------------------------

namespace {

constexpr double kPhoneWidth = 60, kPhoneHeight = 104, kAroundPhone = 10;
constexpr double kLean = 0.01;  // how much each unit leans it that a finger pulls
constexpr double kFrequency = 60;

/// A creature that slides to the lower edge. Where no device can be tilted, a picture of one is dragged in its place.
class TiltPage : public LivingGroup {
 public:
  TiltPage() {
    insert(newField(pageTop(), fieldBottom));
    insert(creature);
    phone->x = centerX;
    phone->y = phoneY;
    phone->insert(make<Rect>(0, 0, kPhoneWidth, kPhoneHeight, 10))->fill = rgb(20, 20, 30);
    phone->insert(make<Rect>(0, 0, kPhoneWidth - 8, kPhoneHeight - 22, 3))->fill = rgb(124, 200, 255);
    phone->insert(QVStyle->newText("BoxTextTitle", {.label = "Drag"}));
    phone->addListener("touch", *this, &TiltPage::drag);
    insertButtons(*this, 1,
                  {{"Calibrate", [this] { control->calibrate(); }},
                   {"Shake",
                    [this] {
                      app().native.motion->feed(pull, {1, 0});
                    }},
                   {"Turn over", [this] { turn(); }}});
    insert(reading);
  }

 protected:
  void onStart() override {
    control = make<QVAccelerometerControl>({.xMin = screenLeft + kMargin + kCreature,
                                            .xMax = screenRight - kMargin - kCreature,
                                            .yMin = pageTop() + kMargin + kCreature,
                                            .yMax = fieldBottom - kMargin - kCreature,
                                            .frequency = kFrequency});
    control->activate();
    app().events.addListener(kAccelerometerControlEvent, *this, &TiltPage::slide);
    app().events.addListener("orientation", *this, &TiltPage::tellOrientation);
  }
  void onStop() override {
    app().events.removeListener(kAccelerometerControlEvent, *this, &TiltPage::slide);
    app().events.removeListener("orientation", *this, &TiltPage::tellOrientation);
    control = nullptr;
    app().native.motion->setFrequency(0);
  }

 private:
  void slide(const AccelerometerControlEvent& event) {
    creature->x = event.x;
    creature->y = event.y;
    reading->setText("Shaken: " + std::to_string(std::lround(event.xGravityTotal)));
  }
  void tellOrientation(const OrientationEvent& event) { tell(nameOf(event.type)); }

  bool drag(const TouchEvent& event) {
    if (event.phase == TouchPhase::kBegan) app().touches.setFocus(*phone, event.id);
    const bool isHeld = event.phase == TouchPhase::kBegan || event.phase == TouchPhase::kMoved;
    const Point way = isHeld ? Point{event.x - event.xStart, event.y - event.yStart} : Point{};
    phone->x = centerX + way.x / 4;
    phone->y = phoneY + way.y / 4;
    phone->rotation = way.x / 4;
    pull = {way.x * kLean, -way.y * kLean};
    app().native.motion->feed(pull);
    return true;
  }
  void turn() {
    pull = {0, app().native.motion->orientation() == Orientation::kPortrait ? 1.0 : -1.0};
    app().native.motion->feed(pull);
  }

  const double phoneY = pageBottom(1) - kAroundPhone - kPhoneHeight / 2;
  const double fieldBottom = phoneY - kPhoneHeight / 2 - kAroundPhone;
  Point pull;
  const Ref<Group> phone = insert(make<Group>());
  const Ref<Image> creature = QVStyle->newImage(
      {.name = "blue_00", .imageSheet = kBlocksSheet, .x = centerX, .y = (pageTop() + fieldBottom) / 2});
  const Ref<TextObject> reading = newCaption("", centerX, pageTop() + 26);
  Ref<QVAccelerometerControl> control;
};

}  // namespace

Ref<LivingGroup> tiltPage() { return make<TiltPage>(); }
