#include "YearWheel.h"

#include <algorithm>

#include "ButtonOld.h"
#include "Calendar.h"
#include "Clock.h"
#include "QVAudio.h"

namespace {

constexpr int kOldest = 100;
constexpr char kNoYear[] = "----";
constexpr Point kRowSize{80, 24};
constexpr double kMaskScale = 0.25;

std::vector<std::optional<int>> yearsFor(int targetAge) {
  const int now = localTime(app().clock.wall()).year;
  std::vector<std::optional<int>> years;
  for (int age = kOldest; age >= 0; --age) {
    if (age == std::clamp(targetAge, 0, kOldest)) years.push_back({});
    years.push_back(now - age);
  }
  return years;
}

}  // namespace

YearWheel::YearWheel(const ContentStylesheet& sheet, const YearWheelStyle& style, int targetAge)
    : years(yearsFor(targetAge)) {
  insert(QVStyle->newImage(style.background));
  const auto window = insert(make<LivingGroup>());
  window->mask = {.picture = MaskPicture::load(style.mask), .xScale = kMaskScale, .yScale = kMaskScale};

  const auto start = static_cast<std::size_t>(std::ranges::find(years, std::optional<int>()) - years.begin());
  ageScroll = window->insert(make<ScrollPages<LineMosaicSnapScroll>>(
      {.model = {.maxLimitedSize = style.maxLimitedSize,
                 .minScrollableSize = style.minScrollableSize,
                 .maxScrollableSize = style.maxScrollableSize},
       .controller = {.scrollSize = style.scrollSize,
                      .touchAreaOffset = style.touchAreaOffset,
                      .startPosition = (static_cast<double>(start) + 0.5) * kRowSize.y,
                      .focusedIndex = start + 1}}));
  ageScroll->x = -kRowSize.x / 2;
  insertRows(sheet.text.at("Years"), style.cellTextOffset);

  insert(QVStyle->newImage(style.top));
  insertArrow(sheet, style.scrollSize, true);
  insertArrow(sheet, style.scrollSize, false);
}

void YearWheel::insertRows(const TextStyle& text, Point place) {
  for (const std::optional<int>& year : years) {
    const std::string label = year ? std::to_string(*year) : kNoYear;
    ageScroll->model->insertBuilder(make<PageBuilder>(kRowSize, [text, place, label] {
      const auto row = make<Group>();
      row->insert(QVStyle->newText(text, {.label = label, .x = place.x, .y = place.y}));
      return row;
    }));
  }
}

/// The upper one leads to earlier years.
void YearWheel::insertArrow(const ContentStylesheet& sheet, double height, bool isUp) {
  const auto arrow = insert(make<ButtonOld>({.style = "ArrowButton",
                                             .styleSheet = sheet,
                                             .id = isUp ? "btEarlier" : "btLater",
                                             .onRelease = [this, isUp, sound = sheet.buttonSound] {
                                               if (sound) QVAudio->playSound(*sound);
                                               const std::size_t focused = ageScroll->controller->getFocusedIndex();
                                               ageScroll->controller->focusOnItem(isUp ? focused - 1 : focused + 1);
                                             }}));
  arrow->y = (height + arrow->pressed->height()) / 2 * (isUp ? -1 : 1);
  arrow->rotation = isUp ? 0 : 180;
}

std::optional<int> YearWheel::getYear() const {
  if (ageScroll->controller->isTurning()) return std::nullopt;
  return years[ageScroll->controller->getFocusedIndex() - 1];
}
