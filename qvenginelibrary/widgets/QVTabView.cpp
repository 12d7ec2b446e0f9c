#include "QVTabView.h"

#include "QVAudio.h"

namespace {

/// Its top left corner comes to stand there, wherever its origin is.
void placeCorner(DisplayObject& object, Point place) {
  object.x = place.x;
  object.y = place.y;
  const Bounds box = object.boundsIn({}).value_or(Bounds{place.x, place.y, place.x, place.y});
  object.translate(place.x - box.xMin, place.y - box.yMin);
}

template <class View, class Params>
Ref<View> newView(const Params& params) {
  auto view = make<View>();
  view->x = params.x;
  view->y = params.y;
  if (params.backgroundImage) placeCorner(*view->insert(QVStyle->newImage(*params.backgroundImage)), {});
  return view;
}

}  // namespace

QVTabView::QVTabView(Params wanted)
    : params(std::move(wanted)),
      contentView(insert(params.contentViewParams.zIndex, newView<LivingGroup>(params.contentViewParams))),
      buttonView(insert(params.buttonViewParams.zIndex, newView<Group>(params.buttonViewParams))) {
  addButtons();
  setContentIndex(params.initialContentIndex);
}

void QVTabView::addButtons() {
  const bool isRow = params.buttonViewParams.orientation == Direction::kHorizontal;
  Point corner;
  for (const Tab& tab : params.buttons) {
    const std::size_t number = buttons.size() + 1;
    ButtonStateParams unselected = tab.defaultParams, selected = tab.selectedParams;
    unselected.state = false;
    unselected.style = tab.defaultStyle.value_or(unselected.style);
    unselected.onRelease = [this, number] { press(number); };
    selected.state = true;
    selected.style = tab.selectedStyle.value_or(selected.style);
    if (!tab.label.empty()) unselected.label = selected.label = tab.label;
    const auto button = buttonView->insert(QVStyle->newStateButton(
        {.states = {unselected, selected}, .initialState = number == params.initialContentIndex}));
    buttons.push_back(button);
    placeCorner(*button, corner);
    corner.x += params.buttonOffset.x + (isRow ? button->width() : 0);
    corner.y += params.buttonOffset.y + (isRow ? 0 : button->height());
  }
}

void QVTabView::press(std::size_t number) {
  if (const auto& sound = params.buttons[number - 1].sound) {
    std::visit([](const auto& one) { QVAudio->playSound(one); }, *sound);
  }
  setContentIndex(number);
}

void QVTabView::setContentIndex(std::size_t number) {
  if (!params.contentCallback) return;
  const Ref<QVTabView> alive(this);
  const Ref<DisplayObject> wanted = params.contentCallback(number);
  if (!wanted || isDestroyed()) return;
  selectButton(number);
  insertTabViewContent(wanted);
}

void QVTabView::deselectAllButtons(std::size_t exceptNumber) {
  for (std::size_t number = 1; number <= buttons.size(); ++number) {
    buttons[number - 1]->setState(number == exceptNumber);
    if (number == exceptNumber) buttons[number - 1]->toFront();
  }
}

void QVTabView::insertTabViewContent(const Ref<DisplayObject>& wanted) {
  const Ref<QVTabView> alive(this);
  const Ref<DisplayObject> next = wanted;
  if (content != next) removeTabViewContent();
  const bool isFree = !content || content == next || content == leaving;
  if (isDestroyed() || !isFree) return;  // whoever was told has shown something else
  content = contentView->insert(next);
  if (params.ignoreReferencePoint) {
    next->x = next->y = 0;
  } else {
    placeCorner(*next, {});
  }
  params.onInsert(*this, *next);
}

void QVTabView::removeTabViewContent() {
  const Ref<QVTabView> alive(this);
  const Ref<DisplayObject> last = content;
  if (!last || last == leaving) return;
  leaving = last;
  params.onRemove(*this, *last);
  leaving = {};
  last->destroy();
  if (content == last) content = {};
}
