#include <array>
#include <cmath>

#include "Application.h"
#include "GameNotifications.h"
#include "Pages.h"
#include "QVAnimatedLabel.h"
#include "QVColorTransition.h"
#include "QVEasing.h"
#include "QVEntity.h"
#include "QVGraphicsUtils.h"
#include "QVMovingBackground.h"
#include "QVTransitionImproved.h"
#include "Sheets.h"

namespace {

Ref<Image> newFace(const std::string& name, double x, double y, double size = 1) {
  Ref<Image> face = QVStyle->newImage({.name = name + "_00", .imageSheet = kBlocksSheet, .x = x, .y = y});
  face->xScale = face->yScale = size;
  return face;
}

}  // namespace

// --- rising labels --------------------------------------------------------------------------------------------------

Ref<LivingGroup> risingLabelPage() {
  auto page = make<LivingGroup>();
  page->insert(newFace("green", centerX, 200, 2));
  auto points = page->insert(make<QVAnimatedLabel>(
      {.label = "+100", .y = 130, .defaultStyle = "settingsOptions", .shadowStyle = "BoxTextTitle"}));
  insertButtons(*page, 1,
                {{"Play", [points = points.get()] { points->play([] { tell("It has gone"); }); }},
                 {"Pause", [points = points.get()] { points->pause(); }},
                 {"Resume", [points = points.get()] { points->resume(); }},
                 {"Stop", [points = points.get()] { points->stop(); }}});
  return page;
}

// --- colours --------------------------------------------------------------------------------------------------------

namespace {

constexpr double kSwatchesY = 110, kSwatch = 64, kPictureY = 250;

class ColoursPage : public LivingGroup {
 public:
  ColoursPage() {
    for (std::size_t i = 0; i < swatches.size(); ++i) {
      const double x = centerX + (static_cast<double>(i) - 1) * 100;
      swatches[i] = insert(make<Rect>(x, kSwatchesY, kSwatch, kSwatch, 12));
      insert(newCaption(kCaptions[i], x, kSwatchesY + 46));
    }
    picture->insert(newFace("blue", centerX - 70, kPictureY, 1.5));
    picture->insert(newFace("orange", centerX + 70, kPictureY, 1.5));
    picture->insert(QVStyle->newText("settingsOptions", {.label = "TEXT", .x = centerX, .y = kPictureY}));
    const Colour green = rgb(120, 255, 120);
    insertButtons(*this, 2,
                  {{"Blend", [this] { blend(); }},
                   {"Tint all", [this, green] { setGroupFillColor(*picture, green); }},
                   {"Tint faces", [this, green] { setGroupFillColorNoText(*picture, green); }}});
    insertButtons(*this, 1,
                  {{"Glow", [this] { setGroupBlendMode(*picture, BlendMode::kAdd); }},
                   {"Plain", [this] {
                      setGroupFillColor(*picture, Colour());
                      setGroupBlendMode(*picture, BlendMode::kNormal);
                    }}});
  }

 private:
  static constexpr const char* kCaptions[] = {"all of it", "parts apart", "a bounce"};

  void blend() {
    cancelAllTransitions();
    const Colour gold = rgb(255, 200, 0), sea = rgb(0, 90, 200);
    startTransition(colorTransition(
        *swatches[0], {.colorFrom = gold, .colorTo = sea, .onComplete = [] { tell("The first one has arrived"); }}));
    swatches[1]->fill = Colour(1);
    startTransition(colorTransition(*swatches[1], {.colorFrom = {1, {}, {}}, .colorTo = {0, 0, 0}, .time = 600}));
    startTransition(colorTransition(*swatches[1], {.colorFrom = {{}, {}, 1}, .colorTo = {0, 0, 0}, .delay = 900}));
    startTransition(colorTransition(
        *swatches[2], {.colorFrom = sea, .colorTo = gold, .time = 2000, .transition = Easing::kOutBounce}));
  }

  std::array<Ref<Rect>, 3> swatches;
  const Ref<Group> picture = insert(make<Group>());
};

}  // namespace

Ref<LivingGroup> coloursPage() { return make<ColoursPage>(); }

// --- curves ---------------------------------------------------------------------------------------------------------

namespace {

constexpr double kGraph = 66, kColumnWidth = 100, kRowHeight = 110, kFirstY = 100;
constexpr double kTime = 2500;
constexpr int kDots = 40;

const struct {
  const char* name;
  Easing (*make)(const Easing& base);
} kCurves[] = {
    {"as it is", [](const Easing& base) { return base; }},
    {"loop", [](const Easing& base) { return QVEasing::loopEasing(base); }},
    {"reversed", [](const Easing& base) { return QVEasing::reverseEasing(base); }},
    {"mirrored", [](const Easing& base) { return QVEasing::mirrorEasing(base); }},
    {"phase", [](const Easing& base) { return QVEasing::phaseFracEasing(base, 0.3); }},
    {"last half", [](const Easing& base) { return QVEasing::chopEasing(base, 0.5, 1); }},
    {"zigzag", [](const Easing& base) { return QVEasing::zigZagEasings(base, Easing::kLinear); }},
    {"two in a row", [](const Easing& base) { return QVEasing::concatEasingsFrac(base, base, 0.3); }},
    {"Bezier",
     [](const Easing&) {
       return QVEasing::bezier1D({0, 1.6, -0.6, 1});
     }},
};
const std::pair<const char*, Easing> kBases[] = {
    {"Bounce", Easing::kOutBounce}, {"Slow", Easing::kInQuad}, {"Back", Easing::kInOutBack}};

/// Each curve is drawn, and a ball runs along it. What they are made of can be changed.
class CurvesPage : public LivingGroup {
 public:
  CurvesPage() {
    std::vector<GalleryButton> buttons;
    for (const auto& [name, base] : kBases) buttons.push_back({name, [this, base = base] { show(base); }});
    insertButtons(*this, 1, buttons);
    show(kBases[0].second);
  }

 private:
  void show(const Easing& base) {
    cancelAllTransitions();
    graphs->empty();
    for (std::size_t i = 0; i < std::size(kCurves); ++i) {
      const auto graph = graphs->insert(make<Group>());
      graph->x = centerX + (static_cast<double>(i % 3) - 1) * kColumnWidth;
      graph->y = kFirstY + static_cast<double>(i / 3) * kRowHeight;
      draw(*graph, kCurves[i].make(base));
      graph->insert(newCaption(kCurves[i].name, 0, kGraph / 2 + 18));
    }
  }

  void draw(Group& graph, const Easing& easing) {
    const double low = kGraph / 2;
    graph.insert(make<Rect>(0, 0, kGraph + 18, kGraph + 18, 8))->fill = kFieldColour;
    for (int i = 0; i <= kDots; ++i) {
      const double share = static_cast<double>(i) / kDots;
      graph.insert(make<Circle>(kGraph * share - low, easing(share, 1, low, -kGraph), 1.2))->fill = kBrightColour;
    }
    const auto ball = graph.insert(make<Circle>(-low, low, 5));
    ball->fill = rgb(255, 200, 0);
    const auto run = [&](TweenParams way) {
      way.time = kTime;
      way.loopCount = kForever;
      startTransition(QVTransitionImproved->to(*ball, way));
    };
    run({.x = low});
    run({.y = -low, .transition = easing});
  }

  const Ref<Group> graphs = insert(make<Group>());
};

}  // namespace

Ref<LivingGroup> curvesPage() { return make<CurvesPage>(); }

// --- endless strips -------------------------------------------------------------------------------------------------

namespace {

constexpr double kLevelStripY = -110, kUprightStripX = 120;  // from the middle of the screen

GridImage face(const char* name, double gap, double aside) {
  return {.image = gridPicture({.name = std::string(name) + "_00", .imageSheet = kBlocksSheet}),
          .offsetX = gap,
          .offsetY = aside};
}

class StripsPage : public LivingGroup {
 public:
  StripsPage() {
    level->y = kLevelStripY;
    upright->x = kUprightStripX;
    upright->isVisible = false;
    insertButtons(*this, 2,
                  {{"Faster", [this] { setVelocity(velocity + 1); }},
                   {"Slower", [this] { setVelocity(velocity - 1); }},
                   {"Stop", [this] { setVelocity(0); }}});
    insertButtons(*this, 1,
                  {{"Turn round", [this] { setVelocity(-velocity); }},
                   {"Other way up", [this] { std::swap(level->isVisible, upright->isVisible); }}});
  }

 protected:
  void onStart() override { app().events.addListener("frame", *this, &StripsPage::move); }
  void onStop() override { app().events.removeListener("frame", *this, &StripsPage::move); }

 private:
  void setVelocity(double wanted) {
    velocity = wanted;
    tell("velocity = " + numberText(velocity));
  }
  void move() {
    level->moveBackground(velocity);
    upright->moveBackground(velocity);
  }

  double velocity = 1;
  const Ref<Group> window = insertWindow(*this, pageTop(), pageBottom(2));
  const Ref<QVMovingBackground> level = window->insert(make<QVMovingBackground>(
      {.images = {face("blue", 20, -12), face("red", 20, 12), face("green", 60, 0)}, .sense = {1, 0}}));
  const Ref<QVMovingBackground> upright =
      window->insert(make<QVMovingBackground>({.images = {face("purple", 0, 4), face("aqua", 0, 4)}, .sense = {0, 1}}));
};

}  // namespace

Ref<LivingGroup> stripsPage() { return make<StripsPage>(); }

// --- entities of a level --------------------------------------------------------------------------------------------

namespace {

/// Turns, and counts the seconds of its life.
class Creature : public Group, public QVEntity {
 public:
  Creature(const std::string& name, double atX, double atY)
      : face(insert(QVStyle->newImage({.name = name, .imageSheet = kBlocksSheet}))) {
    x = atX;
    y = atY;
    init();
  }

 protected:
  void onInit() override {
    face->rotation = 0;
    face->alpha = 1;
    seconds->setText("0");
    startTransition("turn", QVTransitionImproved->to(*face, {.rotation = 360, .time = 3000, .loopCount = kForever}));
    startTimer(
        "count", 1000, [this] { seconds->setText(std::to_string(++count)); }, 0);
  }
  void onPause() override { face->alpha = 0.5; }
  void onResume() override { face->alpha = 1; }
  void onFinish() override {
    count = 0;
    seconds->setText("end");
  }
  void onDestroy() override { finish(); }

 private:
  const Ref<Image> face;
  const Ref<TextObject> seconds = insert(QVStyle->newText("settingsOptions", {.label = "", .y = 50}));
  int count = 0;
};

}  // namespace

Ref<LivingGroup> entitiesPage() {
  auto page = make<LivingGroup>();
  page->insert(make<Creature>("red_02", centerX - 90, 150));
  page->insert(make<Creature>("aqua_02", centerX, 150));
  page->insert(make<Creature>("purple_02", centerX + 90, 150));
  insertButtons(*page, 1,
                {{"Pause", [] { QVNotification->notify(kPauseNotification); }},
                 {"Resume", [] { QVNotification->notify(kResumeNotification); }},
                 {"Restart", [] { QVNotification->notify(kRestartNotification); }},
                 {"End", [] { QVNotification->notify(kGameOverNotification, {}); }}});
  return page;
}
