// A map that is thrown: each frame scrolls it on, makes and ends map screens, and draws it.
#include "BareLoop.h"
#include "Canvas.h"
#include "Constants.h"
#include "Places.h"
#include "QVSettings.h"
#include "Scenes.h"
#include "Screen.h"
#include "StartUp.h"
#include "StillGroup.h"
#include "Touches.h"

namespace {

struct ThrownMap : BenchApplication {
  ThrownMap() {
    application->start(startUp);
    advance(1000);
    QVSettings->write(kLastLevelReached, 40);
    app().scenes.gotoScene(mapScreenScriptFile, {.time = 0});
    advance(500);
  }

  /// Thrown anew as soon as it has become slow, and back at the ends.
  void showNextFrame() {
    if (frame++ % 60 == 0) {
      const double step = frame % 960 < 480 ? 60 : -60;
      for (int i = 0; i < 3; ++i) {
        app().touches.feed(i == 0 ? TouchPhase::kBegan : TouchPhase::kMoved, {3, 240 + i * step});
        application->step(1000.0 / 60);
      }
      app().touches.feed(TouchPhase::kEnded, {3, 240 + 2 * step});
    }
    application->step(1000.0 / 60);
    application->draw();
    finishPicture();
  }

  int frame = 0;
};

/// All that can be seen, without the groups that it stands in.
class BarePicture {
 public:
  void take(const Group& group, const Transform& toContent, double alpha) {
    for (std::size_t i = 1; i <= group.numChildren(); ++i) {
      DisplayObject& child = *group.child(i);
      const double shownAlpha = alpha * child.alpha;
      if (!child.isVisible || shownAlpha == 0) continue;
      const Transform whole = toContent * child.transform();
      const auto* inner = dynamic_cast<const Group*>(&child);
      if (inner && !dynamic_cast<const StillGroup*>(&child)) {
        take(*inner, whole, shownAlpha);
      } else if (isSeen(whole.apply(child.localBounds()))) {
        parts.push_back({Ref<DisplayObject>(&child), whole, shownAlpha});
      }
    }
  }

  void draw() {
    Canvas& canvas = app().window.canvas();
    canvas.forgetShown();
    canvas.begin(app().screen.toPixels(app().window));
    for (const Part& part : parts) part.object->draw(canvas, part.toContent, part.alpha);
    canvas.end();
    finishPicture();
  }

  std::size_t size() const { return parts.size(); }

 private:
  static bool isSeen(const Bounds& box) {
    const Bounds screen = app().screen.visibleBounds();
    return box.xMax > screen.xMin && box.xMin < screen.xMax && box.yMax > screen.yMin && box.yMin < screen.yMax;
  }

  struct Part {
    Ref<DisplayObject> object;
    Transform toContent;
    double alpha;
  };
  std::vector<Part> parts;
};

void throwMap(benchmark::State& state) {
  ThrownMap map;
  for (int i = 0; i < 1000; ++i) map.showNextFrame();  // has every sheet loaded
  BarePicture bare;
  bare.take(app().stage, {}, 1);
  check(bare.size() > 50, "there is nothing to see");
  besideBareLoop(
      state, [&] { map.showNextFrame(); }, [&] { bare.draw(); });
}
BENCHMARK(throwMap)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(2000);

}  // namespace
