#include "QVMapScroll.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "Clock.h"
#include "QVUtil.h"

namespace {

constexpr double kFlingTime = 250;    // milliseconds; a finger that stays longer throws nothing
constexpr double kSlowest = 0.25;     // units per millisecond
constexpr double kSensitivity = 1.1;  // how much the square of a distance has to change
constexpr double kZoomStep = 0.05;
constexpr int kFocusFrames = 25;
constexpr double kSmallestMove = 0.000001;

/// Where a finger is that was taken away: a button must not mistake it for a release.
constexpr Point kFarOff{-10000, -10000};

double squaredDistance(Point a, Point b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); }

/// As much of a step as leaves the window filled. Content that fits into it stays where it is.
double allowedStep(double step, const Bounds& box, const Bounds& window, const ScrollAxis& axis) {
  const double before = window.*axis.start - box.*axis.start, after = window.*axis.end - box.*axis.end;
  if (step == 0 || (before <= 0 && after >= 0)) return 0;
  return step > 0 ? std::min(step, before) : std::max(step, after);
}

/// The way to where the content fills the window, or to its middle when it is too small for that.
double wayIntoWindow(const Bounds& box, const Bounds& window, const ScrollAxis& axis) {
  const double before = window.*axis.start - box.*axis.start, after = window.*axis.end - box.*axis.end;
  if (after >= before) return (before + after) / 2;
  return before < 0 ? before : std::max(after, 0.0);
}

}  // namespace

QVMapScroll::QVMapScroll(Ref<Group> scrolled, const Params& settings)
    : map(std::move(scrolled)),
      barGroup(make<MapScrollBars>(settings.customBarParams, settings.borders)),
      params(settings),
      content(map->localBounds()),
      view(insert(make<LivingGroup>())) {
  if (const auto& [file, centreX, centreY] = params.maskParams; !file.empty()) {
    view->mask = {.picture = MaskPicture::load(file), .x = centreX, .y = centreY};
    check(view->mask.picture != nullptr, "there is no mask " + file + " for a map");
  }
  const Point middle = params.borders.centre();
  const auto hitArea = make<Rect>(middle.x, middle.y, params.borders.width(), params.borders.height());
  view->insert(map);
  view->insert(params.useOverlay ? 2 : 1, hitArea);
  hitArea->isVisible = false;
  hitArea->isHitTestable = true;
  view->addListener("touch", *this, &QVMapScroll::touch);

  insert(barGroup);
  barGroup->follow(contentBox());
  for (const MapScrollBars::Bar* bar : {&barGroup->bottom, &barGroup->side}) {
    bar->slider->addListener("touch", *this, [this, bar](const TouchEvent& event) { return dragSlider(event, *bar); });
  }
}

Ref<QVMapScroll> addMapScrolling(const Ref<Group>& map, const QVMapScroll::Params& params) {
  const Ref<Group> parent(map->parent());
  auto scroller = make<QVMapScroll>(map, params);
  if (const auto living = parent.as<LivingGroup>()) {
    living->insert(scroller);
  } else if (parent) {
    parent->insert(scroller);
    scroller->gameObject_start();
  }
  return scroller;
}

void QVMapScroll::onStart() { app().events.addListener("frame", *this, &QVMapScroll::enterFrame); }

void QVMapScroll::onStop() {
  app().events.removeListener("frame", *this, &QVMapScroll::enterFrame);
  focus.reset();
  letGo();
}

/// Ends what fingers do, and have done.
void QVMapScroll::letGo() {
  fling.reset();
  resetMapScrollTouches();
}

// --- where the map is -----------------------------------------------------------------------------------------------

/// Answers false when there is no map any more.
bool QVMapScroll::move(Point step) {
  if (map->isDestroyed()) return false;
  const Bounds box = contentBox();
  map->translate(allowedStep(step.x, box, params.borders, kScrollAcross),
                 allowedStep(step.y, box, params.borders, kScrollDown));
  barGroup->follow(contentBox());
  barGroup->wake();
  return true;
}

double QVMapScroll::getMaxZoomOut() const {
  const Bounds box = contentBox();
  const double across = params.borders.width() / box.width(), down = params.borders.height() / box.height();
  return params.limitByLargerSide ? std::min(across, down) : std::max(across, down);
}

void QVMapScroll::zoom(double scale) {
  if (map->isDestroyed()) return;
  const Point middle = params.borders.centre(), kept = map->transform().inverse().apply(middle);
  const double smallest = getMaxZoomOut();
  for (double DisplayObject::*axis : {&DisplayObject::xScale, &DisplayObject::yScale}) {
    double& current = (*map).*axis;
    current = std::min(std::max({current * scale, current * smallest, params.min}), params.max);
  }
  const Point moved = map->transform().apply(kept);
  map->translate(middle.x - moved.x, middle.y - moved.y);
  const Bounds box = contentBox();
  map->translate(wayIntoWindow(box, params.borders, kScrollAcross), wayIntoWindow(box, params.borders, kScrollDown));
  barGroup->follow(contentBox());
  barGroup->wake();
}

/// Of a point of the map to the middle of the window.
Point QVMapScroll::wayToMiddle(Point onMap) const {
  const Point middle = params.borders.centre(), place = map->transform().apply(onMap);
  return {middle.x - place.x, middle.y - place.y};
}

void QVMapScroll::focusOnPoint(double x, double y, Callback<FocusResult> callback) {
  if (map->isDestroyed()) return;
  letGo();
  const Point place{x, y};
  const bool isThere = wayToMiddle(place) == Point{};
  const std::optional<Focus> replaced = std::exchange(
      focus, Focus{.place = place, .framesLeft = isThere ? 1 : kFocusFrames, .callback = std::move(callback)});
  if (replaced) app().guard([&] { replaced->callback({.cancelled = true}); });
}

// --- under fingers --------------------------------------------------------------------------------------------------

void QVMapScroll::disableMapControl() {
  mapControl = false;
  resetMapScrollTouches();
}

void QVMapScroll::resetMapScrollTouches() {
  fingers.clear();
  gestureStart.reset();
  pinchReference.reset();
  grips.clear();
  pendingMove = {};
  app().touches.releaseFocusOf(*view);
  takeBack();
}

bool QVMapScroll::touch(TouchEvent& event) {
  if (!mapControl || focus || !event.id || gameObject_state() == GameObjectState::kStateDead) return false;
  const bool isKnown = fingers.contains(*event.id);
  if (!isKnown && !params.borders.contains(contentToLocal({event.x, event.y}))) return false;
  if (event.phase == TouchPhase::kEnded || event.phase == TouchPhase::kCancelled) {
    release(event);
  } else if (event.phase == TouchPhase::kBegan || !isKnown) {  // it may have begun elsewhere
    begin(event);
  } else {
    follow(event);
  }
  return true;
}

void QVMapScroll::begin(TouchEvent& event) {
  takeBack();  // two fingers zoom, whatever the first one is on
  fling.reset();
  pinchReference.reset();
  gestureStart.reset();
  const Point place{event.x, event.y};
  if (fingers.empty()) gestureStart = {.place = place, .time = event.time};
  fingers[*event.id] = place;
  app().touches.setFocus(*view, *event.id);
  if (params.useOverlay && fingers.size() == 1 && event.phase == TouchPhase::kBegan) lend(event);
}

/// Offers a finger to what is under it on the map.
void QVMapScroll::lend(TouchEvent& event) {
  const TouchId finger = *event.id;
  std::vector<DisplayObject*> found;
  map->findAt(view->contentToLocal({event.x, event.y}), found);
  for (const Ref<DisplayObject>& hit : std::vector<Ref<DisplayObject>>(found.begin(), found.end())) {
    for (Ref<DisplayObject> object = hit; object && object != map; object = Ref<DisplayObject>(object->parent())) {
      if (!dispatchTouch(*object, event).holds()) continue;
      if (!fingers.contains(finger)) return;  // it has ended the touch
      lent = {.finger = finger, .holder = object};
      return app().touches.setFocus(*view, finger);
    }
  }
}

void QVMapScroll::takeBack() {
  const std::optional<Lent> ended = std::exchange(lent, std::nullopt);
  if (!ended) return;
  TouchEvent cancelled(TouchPhase::kCancelled, kFarOff, ended->finger);
  dispatchTouch(*ended->holder, cancelled);
}

void QVMapScroll::follow(TouchEvent& event) {
  const Point place{event.x, event.y}, before = std::exchange(fingers[*event.id], place);
  if (lent && isOutOfBoundsForScroll(event)) return takeBack();
  if (lent) {
    const Ref<DisplayObject> holder = lent->holder;
    dispatchTouch(*holder, event);
  } else if (fingers.size() > 1) {
    if (zoomEnabled) pinch();
  } else {
    pendingMove = {pendingMove.x + place.x - before.x, pendingMove.y + place.y - before.y};
  }
}

void QVMapScroll::release(TouchEvent& event) {
  fingers.erase(*event.id);
  pinchReference.reset();
  const std::optional<Moment> start = std::exchange(gestureStart, std::nullopt);
  if (const std::optional<Lent> tapped = std::exchange(lent, std::nullopt)) {
    dispatchTouch(*tapped->holder, event);
    return;
  }
  const double elapsed = start ? event.time - start->time : 0;
  if (event.phase != TouchPhase::kEnded || elapsed <= 0 || elapsed >= kFlingTime) return;
  fling = {.x = {.slowest = kSlowest, .speed = (event.x - start->place.x) / elapsed},
           .y = {.slowest = kSlowest, .speed = (event.y - start->place.y) / elapsed}};
}

void QVMapScroll::pinch() {
  const double distance = squaredDistance(fingers.begin()->second, std::next(fingers.begin())->second);
  if (!pinchReference) pinchReference = distance;
  const bool isWider = distance > *pinchReference * kSensitivity;
  if (!isWider && distance * kSensitivity >= *pinchReference) return;
  pinchReference = distance;
  zoom(isWider ? 1 + kZoomStep : 1 - kZoomStep);
}

/// The map moves by as much as leaves the slider under the finger.
bool QVMapScroll::dragSlider(const TouchEvent& event, const MapScrollBars::Bar& bar) {
  if (!barControl || focus || !event.id) return false;
  const auto& [place, finger, coordinate, start, end] = bar.axis;
  if (event.phase == TouchPhase::kBegan) {
    fling.reset();
    grips[*event.id] = event.*finger;
    app().touches.setFocus(*bar.slider, *event.id);
  } else if (event.phase != TouchPhase::kMoved) {
    grips.erase(*event.id);
  } else if (const auto grip = grips.find(*event.id); grip != grips.end()) {
    const Bounds box = contentBox();
    const double proportion = (params.borders.*end - params.borders.*start) / (box.*end - box.*start);
    Point step;
    step.*coordinate = -(event.*finger - std::exchange(grip->second, event.*finger)) / proportion;
    move(step);
  }
  return true;
}

// --- every frame ----------------------------------------------------------------------------------------------------

void QVMapScroll::enterFrame(const FrameEvent& frame) {
  const Point step = std::exchange(pendingMove, Point{});
  if (std::abs(step.x) + std::abs(step.y) > kSmallestMove) move(step);
  if (fling) glide(frame.time);
  if (focus) approach();
}

void QVMapScroll::glide(double now) {
  const std::optional<double> before = std::exchange(fling->lastFrame, now);
  if (!before) return;
  auto& [x, y, lastFrame] = *fling;
  const double elapsed = now - *before;
  const bool isThere = move({x.speed * elapsed, y.speed * elapsed});
  x.slowDown();
  y.slowDown();
  if (!isThere || (x.isOver() && y.isOver())) fling.reset();
}

void QVMapScroll::approach() {
  const Point way = wayToMiddle(focus->place);  // anew each time: the map may be zoomed meanwhile
  if (!move({way.x / focus->framesLeft, way.y / focus->framesLeft})) return focus.reset();
  if (--focus->framesLeft > 0) return;
  const Focus ended = *std::exchange(focus, std::nullopt);
  ended.callback({});
}
