#include "ScrollView.h"

#include "Pages.h"
#include "QVStyle.h"

Ref<LivingGroup> scrollViewPage() {
  constexpr int kRows = 40;
  constexpr double kRowHeight = 30;
  auto page = make<LivingGroup>();
  auto view = page->insert(make<ScrollView>({.left = screenLeft,
                                             .top = kPageTop,
                                             .width = screenWidth,
                                             .height = kPageBottom - kPageTop,
                                             .scrollHeight = kRows * kRowHeight,
                                             .hideBackground = true,
                                             .horizontalScrollDisabled = true}));
  for (int row = 1; row <= kRows; ++row) {
    view->insert(
        QVStyle->newText("settingsOptions",
                         {.label = "Row " + std::to_string(row), .x = screenWidth / 2, .y = (row - 0.5) * kRowHeight}));
  }
  return page;
}
