// A table of ten thousand rows that is thrown: each frame scrolls it on, has rows shown that come into view, and draws
// it; beside a loop that only draws what can be seen.
#include "QVTableView.h"

#include "BarePicture.h"
#include "LibraryModules.h"

namespace {

constexpr int kRows = 10000;
constexpr double kFrame = 1000.0 / 60;

struct ThrownTable : BenchApplication {
  explicit ThrownTable(bool hasCategories) {
    addLibraryModules();
    std::vector<Value> rows;
    for (int i = 0; i < kRows; ++i) {
      rows.emplace_back(Record{{"name", "Row " + std::to_string(i)}, {"hundred", i / 100}});
    }
    table = app().stage.insert(make<QVTableView>(
        {.data = std::move(rows),
         .backgroundColor = Colour(0.3),
         .cat = hasCategories ? "hundred" : "",
         .callback = [](const Value& row) { return make<Text>({.text = row["name"].get(""), .x = 80, .y = 30}); }}));
    table->gameObject_start();
  }

  /// Thrown anew as soon as it has become slow, and back to the start after a long way.
  void showNextFrame() {
    if (frame++ % 60 == 0) {
      if (frame % 6000 == 1) table->scrollTo(0, 0);
      for (int i = 0; i < 3; ++i) {
        app().touches.feed(i == 0 ? TouchPhase::kBegan : TouchPhase::kMoved, {160, 400 - i * 60.0});
        application->step(kFrame);
      }
      app().touches.feed(TouchPhase::kEnded, {160, 280});
    }
    application->step(kFrame);
    application->draw();
    finishPicture();
  }

  Ref<QVTableView> table;
  int frame = 0;
};

void throwTable(benchmark::State& state) {
  ThrownTable thrown(state.range(0) != 0);
  for (int i = 0; i < 200; ++i) thrown.showNextFrame();
  check(thrown.table->listItems->y < -1000, "the table stands still");
  BarePicture bare;
  bare.take(app().stage, {}, 1);
  check(bare.size() > 12, "there is nothing to see");
  besideBareLoop(
      state, [&] { thrown.showNextFrame(); }, [&] { bare.draw(); });
}
BENCHMARK(throwTable)->ArgName("categories")->Arg(0)->Arg(1)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
