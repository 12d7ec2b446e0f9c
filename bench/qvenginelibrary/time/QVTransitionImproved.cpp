#include "QVTransitionImproved.h"

#include "BareLoop.h"
#include "Clock.h"
#include "LibraryModules.h"
#include "Shapes.h"

namespace {

constexpr int kTweens = 10000;
constexpr double kFrame = 1000.0 / 60;

/// From half a second to two seconds.
double timeOf(int tween) { return 500 + tween * 0.15; }

Ref<Group> newObjects() {
  const Ref<Group> group = app().stage.insert(make<Group>());
  for (int i = 0; i < kTweens; ++i) group->insert(make<Rect>(0, 0, 1, 1));
  return group;
}

double outQuad(double elapsed, double duration, double start, double change) {
  const double left = 1 - elapsed / duration;
  return change * (1 - left * left) + start;
}

/// A frame in which ten thousand objects are on their way. The bare loop moves as many objects by the same curve.
void tweensInAFrame(benchmark::State& state) {
  BenchApplication application;
  addLibraryModules();

  struct Way {
    DisplayObject* object;
    double passed, time, start, change;
    double (*curve)(double elapsed, double duration, double start, double change);
  };
  std::vector<Way> ways;
  const Ref<Group> moved = newObjects(), movedBare = newObjects();
  for (int i = 0; i < kTweens; ++i) {
    const std::size_t place = static_cast<std::size_t>(i) + 1;
    QVTransitionImproved->to(*moved->child(place),
                             {.x = 100, .time = timeOf(i), .transition = Easing::kOutQuad, .loopCount = kForever});
    ways.push_back({movedBare->child(place), 0, timeOf(i), 0, 100, outQuad});
  }

  besideBareLoop(
      state,
      [] {
        app().clock.beginFrame(kFrame);
        FrameEvent frame(app().clock.now());
        app().events.dispatch(frame);
      },
      [&] {
        for (Way& way : ways) {
          way.passed += kFrame;
          if (way.passed >= way.time) way.passed = 0;
          way.object->x = way.curve(way.passed, way.time, way.start, way.change);
        }
      });
}
BENCHMARK(tweensInAFrame)->UseManualTime();

}  // namespace
