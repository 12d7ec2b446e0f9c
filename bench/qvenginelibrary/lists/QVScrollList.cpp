#include "QVScrollList.h"

#include "BareLoop.h"
#include "LibraryModules.h"
#include "Text.h"

namespace {

constexpr double kRowHeight = 40;
constexpr std::size_t kVisibleRows = 13;

Ref<DisplayObject> newRow() {
  auto row = make<Group>();
  row->insert(make<Rect>(0, 0, 300, kRowHeight - 2))->fill = {0.5, 0.2, 0.6};
  row->insert(make<Text>({.text = "A row"}));
  return row;
}

struct ListScreen : BenchApplication {
  ListScreen() { addLibraryModules(); }
};

/// A finger moves a list of which few items are built, and the screen is drawn; beside a group that holds only the rows
/// that can be seen and is put where the finger wants it.
void dragScrollList(benchmark::State& state) {
  const ListScreen application;
  const auto list = app().stage.insert(
      make<ScrollList>({.numItems = 10000, .itemCallback = [](ListPlace) { return newRow(); }, .initialFocus = 5000}));
  const auto rows = app().stage.insert(make<Group>());
  for (std::size_t i = 0; i < kVisibleRows; ++i) rows->insert(newRow())->y = static_cast<double>(i) * kRowHeight;
  rows->x = centerX;

  double finger = 240, step = 3;
  app().touches.feed(TouchPhase::kBegan, {centerX, finger});
  besideBareLoop(
      state,
      [&] {
        list->isVisible = true;
        rows->isVisible = false;
        if (std::abs(finger + step - 240) > 100) step = -step;
        app().touches.feed(TouchPhase::kMoved, {centerX, finger += step});
        app().draw();
        finishPicture();
      },
      [&] {
        list->isVisible = false;
        rows->isVisible = true;
        rows->y = finger - 240;
        app().draw();
        finishPicture();
      });
  state.counters["built"] = static_cast<double>(list->getItems().size());
}
BENCHMARK(dragScrollList)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
