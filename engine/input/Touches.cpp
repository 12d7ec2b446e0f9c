#include "Touches.h"

#include <algorithm>

#include "Application.h"
#include "Clock.h"
#include "Group.h"
#include "NativeInterface.h"

namespace {

/// Where a finger is that was taken away: a button must not mistake it for a release.
constexpr Point kFarOff{-10000, -10000};

/// `time` is when the system saw it, which is never later than the frame.
TouchEvent touchOf(TouchId id, TouchPhase phase, Point start, Point place, double time) {
  TouchEvent event(phase, place, id);
  event.xStart = start.x;
  event.yStart = start.y;
  event.time = std::min(time, app().clock.now());
  return event;
}

}  // namespace

Touches::Touches() = default;
Touches::~Touches() = default;

// --- what the system reports ---------------------------------------------------------------------------------------

void Touches::feed(TouchPhase phase, Point place, TouchId id, std::optional<double> time) {
  if (app().isSuspended()) return;
  const bool isFirst = phase == TouchPhase::kBegan,
             isLast = phase == TouchPhase::kEnded || phase == TouchPhase::kCancelled;
  const bool isDown = fingers.contains(id);
  if (isFirst && !isDown && !fingers.empty() && !isMultitouch) return;
  if (!isFirst && !isDown) return;  // it was taken away, or never counted

  const bool isTaken = app().native.takeTouch(phase, place);
  if (isFirst) fingers.insert_or_assign(id, Finger{place, place, isTaken, weakObjectsAt(place)});
  Finger& finger = fingers.at(id);
  finger.last = place;
  if (isTaken && !finger.isTaken) return cancel(id);
  if (finger.isTaken) {
    if (isLast) fingers.erase(id);
    return;
  }

  TouchEvent event = touchOf(id, phase, finger.start, place, time.value_or(app().clock.now()));
  if (!isLast) return sendTouch(event, place);
  const WeakObjects startedOn = std::move(finger.startedOn);
  fingers.erase(id);  // first, as a listener may take all fingers away
  sendTouch(event, place);
  if (phase == TouchPhase::kEnded) sendTap(place, startedOn);
  focuses.erase(id);
}

void Touches::cancel(TouchId id) {
  const auto node = fingers.extract(id);
  if (node.empty() || node.mapped().isTaken) return;
  TouchEvent event = touchOf(id, TouchPhase::kCancelled, node.mapped().start, kFarOff, app().clock.now());
  sendTouch(event, node.mapped().last);
  focuses.erase(id);
}

void Touches::cancelAll() {
  while (!fingers.empty()) cancel(fingers.begin()->first);
}

void Touches::cancelIn(const DisplayObject& group) {
  std::vector<TouchId> followed;
  for (const auto& [id, holder] : focuses) {
    if (holder && holder->isWithin(group)) followed.push_back(id);
  }
  for (const TouchId id : followed) cancel(id);
}

// --- focus ---------------------------------------------------------------------------------------------------------

void Touches::setFocus(DisplayObject& holder, std::optional<TouchId> finger) {
  (finger ? focuses[*finger] : focusOfAll) = Weak<DisplayObject>(&holder);
}

void Touches::releaseFocus(std::optional<TouchId> finger) {
  if (finger) {
    focuses.erase(*finger);
  } else {
    focuses.clear();
    focusOfAll = {};
  }
}

void Touches::releaseFocusOf(const DisplayObject& holder) {
  std::erase_if(focuses, [&](const auto& focus) { return focus.second == &holder; });
  if (focusOfAll == &holder) focusOfAll = {};
}

Ref<DisplayObject> Touches::holderOf(TouchId id) const {
  const auto found = focuses.find(id);
  for (const Weak<DisplayObject>* focus : {&focusOfAll, found == focuses.end() ? nullptr : &found->second}) {
    if (focus && *focus && (*focus)->isOnStage()) return focus->lock();
  }
  return {};
}

/// A holder that has left the stage must not go on as if the finger were still on it.
void Touches::endLostFocus(const TouchEvent& event) {
  const auto focus = focuses.find(*event.id);
  if (focus == focuses.end() || !focus->second || focus->second->isOnStage()) return;
  const Ref<DisplayObject> holder = focus->second.lock();
  focuses.erase(focus);
  TouchEvent last = event;
  last.phase = TouchPhase::kCancelled;
  last.x = kFarOff.x;
  last.y = kFarOff.y;
  dispatchTouch(*holder, last);
}

// --- on to the objects ---------------------------------------------------------------------------------------------

std::vector<DisplayObject*> Touches::objectsAt(Point place) const {
  std::vector<DisplayObject*> found;
  app().stage.findAt(place, found);
  return found;
}

bool Touches::isOn(const DisplayObject& object, Point place) const {
  return std::ranges::any_of(objectsAt(place), [&](const DisplayObject* found) { return found->isWithin(object); });
}

Touches::WeakObjects Touches::weakObjectsAt(Point place) const {
  WeakObjects found;
  for (DisplayObject* object : objectsAt(place)) found.emplace_back(object);
  return found;
}

void Touches::sendTouch(TouchEvent& event, Point place) {
  endLostFocus(event);
  Objects objects;
  if (const Ref<DisplayObject> holder = holderOf(*event.id)) {
    objects.push_back(holder);
  } else {
    for (DisplayObject* object : objectsAt(place)) objects.emplace_back(object);
  }
  if (deliver(event, objects, !objects.empty() && focusOfAll == objects.front().get())) return;
  event.target = nullptr;
  app().events.dispatch(event);
}

void Touches::sendTap(Point place, const WeakObjects& startedOn) {
  TapEvent event(place);
  if (focusOfAll && focusOfAll->isOnStage()) {
    deliver(event, {focusOfAll.lock()}, true);
    return;
  }
  Objects objects;
  for (DisplayObject* object : objectsAt(place)) {
    if (std::find(startedOn.begin(), startedOn.end(), object) != startedOn.end()) objects.emplace_back(object);
  }
  deliver(event, objects, false);
}

template <class E>
bool Touches::deliver(E& event, const Objects& objects, bool isAboveLocks) {
  const std::string name = event.name;
  Objects groups;  // that have been asked
  for (const Ref<DisplayObject>& hit : objects) {
    if (!hit->isOnStage()) continue;  // an earlier listener took it away
    if (areScenesLocked && !isAboveLocks && hit->isWithin(*app().stage.scenes)) return true;
    for (Ref<DisplayObject> object = hit; object;) {
      const Ref<DisplayObject> group(object->parent());
      event.name = name;  // a listener may have changed it to send the event on
      event.target = object.get();
      if (object->dispatch(event).holds()) return true;
      if (std::ranges::find(groups, group) != groups.end()) break;  // and so have the groups around it
      groups.push_back(group);
      object = group;
    }
  }
  return false;
}

Value dispatchTouch(DisplayObject& target, TouchEvent& event) {
  const Ref<DisplayObject> alive(&target);
  event.target = &target;
  return target.dispatch(event);
}
