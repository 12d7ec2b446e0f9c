// A frame that nobody looks at, of which whoever plays whole levels without a screen runs thousands: a hundred sprites
// in groups, of which some play, move or wait.
#include "Application.h"

#include <benchmark/benchmark.h>

#include <vector>

#include "BareLoop.h"
#include "Sprite.h"
#include "Textures.h"
#include "Timers.h"
#include "Transitions.h"

namespace {

constexpr int kGroups = 20, kInGroup = 5;
// At 1000.0 / 60 for a step this lasts 60 million frames, so the transitions are still under way
// however long the benchmark runs.
constexpr double kForAWhile = 1e9;

struct Scene final : BenchApplication {
  using BenchApplication::application;

  Scene() {
    const std::vector<unsigned char> pixels(16 * 16 * 4, 200);
    SheetInfo::Sheet frames{.frames = {}, .sheetContentWidth = 16, .sheetContentHeight = 16};
    // Four frames of 4 by 4 lie in the top row, at x = 0, 4, 8 and 12. The sequence below names
    // them from 1 on.
    for (int i = 0; i < 4; ++i) frames.frames.push_back({.x = 4.0 * i, .y = 0, .width = 4, .height = 4});
    const auto info = make<SheetInfo>(frames, std::unordered_map<std::string, int>{});
    const auto sheet = make<ImageSheet>("", application->textures.fromPixels(pixels.data(), 16, 16, 16, 16), info);
    const std::vector<SpriteSequence> turn = {{.name = "turn", .frames = {1, 2, 3, 4}, .time = 400}};
    for (int i = 0; i < kGroups; ++i) {
      const auto group = application->stage.insert(make<Group>());
      for (int j = 0; j < kInGroup; ++j) {
        const auto sprite = group->insert(make<Sprite>(sheet, turn));
        // Only the first of the five in a group plays: 20 of 100 sprites change frames, the rest
        // are merely moved along with their group.
        if (j == 0) sprite->play();
      }
      app().transitions.to(*group, {.x = 100, .alpha = 0.5, .time = kForAWhile});
      // The callbacks only raise a number, so calling them is what costs. Of the twenty groups
      // five (0, 4, 8, 12, 16) also listen to "frame".
      app().timers.schedule(
          100, [this] { ++count; }, 0);
      if (i % 4 == 0) app().events.addListener("frame", [this] { ++count; });
    }
  }

  int count = 0;
};

void frameWithoutDrawing(benchmark::State& state) {
  Scene scene;
  for (auto _ : state) scene.application->step(1000.0 / 60);
}
BENCHMARK(frameWithoutDrawing);

}  // namespace
