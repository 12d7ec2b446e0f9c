#include "PageController.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "QVAudio.h"

namespace {

constexpr char kContentAnimation[] = "contentAnimation";

Ref<Rect> newTouchArea(const LineMosaic::Params& model, double scrollSize, Point offset) {
  const bool isUpright = model.scrollableCoord == Axis::kY;
  const double width = isUpright ? model.maxLimitedSize : scrollSize,
               height = isUpright ? scrollSize : model.maxLimitedSize;
  auto area = make<Rect>(offset.x + width / 2, offset.y + height / 2, width, height);
  area->isVisible = false;
  area->isHitTestable = true;
  return area;
}

}  // namespace

PageController::PageController(Ref<LivingGroup> pages, Ref<LineMosaic> mosaic, Setup settings)
    : content(std::move(pages)),
      model(std::move(mosaic)),
      setup(std::move(settings)),
      touchArea(insert(newTouchArea(model->config, setup.scrollSize, setup.touchAreaOffset))),
      axis(scrollAxis(model->config.scrollableCoord)),
      aim(make<Group>()) {}

void PageController::onStart() {
  touchArea->addListener("touch", *this, &PageController::touch);
  app().events.addListener("frame", *this, &PageController::enterFrame);
}

void PageController::onStop() {
  touchArea->removeListener("touch", *this, &PageController::touch);
  app().events.removeListener("frame", *this, &PageController::enterFrame);
  letGo();
  toPos.reset();
}

// --- fingers --------------------------------------------------------------------------------------------------------

/// The finger that came down last moves the pages.
bool PageController::touch(const TouchEvent& event) {
  const bool isOther = drag && drag->finger != event.id && event.phase != TouchPhase::kBegan;
  if (snappingContent || isOther) return true;
  const bool isLast = event.phase == TouchPhase::kEnded || event.phase == TouchPhase::kCancelled;
  if (event.phase == TouchPhase::kBegan || (!isLast && !drag)) {  // it may have begun on a page
    app().touches.setFocus(*touchArea);
    drag = {.finger = event.id, .contentStart = contentPosition(), .fingerStart = event.*axis.finger};
    onDragBegan();
  }
  if (event.phase == TouchPhase::kMoved) toPos = drag->contentStart + event.*axis.finger - drag->fingerStart;
  if (isLast) {
    const std::optional<Drag> ended = drag;
    letGo();
    if (ended) onDragEnded(event.phase == TouchPhase::kEnded ? event.*axis.finger - ended->fingerStart : 0);
  }
  return true;
}

void PageController::letGo() {
  drag.reset();
  app().touches.releaseFocusOf(*touchArea);  // or no touch would reach anything else
}

std::function<Value(TouchEvent&)> PageController::newTouchListenerForObjects(
    std::function<Value(TouchEvent&)> listener) {
  return newTouchEventListenerForScrollListObjects(*touchArea, std::move(listener));
}

// --- the content ----------------------------------------------------------------------------------------------------

void PageController::enterFrame() {
  if (drag && !isOnStage()) letGo();  // the end of a touch isn't heard there
  if (animatingContent) toPos = (*aim).*axis.place;
  update();
  if (model->hasChanged()) model->loadVisiblePages();
}

void PageController::showAt(double position) {
  (*content).*axis.place = position;
  model->unloadInvisiblePages();
  model->loadVisiblePages();
  setup.onEnterFrame({-position, model->totalScrollableSize() - setup.scrollSize});
}

void PageController::stopAnimation() { cancelTransition(kContentAnimation); }

void PageController::moveToPosition(const PageMoveParams& params) {
  stopAnimation();
  const double start = contentPosition(), distance = std::abs(params.pos - start);
  TransitionParams transition = params.transitionParams;
  (model->config.scrollableCoord == Axis::kY ? transition.y : transition.x) = params.pos;
  transition.time = params.time.value_or(std::clamp(distance * params.speed, params.minTime, params.maxTime));
  transition.onComplete = [this, pos = params.pos, onComplete = params.onComplete] {
    animatingContent = false;
    vel = 0;
    toPos = pos;
    onComplete();
  };
  transition.onCancel = [this, onCancel = params.onCancel] {
    animatingContent = false;
    vel = 0;
    onCancel();
  };
  toPos = (*aim).*axis.place = start;
  animatingContent = true;
  transitionTo(*aim, transition, kContentAnimation);
}

void PageController::snapTo(double position) {
  if (setup.snapSound) QVAudio->playSound(*setup.snapSound);
  stopAnimation();  // first, as one that brings it to rest ends that
  letGo();
  snappingContent = true;
  moveToPosition({.pos = position,
                  .onComplete =
                      [this, position] {
                        snappingContent = false;
                        toPos.reset();
                        showAt(position);
                      },
                  .onCancel = [this] { snappingContent = false; },
                  .transitionParams = {.transition = Easing::kInOutSine}});
}

// --- the pages ------------------------------------------------------------------------------------------------------

Point PageController::middleOfPage(std::size_t index) const {
  const PageBuilder* builder = model->builder(index);
  check(builder, "there is no page " + std::to_string(index));
  return model->getTargetPositionForBuilder(*builder);
}

Point PageController::startOfPage(std::size_t index) const {
  Point position = middleOfPage(index);
  position.*axis.coordinate -= model->builder(index)->scrollSize.*axis.coordinate / 2;
  return position;
}

std::size_t PageController::clampedIndex(std::size_t index) const {
  return std::max<std::size_t>(std::min(index, model->builders().size()), 1);
}

void PageController::transitionAllPagesToTargetPosition(const PageTransitionParams& params) {
  std::vector<Ref<PageBuilder>> builders = model->builders();
  if (params.invertedOrder) std::ranges::reverse(builders);
  double delay = 0;
  for (const Ref<PageBuilder>& builder : builders) {
    const Ref<DisplayObject> page = builder->page.lock();
    const Point target = model->getTargetPositionForBuilder(*builder);
    if (!page || params.ignoreBuilders.contains(builder.get())) continue;
    cancelTransition(builder->wayThere);  // it may have started for another place, or be about to
    if (Point{page->x, page->y} == target) continue;
    page->toFront();
    builder->wayThere = transitionTo(*page, {.x = target.x,
                                             .y = target.y,
                                             .time = params.transitionTime,
                                             .delay = delay,
                                             .transition = Easing::kOutQuad,
                                             .onStart = params.onStartPageTransition,
                                             .onComplete = params.onCompletePageTransition});
    delay += params.delayStep;
  }
  if (params.onComplete) startTimer(delay + params.transitionTime, [done = params.onComplete] { done(); });
}

void PageController::removePages(const std::vector<Ref<PageBuilder>>& builders, PageTransitionParams params,
                                 std::optional<double> x, std::optional<double> y) {
  for (const Ref<PageBuilder>& builder : builders) {
    if (model->builder(builder->mosaicPageIndex) == builder.get()) model->removeBuilder(builder->mosaicPageIndex);
  }
  for (const Ref<PageBuilder>& builder : model->loadVisiblePages()) {
    if (x) builder->page->x = *x;
    if (y) builder->page->y = *y;
  }
  params.onComplete = [this, done = params.onComplete] {
    model->unloadInvisiblePages();
    done();
  };
  transitionAllPagesToTargetPosition(params);
}
