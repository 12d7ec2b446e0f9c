#include "ScrollView.h"

#include <algorithm>
#include <cmath>

#include "Console.h"
#include "Shapes.h"

namespace {

constexpr double kAreaDelay = 1, kScrollBarDelay = 2;  // milliseconds
constexpr double kAndroidDeadZone = 20;

bool isNearItsStart(const TouchEvent& event) {
  return std::max(std::abs(event.x - event.xStart), std::abs(event.y - event.yStart)) < kAndroidDeadZone;
}

/// Where content stays that may have been on its way back from beyond a limit.
double withinLimits(const MomentumScrolling::Axis& axis, double place) {
  const auto passed = axis.limitPassed(place);
  if (!passed) return place;
  return passed == axis.towardsStart ? axis.highest() : axis.lowest();
}

}  // namespace

ScrollView::ScrollView(Params params)
    : Container(params.width, params.height),
      Widget(params.id),
      listener(std::move(params.listener)),
      isLocked(params.isLocked || (params.horizontalScrollDisabled && params.verticalScrollDisabled)) {
  *widget_momentumScrolling = {.scrollStopThreshold = params.scrollStopThreshold,
                               .isBounceEnabled = params.isBounceEnabled,
                               .autoHideScrollBar = params.autoHideScrollBar,
                               .hideScrollBar = params.hideScrollBar,
                               .scrollBarOptions = std::move(params.scrollBarOptions)};

  const auto background = Group::insert(make<Rect>(0, 0, params.width, params.height));
  background->fill = params.backgroundColor;
  background->isVisible = !params.hideBackground;
  background->isHitTestable = true;  // so that touches beside the content scroll too

  view = Group::insert(make<MomentumScrolling>());
  view->y = params.topPadding;
  view->friction = params.friction;
  view->maxVelocity = params.maxVelocity;
  view->onLimit = listener;
  view->horizontal.setUp(params.width, params.scrollWidth, params.leftPadding, params.rightPadding);
  view->horizontal.isDisabled = params.horizontalScrollDisabled;
  view->vertical.setUp(params.height, params.scrollHeight, params.topPadding, params.bottomPadding);
  view->vertical.isDisabled = params.verticalScrollDisabled;

  contents = view->insert(make<Group>());
  contents->x = -params.width / 2;
  contents->y = -params.height / 2;

  placeWidget(*this, {.x = params.x, .y = params.y, .left = params.left, .top = params.top});
  addListener("touch", *this, &ScrollView::touch);
  app().events.addListener("frame", *this, &ScrollView::enterFrame);
}

void ScrollView::onDestroy() {
  app().events.removeListener("frame", *this, &ScrollView::enterFrame);
  app().touches.releaseFocusOf(*this);
  stopAllTimers();
}

// --- touches --------------------------------------------------------------------------------------------------------

bool ScrollView::touch(const TouchEvent& touched) {
  const Ref<ScrollView> alive(this);
  ScrollEvent event(touched);
  const bool isLast = event.phase == TouchPhase::kEnded || event.phase == TouchPhase::kCancelled;
  if (event.phase == TouchPhase::kBegan) {
    hasBegun = true;
    view->heldSince = event.time;
  } else if (event.phase == TouchPhase::kMoved && !hasBegun) {  // it began on something that has let go of it
    TouchEvent beginning = touched;
    beginning.phase = TouchPhase::kBegan;
    touch(beginning);
    if (isDestroyed()) return true;
  }
  if (isLast) hasBegun = false;
  if (app().facts.platformName == "Android" && !isLast && isNearItsStart(event)) event.phase = TouchPhase::kBegan;

  if (!isLocked) {
    if (event.phase == TouchPhase::kBegan && event.id) app().touches.setFocus(*this, *event.id);
    view->touch(event);
  }
  if (isLast) app().touches.releaseFocusOf(*this);
  event.direction = view->direction();
  event.target = this;
  app().guard([&] { listener(event); });
  return true;
}

void ScrollView::takeFocus(const TouchEvent& event) {
  TouchEvent beginning = event;
  beginning.phase = TouchPhase::kBegan;
  if (event.target) app().touches.releaseFocusOf(*event.target);
  if (auto* widget = dynamic_cast<Widget*>(event.target)) widget->loseFocus();
  touch(beginning);
}

void ScrollView::loseFocus() {
  app().touches.releaseFocusOf(*this);
  hasBegun = false;
  view->letGo();
}

// --- every frame ----------------------------------------------------------------------------------------------------

void ScrollView::enterFrame(const FrameEvent& frame) {
  view->update(frame.time);
  refuseScale(xScale);
  refuseScale(yScale);
  if (!scrollBar) return;
  scrollBar->follow(view->y);
  if (view->isScrolling()) {
    scrollBar->show();
  } else if (widget_momentumScrolling->autoHideScrollBar) {
    scrollBar->hide();
  }
}

void ScrollView::refuseScale(double& scale) {
  if (scale == 1) return;
  scale = 1;
  app().console.print("newScrollView\tDoes not support scaling");
}

// --- by the program -------------------------------------------------------------------------------------------------

Ref<Transition> ScrollView::scrollToPosition(const ScrollToParams& params) {
  view->stop();
  return app().transitions.to(*view, {.x = params.x.value_or(withinLimits(view->horizontal, view->x)),
                                      .y = params.y.value_or(withinLimits(view->vertical, view->y)),
                                      .time = params.time,
                                      .transition = Easing::kInOutQuad,
                                      .onComplete = params.onComplete});
}

Ref<Transition> ScrollView::scrollTo(ScrollEnd end, double time, Callback<> onComplete) {
  const MomentumScrolling::Axis &horizontal = view->horizontal, &vertical = view->vertical;
  ScrollToParams params{.time = time, .onComplete = [moved = view.get(), onComplete = std::move(onComplete)] {
                          moved->stop();  // a finger may have thrown it meanwhile
                          onComplete();
                        }};
  switch (end) {
    case ScrollEnd::kTop:
      params.y = vertical.highest();
      break;
    case ScrollEnd::kBottom:
      params.y = vertical.viewSize - contentSize().y - vertical.paddingAfter;
      break;
    case ScrollEnd::kLeft:
      params.x = horizontal.highest();
      break;
    case ScrollEnd::kRight:
      params.x = horizontal.viewSize - contentSize().x - horizontal.paddingAfter;
      break;
  }
  return scrollToPosition(params);
}

void ScrollView::setIsLocked(bool locked) {
  if (locked) view->letGo();
  isLocked = view->vertical.isDisabled = locked;
  renewScrollBar();
}

// --- how far it scrolls ---------------------------------------------------------------------------------------------

/// Content that begins below or beside the corner needs that room too.
Point ScrollView::contentSize() const {
  const Bounds filled = contents->localBounds();
  return {std::max(view->width(), filled.xMax), std::max(view->height(), filled.yMax)};
}

void ScrollView::growWithContent() {
  startTimer("area", kAreaDelay, [this] {
    MomentumScrolling::Axis &horizontal = view->horizontal, &vertical = view->vertical;
    const Point size = contentSize();
    horizontal.scrollSize = std::max({horizontal.scrollSize, horizontal.viewSize, size.x});
    vertical.scrollSize = std::max({vertical.scrollSize, vertical.viewSize, size.y});
  });
  renewScrollBar();
}

void ScrollView::setScrollWidth(double width) {
  startTimer("width", kScrollBarDelay, [this, width] { view->horizontal.scrollSize = width; });
}

void ScrollView::setScrollHeight(double height) {
  startTimer("height", kScrollBarDelay, [this, height] { view->vertical.scrollSize = height; });
  renewScrollBar();  // its timer comes after that of the height
}

void ScrollView::renewScrollBar() {
  if (widget_momentumScrolling->hideScrollBar) return;
  if (scrollBar) std::exchange(scrollBar, nullptr)->destroy();
  if (!isLocked) startTimer("scrollBar", kScrollBarDelay, [this] { buildScrollBar(); });
}

void ScrollView::buildScrollBar() {
  const MomentumScrolling::Axis& vertical = view->vertical;
  if (vertical.isDisabled || vertical.scrollSize <= vertical.viewSize) return;
  ScrollBarOptions& options = widget_momentumScrolling->scrollBarOptions;
  options.sheet = newImageSheet(options.sheet);  // it stays loaded for the next bar
  scrollBar = Group::insert(make<ScrollBar>(options, width(), vertical.viewSize, vertical.scrollSize));
  view->y = vertical.paddingBefore;
  if (!widget_momentumScrolling->autoHideScrollBar) scrollBar->show();
}
