// Finding what lies under a finger among 2,000 turned objects in turned groups.
#include "Touches.h"

#include <array>

#include "BareLoop.h"
#include "Group.h"
#include "Shapes.h"

namespace {

constexpr int kGroups = 20, kObjectsInGroup = 100;
constexpr double kWidth = 30, kHeight = 40;
constexpr Point kPlace{160, 240};

/// What the bare loop knows of an object or a group.
struct Box {
  Point place;
  double rotation;

  Point inside(Point point) const {
    const double angle = rotation * std::numbers::pi / 180, sine = std::sin(angle), cosine = std::cos(angle);
    const double x = point.x - place.x, y = point.y - place.y;
    return {cosine * x + sine * y, cosine * y - sine * x};
  }
};

Box boxAt(int number) { return {{number % 10 * 32.0 + 16, number / 10 * 48.0 + 24}, number * 1.0}; }
Box groupAt(int number) { return {{0, 0}, number * 1.0}; }

/// The bare loop brings the point into the space of every object and compares it with the edges.
void hitTest(benchmark::State& state) {
  BenchApplication application;
  std::vector<Box> groups, boxes;
  std::array<Point, kGroups> places;
  for (int i = 0; i < kGroups; ++i) {
    groups.push_back(groupAt(i));
    const auto group = app().stage.insert(make<Group>());
    group->rotation = groups.back().rotation;
    for (int j = 0; j < kObjectsInGroup; ++j) {
      const Box box = boxAt(j);
      boxes.push_back(box);
      group->insert(make<Rect>(box.place.x, box.place.y, kWidth, kHeight))->rotation = box.rotation;
    }
  }

  std::size_t found = 0, bareFound = 0;
  besideBareLoop(
      state, [&] { found = app().touches.objectsAt(kPlace).size(); },
      [&] {
        bareFound = 0;
        for (std::size_t i = 0; i < kGroups; ++i) places[i] = groups[i].inside(kPlace);
        for (std::size_t i = 0; i < boxes.size(); ++i) {
          const Point point = boxes[i].inside(places[i / kObjectsInGroup]);
          bareFound += std::abs(point.x) <= kWidth / 2 && std::abs(point.y) <= kHeight / 2;
        }
        benchmark::DoNotOptimize(bareFound);
      });
  check(found == bareFound && found > 0, "the two loops find different objects");
  state.counters["found"] = static_cast<double>(found);
}
BENCHMARK(hitTest)->UseManualTime();

}  // namespace
