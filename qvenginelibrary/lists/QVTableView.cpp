#include "QVTableView.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "Clock.h"
#include "QVStyle.h"
#include "Screen.h"
#include "Shapes.h"

namespace {

constexpr double kHeaderSize = 24;
constexpr Colour kHeaderColour(0.25);
constexpr double kFontSize = 16, kTextX = 20, kTextY = 24;

constexpr double kHighlightDelay = 100;  // milliseconds
constexpr double kTapDistance = 10;
constexpr double kEaseTime = 400;
constexpr double kSlowest = 0.01;

Ref<Text> newLabel(const std::string& label, double y) {
  auto text = QVText->newText({.text = label, .y = y, .fontSize = kFontSize});
  text->x = std::floor(text->width() / 2) + kTextX;
  return text;
}

bool isNamed(const ImageParams& picture) { return !picture.name.empty() || picture.builder; }

}  // namespace

struct QVTableView::Row final : Group {
  std::size_t id = 0;
  Ref<Image> default_, over;
  Ref<DisplayObject> content;

  void show(bool isHighlighted) const {
    if (!over) return;
    over->isVisible = isHighlighted;
    if (default_) default_->isVisible = !isHighlighted;
  }
};

QVTableView::QVTableView(Params settings)
    : listItems(insert(make<Group>())),
      viewSize(app().screen.contentHeight - settings.top - settings.bottom),
      params(std::move(settings)),
      rowWidth(params.bgWidth > 0 ? params.bgWidth : app().screen.contentWidth),
      headerSize(params.cat.empty() ? 0 : kHeaderSize),
      headers(insert(make<Group>())),
      velocity{.slowest = kSlowest} {
  y = params.top;
  arrange(std::exchange(params.data, {}));
  const double filling = std::max(std::ceil(viewSize / params.rowSize), 0.0) + 2;
  const double count = std::min(filling, static_cast<double>(itemData.size()));
  for (int i = 0; i < count; ++i) listItems->insert(newListItem());
  updateRender();
  addListener("touch", *this, &QVTableView::touch);
}

QVTableView::~QVTableView() = default;

void QVTableView::onStart() { app().events.addListener("frame", *this, &QVTableView::enterFrame); }

void QVTableView::onStop() {
  app().events.removeListener("frame", *this, &QVTableView::enterFrame);
  rest();
}

void QVTableView::onPause() {
  if (!tween) rest();  // it still comes to where it was sent
}

void QVTableView::cleanUp() {
  rest();
  headersInView.clear();
  empty();
}

// --- what it shows --------------------------------------------------------------------------------------------------

/// Puts the rows of a category together, and finds out where they begin.
void QVTableView::arrange(std::vector<Value> data) {
  if (params.cat.empty()) {
    itemData = std::move(data);
    categories = {{.name = {}, .firstRow = 0, .y = 0}};
    contentSize = params.rowSize * static_cast<double>(itemData.size());
    return;
  }
  std::vector<std::string> order = params.order;
  std::map<std::string, std::vector<Value>> rows;
  for (const std::string& name : order) rows[name];
  for (Value& row : data) {
    const Value& category = row[params.cat];
    const auto [group, isNew] = rows.try_emplace(category.isAbsent() ? "" : category.toText());
    if (isNew) order.push_back(group->first);
    group->second.push_back(std::move(row));
  }
  for (const std::string& name : order) {
    const std::vector<Value> group = std::exchange(rows[name], {});
    if (group.empty()) continue;
    categories.push_back({.name = name, .firstRow = itemData.size(), .y = contentSize});
    contentSize += headerSize + params.rowSize * static_cast<double>(group.size());
    itemData.insert(itemData.end(), group.begin(), group.end());
  }
}

Ref<Image> QVTableView::newBackground(ImageParams picture, double height) const {
  if (!isNamed(picture)) return {};
  picture.width = rowWidth;
  picture.height = height;
  auto image = QVStyle->newImage(picture);
  image->setWidth(rowWidth);
  image->setHeight(height);
  image->x = params.offsetX + rowWidth / 2;
  return image;
}

Ref<QVTableView::Row> QVTableView::newListItem() {
  auto row = make<Row>();
  const double middle = params.rowSize / 2;
  if (params.backgroundColor) {
    row->insert(make<Rect>(params.offsetX + rowWidth / 2, middle, rowWidth, params.rowSize))->fill =
        *params.backgroundColor;
  }
  const double height = params.bgHeight > 0 ? params.bgHeight : params.rowSize;
  row->default_ = row->insert(newBackground(params.default_, height));
  row->over = row->insert(newBackground(params.over, height));
  for (const Ref<Image>& picture : {row->default_, row->over}) {
    if (picture) picture->y = middle;
  }
  row->addListener("touch", *this,
                   [this, pressed = row.get()](const TouchEvent& event) { return press(event, pressed); });
  return row;
}

Ref<Group> QVTableView::newHeader(const std::string& name) {
  auto header = make<Group>();
  if (const auto picture = header->insert(newBackground(params.categoryBackground, headerSize))) {
    picture->y = headerSize / 2;
  } else {
    header->insert(make<Rect>(params.offsetX + rowWidth / 2, headerSize / 2, rowWidth, headerSize))->fill =
        kHeaderColour;
  }
  header->insert(newLabel(name, headerSize / 2));
  // It keeps touches from the rows beneath it.
  header->addListener("touch", *this, [this](const TouchEvent& event) { return press(event, nullptr); });
  return header;
}

/// The last category that begins there or above, else the first.
std::size_t QVTableView::categoryAt(double offset) const {
  const auto next = std::ranges::upper_bound(categories, offset, {}, &Category::y);
  return next == categories.begin() ? 0 : static_cast<std::size_t>(next - categories.begin()) - 1;
}

double QVTableView::endOfCategory(std::size_t category) const {
  return category + 1 < categories.size() ? categories[category + 1].y : contentSize;
}

/// The last row that begins there or above; -1 when there is none.
std::ptrdiff_t QVTableView::rowAt(double offset) const {
  const Category& category = categories[categoryAt(offset)];
  const double inCategory = std::floor((offset - category.y - headerSize) / params.rowSize);
  const double row = static_cast<double>(category.firstRow) + inCategory;
  return static_cast<std::ptrdiff_t>(std::clamp(row, -1.0, static_cast<double>(itemData.size()) - 1));
}

double QVTableView::offsetOf(std::size_t row) const {
  const auto next = std::ranges::upper_bound(categories, row, {}, &Category::firstRow);
  const Category& category = *std::prev(next);
  return category.y + headerSize + params.rowSize * static_cast<double>(row - category.firstRow);
}

double QVTableView::lowest() const { return std::ceil(std::min(viewSize - contentSize, 0.0)); }

QVTableView::Row& QVTableView::shownRow(std::size_t position) const {
  return static_cast<Row&>(*listItems->child(position));
}

/// Has the row objects show what is in the view now. One more is ready below it, and none above.
void QVTableView::updateRender() {
  const auto count = static_cast<std::ptrdiff_t>(listItems->numChildren());
  if (count == 0) return;
  const auto before = static_cast<std::ptrdiff_t>(firstShown);
  const double top = -listItems->y;
  std::ptrdiff_t first = std::max(before, rowAt(top + viewSize) - (count - 2));
  first = std::clamp<std::ptrdiff_t>(std::min(first, rowAt(top)), 0, std::ssize(itemData) - count);

  // Those that have left the view on one side come in on the other. After a long way all are new.
  if (std::abs(first - before) < count) {
    for (std::ptrdiff_t i = before; i < first; ++i) shownRow(1).toFront();
    for (std::ptrdiff_t i = first; i < before; ++i) listItems->insert(1, Ref<Row>(&shownRow(listItems->numChildren())));
  }
  firstShown = static_cast<std::size_t>(first);
  for (std::size_t i = 0; i < listItems->numChildren(); ++i) {
    Row& row = shownRow(i + 1);
    if (row.id != firstShown + i + 1) render(row, firstShown + i);
  }
  moveCat();
}

void QVTableView::render(Row& row, std::size_t number) {
  row.id = number + 1;
  row.y = offsetOf(number);
  row.show(row.id == highlighted);
  if (const auto old = std::exchange(row.content, nullptr)) old->destroy();
  const Value& data = itemData[number];
  row.content = row.insert(params.callback ? params.callback(data) : newLabel(data.toText(), kTextY));
}

/// A header that would leave the view stays at its top until the next one pushes it out.
void QVTableView::moveCat() {
  if (headerSize == 0) return;
  const double top = -listItems->y;
  const std::size_t first = categoryAt(top), last = categoryAt(top + viewSize);
  std::erase_if(headersInView, [&](const auto& entry) {
    const bool hasLeft = entry.first < first || entry.first > last;
    if (hasLeft) entry.second->destroy();
    return hasLeft;
  });
  for (std::size_t i = first; i <= last; ++i) {
    Ref<Group>& header = headersInView[i];
    if (!header) header = headers->insert(newHeader(categories[i].name));
    header->y = std::min(std::max(categories[i].y, top), endOfCategory(i) - headerSize) - top;
  }
}

// --- under a finger -------------------------------------------------------------------------------------------------

/// The table itself takes the finger: a row may be used again before that is lifted.
bool QVTableView::press(const TouchEvent& event, Row* row) {
  if (event.phase != TouchPhase::kBegan || gameObject_state() == GameObjectState::kStateDead) return false;
  halt();
  if (!isSelectionEnabled) highlight(0);
  const double now = app().clock.now();
  drag = {.finger = event.id,
          .row = Ref<Row>(row),
          .startY = event.y,
          .lastY = event.y,
          .pressTime = now,
          .isHighlightPending = row && row->over};
  lastTracked = now;
  trackedPlace = listItems->y;
  if (event.id) app().touches.setFocus(*this, event.id);
  return true;
}

bool QVTableView::touch(const TouchEvent& event) {
  if (!drag || drag->finger != event.id) return false;
  if (event.phase == TouchPhase::kMoved) {
    follow(event);
  } else if (event.phase != TouchPhase::kBegan) {
    release(event);
  }
  return true;
}

void QVTableView::follow(const TouchEvent& event) {
  drag->isHighlightPending = false;
  if (!isSelectionEnabled) highlight(0);
  const double step = event.y - std::exchange(drag->lastY, event.y);
  const bool resists = (showsFirst() && listItems->y > params.top) || (showsLast() && listItems->y < params.bottom);
  listItems->y += resists ? step / 2 : step;
  updateRender();
}

void QVTableView::release(const TouchEvent& event) {
  const Drag ended = *std::exchange(drag, std::nullopt);
  app().touches.releaseFocusOf(*this);
  lastGlide = event.time;
  isGliding = true;
  const bool isTap = ended.row && std::abs(event.y - ended.startY) < kTapDistance &&
                     ended.row->contentBounds().contains({event.x, event.y});
  if (isTap) tap(event, *ended.row);
  if (!isSelectionEnabled) highlight(0);
}

void QVTableView::tap(const TouchEvent& event, const Row& row) {
  highlight(row.id);
  TableRowEvent tapped(event, row.id, itemData[row.id - 1]);
  app().guard([&] { params.onRelease(tapped); });
}

void QVTableView::highlight(std::size_t id) {
  if (highlighted == id) return;
  highlighted = id;
  for (std::size_t i = 1; i <= listItems->numChildren(); ++i) shownRow(i).show(shownRow(i).id == id);
}

// --- every frame ----------------------------------------------------------------------------------------------------

void QVTableView::enterFrame(const FrameEvent& frame) {
  if (drag) {
    showHighlight(frame.time);
    trackVelocity(frame.time);
  } else if (isGliding) {
    scrollList(frame.time);
  } else if (tween) {
    updateRender();
    if (!tween->hasEnded()) return;
    tween = nullptr;
    if (const auto place = placeToRest()) easeTo(*place, kEaseTime);  // it was taken off the display on its way
  }
}

void QVTableView::showHighlight(double now) {
  if (!drag->isHighlightPending || now - drag->pressTime <= kHighlightDelay) return;
  drag->isHighlightPending = false;
  highlight(drag->row->id);
}

void QVTableView::trackVelocity(double now) {
  const double elapsed = now - std::exchange(lastTracked, now);
  const double step = listItems->y - std::exchange(trackedPlace, listItems->y);
  if (elapsed > 0) velocity.speed = step / elapsed;
}

void QVTableView::scrollList(double now) {
  if (velocity.isOver()) halt();
  const double elapsed = now - std::exchange(lastGlide, now);
  velocity.slowDown();
  listItems->y = std::floor(listItems->y + velocity.speed * elapsed);
  updateRender();
  if (const auto place = placeToRest()) easeTo(*place, kEaseTime);
}

/// Where the rows belong when they are too far beyond an end.
std::optional<double> QVTableView::placeToRest() const {
  const double place = listItems->y;
  if (showsFirst() && place > 0) return 0;
  if (!showsLast() || place >= 0) return {};
  const bool isTooFar = contentSize < viewSize || place < viewSize - contentSize - params.rowSize / 2;
  return isTooFar ? std::optional(lowest()) : std::nullopt;
}

void QVTableView::easeTo(double place, double time) {
  halt();
  tween = app().transitions.to(*listItems, {.y = place, .time = time, .transition = Easing::kOutQuad});
  updateRender();  // it may be there at once
}

void QVTableView::scrollTo(double yVal, double timeVal) {
  rest();
  easeTo(std::clamp(yVal, lowest(), 0.0), timeVal);
}

void QVTableView::halt() {
  isGliding = false;
  velocity.speed = 0;
  if (tween) std::exchange(tween, nullptr)->cancel();
}

/// Takes it from the finger and ends every movement, with the rows within their limits.
void QVTableView::rest() {
  halt();
  drag.reset();
  app().touches.releaseFocusOf(*this);
  if (isDestroyed()) return;
  if (!isSelectionEnabled) highlight(0);
  if (const auto place = placeToRest()) listItems->y = *place;
  updateRender();
}
