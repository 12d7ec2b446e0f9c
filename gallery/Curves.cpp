#include <array>

#include "Application.h"
#include "Colors.h"
#include "Pages.h"
#include "QVEasing.h"
#include "QVStyle.h"
#include "QVTransitionImproved.h"
#include "Shapes.h"

// Each curve is drawn, and a ball runs along it. What they are made of can be changed.

namespace {

constexpr double kGraph = 66, kColumns = 3, kColumnWidth = 100, kRowHeight = 110, kFirstY = 100;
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

class CurvesPage : public LivingGroup {
 public:
  CurvesPage() {
    double x = centerX - kColumnWidth;
    for (const auto& [name, base] : kBases) {
      insert(galleryButton(name, x, 420, [this, base = base] { show(base); }));
      x += kColumnWidth;
    }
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
      graph->insert(QVStyle->newText("GameGoalText2", {.label = kCurves[i].name, .y = kGraph / 2 + 18}));
    }
  }

  void draw(Group& graph, const Easing& easing) {
    const double low = kGraph / 2;
    graph.insert(make<Rect>(0, 0, kGraph + 18, kGraph + 18, 8))->fill = rgb(40, 14, 60);
    for (int i = 0; i <= kDots; ++i) {
      const double share = static_cast<double>(i) / kDots;
      graph.insert(make<Circle>(kGraph * share - low, easing(share, 1, low, -kGraph), 1.2))->fill = rgb(176, 104, 220);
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
