#include <algorithm>
#include <map>

#include "Application.h"
#include "Pages.h"
#include "QVLatchable.h"
#include "QVPhysicsGroup.h"
#include "Sheets.h"

namespace {

constexpr const char* kFaces[] = {"blue_00", "red_00", "purple_00", "orange_00", "aqua_00", "green_00"};

Ref<Image> newFace(std::size_t number) {
  return QVStyle->newImage({.name = kFaces[number % std::size(kFaces)], .imageSheet = kBlocksSheet});
}

/// A page on which bodies move.
class BodiesPage : public LivingGroup {
 protected:
  void onStart() override { app().physics.start(); }
  void onStop() override { app().physics.pause(); }
};

}  // namespace

// --- things to drag to their places ---------------------------------------------------------------------------------

namespace {

constexpr double kNest = 34, kHovered = 1.15;

class Nest : public Group, public Latch {
 public:
  Nest(double atX, double atY, std::string type, const std::string& name, const Colour& colour)
      : Latch{.latchType = std::move(type)} {
    x = atX;
    y = atY;
    const auto ring = insert(make<Circle>(0, 0, kNest));
    ring->fill = kFieldColour;
    ring->stroke = colour;
    ring->strokeWidth = 4;
    insert(newCaption(name, 0, kNest + 12));
    app().physics.addBody(*this, BodyKind::kStatic, {{.radius = kNest / 2, .isSensor = true}});
  }
};

class LatchesPage : public BodiesPage {
 public:
  LatchesPage() {
    constexpr double kAcross = 95, kUpper = 110, kLower = 215;
    const Colour green = rgb(110, 220, 90), red = rgb(240, 80, 80);
    for (const double column : {-1.0, 0.0, 1.0}) {
      insert(make<Nest>(centerX + column * kAcross, kUpper, "nest", "nest", green));
    }
    insert(make<Nest>(centerX - kAcross, kLower, "basket", "takes others", red));
    insert(make<Nest>(centerX, kLower, "nest", "full", red))->latchFull = true;
    const auto home = insert(make<Nest>(centerX + kAcross, kLower, "nest", "home", green));
    for (std::size_t i = 0; i < 3; ++i) addCreature(i, centerX + (static_cast<double>(i) - 1) * kAcross, 320);
    insertButtons(*this, 1, {{"Send all home", [this, home = home.get()] {
                                for (const Ref<QVLatchable>& creature : creatures) creature->latchTo(home);
                              }}});
  }

 private:
  void addCreature(std::size_t number, double x, double y) {
    const auto creature = insert(make<QVLatchable>(
        {.width = 46,
         .height = 46,
         .latchesTo = {"nest"},
         .onTouch = [](QVLatchable& touched, TouchEvent&) { touched.toFront(); },
         .onHoverLatch = [](QVLatchable&, DisplayObject& latch, CollisionEvent&) { grow(latch, kHovered); },
         .onUnhoverLatch = [](QVLatchable&, DisplayObject& latch, CollisionEvent&) { grow(latch, 1); },
         .onLatch = [] { tell("on its way"); },
         .onDidLatch = [] { tell("at home"); },
         .onStart = [](QVLatchable& started) { started.setLatchControlsActive(true); }}));
    creature->insert(newFace(number));
    creature->x = x;
    creature->y = y;
    creatures.push_back(creature);
  }
  static void grow(DisplayObject& latch, double size) { latch.xScale = latch.yScale = size; }

  std::vector<Ref<QVLatchable>> creatures;
};

}  // namespace

Ref<LivingGroup> latchesPage() { return make<LatchesPage>(); }

// --- a box of bodies ------------------------------------------------------------------------------------------------

namespace {

constexpr double kWall = 12, kShift = 40, kRadius = 19;
constexpr std::size_t kMostBodies = 40;

/// Creatures fall into a box and can be thrown about. The box and they are moved together.
class PhysicsPage : public BodiesPage {
 public:
  PhysicsPage() {
    const double width = screenWidth - 3 * kShift, bottom = pageBottom(1) - kWall, middle = (top + bottom) / 2;
    for (const double y : {top, bottom}) addWall(centerX, y, width, kWall);
    for (const double x : {centerX - width / 2, centerX + width / 2}) addWall(x, middle, kWall, bottom - top + kWall);
    for (int i = 0; i < 9; ++i) drop();
    insertButtons(*this, 1,
                  {{"Left", [this] { shift(-kShift); }},
                   {"Right", [this] { shift(kShift); }},
                   {"Drop", [this] { drop(); }},
                   {"Outlines", toggleOutlines}});
  }

 protected:
  void onStop() override {
    BodiesPage::onStop();
    app().stage.drawMode = DrawMode::kDefault;
  }

 private:
  void addWall(double x, double y, double width, double height) {
    const auto wall = pile->insert(make<Rect>(x, y, width, height, kWall / 2));
    wall->fill = kBrightColour;
    app().physics.addBody(*wall, BodyKind::kStatic);
  }

  void drop() {
    if (dropped == kMostBodies) return tell("the box is full");
    const auto creature = pile->insert(newFace(dropped));
    const double column = static_cast<double>(dropped++ % 3) - 1;
    creature->x = centerX + pile->x + column * 2.2 * kRadius + static_cast<double>(dropped % 2);
    creature->y = top + kWall + kRadius + static_cast<double>(dropped % 9) * kRadius;
    app().physics.addBody(*creature, BodyKind::kDynamic, {{.radius = kRadius, .bounce = 0.4}});
    creature->addListener("touch", *this, &PhysicsPage::drag);
  }

  bool drag(const TouchEvent& event) {
    DisplayObject& creature = *event.target;
    const Point place{event.x, event.y};
    Ref<TouchJoint>& joint = joints[*event.id];
    if (event.phase == TouchPhase::kBegan) {
      app().touches.setFocus(creature, event.id);
      joint = app().physics.addTouchJoint(*creature.body, place);
    } else if (event.phase != TouchPhase::kMoved) {
      joints.erase(*event.id);
    } else if (joint) {
      joint->setTarget(place);
    }
    return true;
  }

  void shift(double way) {
    pile->x = std::clamp(pile->x + way, -kShift, kShift);
    tell("x = " + numberText(pile->x));
  }
  static void toggleOutlines() {
    DrawMode& mode = app().stage.drawMode;
    mode = mode == DrawMode::kDefault ? DrawMode::kHybrid : DrawMode::kDefault;
  }

  const double top = pageTop() + kWall;  // of the box
  const Ref<QVPhysicsGroup> pile = insert(make<QVPhysicsGroup>());
  std::size_t dropped = 0;
  std::map<TouchId, Ref<TouchJoint>> joints;  // by which fingers hold creatures
};

}  // namespace

Ref<LivingGroup> physicsPage() { return make<PhysicsPage>(); }
