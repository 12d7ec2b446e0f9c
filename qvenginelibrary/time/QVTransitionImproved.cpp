#include "QVTransitionImproved.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "Application.h"
#include "Clock.h"
#include "Console.h"
#include "Group.h"
#include "Physics.h"

namespace {

/// A number of a target that can be moved.
template <class Target, class Params>
struct Property {
  std::optional<double> Params::*wanted;
  double (*read)(const Target& target);
  void (*write)(Target& target, double value);
  bool (*isThere)(const Target& target) = [](const Target&) { return true; };
};

template <double DisplayObject::*Number>
constexpr Property<DisplayObject, TweenParams> plain(std::optional<double> TweenParams::*wanted) {
  return {wanted, [](const DisplayObject& object) { return object.*Number; },
          [](DisplayObject& object, double value) { object.*Number = value; }};
}

template <double Mask::*Number>
constexpr Property<DisplayObject, TweenParams> ofMask(std::optional<double> TweenParams::*wanted) {
  return {wanted, [](const DisplayObject& object) { return static_cast<const Group&>(object).mask.*Number; },
          [](DisplayObject& object, double value) { static_cast<Group&>(object).mask.*Number = value; },
          [](const DisplayObject& object) { return dynamic_cast<const Group*>(&object) != nullptr; }};
}

template <double Point::*Number>
constexpr Property<DisplayObject, TweenParams> ofSpeed(std::optional<double> TweenParams::*wanted) {
  return {wanted, [](const DisplayObject& object) { return object.body->linearVelocity().*Number; },
          [](DisplayObject& object, double value) {
            if (!object.body) return;
            Point speed = object.body->linearVelocity();
            speed.*Number = value;
            object.body->setLinearVelocity(speed);
          },
          [](const DisplayObject& object) { return object.body != nullptr; }};
}

template <double Point::*Number>
constexpr Property<TouchJoint, JointTweenParams> ofTarget(std::optional<double> JointTweenParams::*wanted) {
  return {wanted, [](const TouchJoint& joint) { return joint.target().*Number; },
          [](TouchJoint& joint, double value) {
            Point target = joint.target();
            target.*Number = value;
            joint.setTarget(target);
          }};
}

// They are read and written in this order.
constexpr Property<DisplayObject, TweenParams> kProperties[] = {
    plain<&DisplayObject::x>(&TweenParams::x),
    plain<&DisplayObject::y>(&TweenParams::y),
    {&TweenParams::width, [](const DisplayObject& object) { return object.width(); },
     [](DisplayObject& object, double width) { object.setWidth(width); }},
    {&TweenParams::height, [](const DisplayObject& object) { return object.height(); },
     [](DisplayObject& object, double height) { object.setHeight(height); }},
    plain<&DisplayObject::xScale>(&TweenParams::xScale),
    plain<&DisplayObject::yScale>(&TweenParams::yScale),
    plain<&DisplayObject::alpha>(&TweenParams::alpha),
    plain<&DisplayObject::rotation>(&TweenParams::rotation),
    ofMask<&Mask::x>(&TweenParams::maskX),
    ofMask<&Mask::y>(&TweenParams::maskY),
    ofMask<&Mask::xScale>(&TweenParams::maskScaleX),
    ofMask<&Mask::yScale>(&TweenParams::maskScaleY),
    ofMask<&Mask::rotation>(&TweenParams::maskRotation),
    ofSpeed<&Point::x>(&TweenParams::vx),
    ofSpeed<&Point::y>(&TweenParams::vy),
};
constexpr Property<TouchJoint, JointTweenParams> kJointProperties[] = {
    ofTarget<&Point::x>(&JointTweenParams::targetX),
    ofTarget<&Point::y>(&JointTweenParams::targetY),
};
constexpr std::span<const Property<DisplayObject, TweenParams>> propertiesOf(const DisplayObject&) {
  return kProperties;
}
constexpr std::span<const Property<TouchJoint, JointTweenParams>> propertiesOf(const TouchJoint&) {
  return kJointProperties;
}

bool isPresent(const DisplayObject& object) { return !object.isDestroyed(); }
bool isPresent(const TouchJoint& joint) { return !joint.isRemoved(); }
/// The same at a glance: a destroyed object has lost its place, which is about to be read anyway.
bool hasPlace(const DisplayObject& object) { return !std::isnan(object.x); }
bool hasPlace(const TouchJoint& joint) { return isPresent(joint); }
/// Whether the owner of a tween is its target, or lies in it.
bool isIn(const Ref<Counted>& owner, const DisplayObject& target) {
  const Ref<DisplayObject> shown = owner.as<DisplayObject>();
  const DisplayObject* part = shown.get();
  while (part && part != &target) part = part->parent();
  return part != nullptr;
}
bool isIn(const Ref<Counted>&, const TouchJoint&) { return false; }
bool isOnDisplay(const DisplayObject& object) { return object.parent() != nullptr; }
bool isOnDisplay(const TouchJoint&) { return false; }
void moveTo(DisplayObject& object, Point place) { object.x = place.x, object.y = place.y; }
void moveTo(TouchJoint& joint, Point place) { joint.setTarget(place); }

}  // namespace

class TweenEngine::Running : public Tween {
 public:
  void pause() final { pace = Pace::kPaused; }
  void resume() final {
    if (pace == Pace::kPaused) pace = Pace::kResumed;
  }
  bool hasEnded() const final { return isEnded; }
  void endSilently() final { isEnded = true; }
  /// Moves it on to the frame's time.
  virtual void advance(double now) = 0;
  /// Lets go of its callbacks and its target, once none of them can be running.
  virtual void clear() = 0;
  virtual bool keeps(const Counted& object) const = 0;

 protected:
  enum class Pace : char { kRuns, kPaused, kResumed };  // the last until the next frame
  Pace pace = Pace::kRuns;
  bool isEnded = false;
};

template <class Target, class Params>
class TweenEngine::RunningOf final : public TweenEngine::Running {
 public:
  RunningOf(const TweenEngine& home, Target& moved, const Params& params)
      : loopCount(params.loopCount),
        prevTime(app().clock.now()),
        run(-params.delay),
        time(params.time),
        curve(params.transition.plain()),
        kept(&moved),
        engine(home),
        target(&moved),
        transition(params.transition),
        transitionBounce(params.transitionBounce.value_or(params.transition.mirror())),
        loopDirection(params.loopDirection) {
    std::vector<Move> moves;
    for (const auto& property : propertiesOf(moved)) {
      const std::optional<double>& wanted = params.*property.wanted;
      if (!wanted || !property.isThere(moved)) continue;
      const double start = property.read(moved);
      const double end = params.delta ? start + *wanted : *wanted;
      moves.push_back({property.write, start, end - start, end});
    }
    if (!moves.empty()) first = moves.front();
    const bool isPlain = transition.plain() && transitionBounce.plain() && !hasListenersOrPath(params);
    if (moves.size() <= 1 && isPlain) return;
    extras = std::make_unique<Extras>(params, std::move(moves), std::vector<bool>(params.onFrac.size()));
    if (params.delta) extras->params.parametrizedCurve.reset();
  }

  void cancel() override {
    const Ref<Target> moved = target.lock();
    if (moved) {
      end(*moved, false);
    } else {
      isEnded = true;
    }
  }

  void advance(double now) override {
    const double passed = now - std::exchange(prevTime, now);
    if (pace != Pace::kPaused) run += passed * timeScale;
    // Most tweens in most frames move one property by a known curve, and have nobody to tell.
    if (!extras && pace == Pace::kRuns && kept && hasPlace(*kept) && run > 0 && run < time) {
      first.write(*kept, curve(run, time, first.start, first.change));
    } else {
      advanceWithCare();
    }
  }

  void clear() override {
    kept = {};
    extras = {};
  }
  bool keeps(const Counted& object) const override { return kept.get() == &object; }

 private:
  struct Move {
    void (*write)(Target& target, double value) = [](Target&, double) {};
    double start = 0, change = 0, end = 0;

    void turn() {
      std::swap(start, end);
      change = end - start;
    }
  };
  /// What only some tweens have: several properties, a path, a curve of their own, somebody to tell.
  struct Extras {
    Params params;
    std::vector<Move> moves;  ///< all of them, the first one too
    std::vector<bool> toldMarks;
  };
  static bool hasListenersOrPath(const Params& params) {
    return params.onStart || params.onLoop || params.onStop || params.onComplete || params.onCancel ||
           !params.onFrac.empty() || params.parametrizedCurve;
  }

  // The target is kept, so that callbacks still get it when everybody else has let go. Only what the tween belongs to
  // must be able to end: it is not kept for ever while it is off the display.

  void letOwnerGo(Target& moved) {
    const bool isLetGo = !isOnDisplay(moved) && isIn(owner.lock(), moved);
    kept = Ref<Target>(isLetGo ? nullptr : &moved);
  }
  /// Whether only tweens hold the target any more; the caller holds it once.
  bool isForsaken(const Target& moved) const {
    return kept && !isOnDisplay(moved) && !kept.isShared(engine.tweensThatKeep(moved) + 1);
  }
  void endWithoutTarget(Target& moved) {
    app().console.print("Transition Warning: Object Missing. Cancelling transition.");
    end(moved, false);
  }

  void advanceWithCare() {
    const Ref<Counted> alive = owner.lock();
    const Ref<Target> moved = kept ? kept : target.lock();
    if (!moved) return endSilently();
    if (pace == Pace::kPaused) return letOwnerGo(*moved);
    const bool wasPaused = std::exchange(pace, Pace::kRuns) == Pace::kResumed;
    if (!isPresent(*moved) || (wasPaused && isForsaken(*moved))) return endWithoutTarget(*moved);
    if (run <= 0) return;
    if (!hasStarted) {
      hasStarted = true;
      tell(&Params::onStart, *moved);
      if (!goesOnWith(*moved)) return;
    }
    if (run < time) {
      step(*moved);
    } else if (loopCount == 0) {
      complete(*moved);
    } else {
      loop(*moved);
    }
  }

  bool goesOnWith(const Target& moved) const { return !isEnded && isPresent(moved); }

  void tell(Callback<Target&> Params::*listener, Target& moved) const {
    if (extras) app().guard([&] { (extras->params.*listener)(moved); });
  }
  void tellMarks(Target& moved, double reached) {
    for (std::size_t i = 0; i < extras->toldMarks.size() && !isEnded; ++i) {
      const ProgressMark<Target>& mark = extras->params.onFrac[i];
      if (extras->toldMarks[i] || mark.fraction > reached) continue;
      extras->toldMarks[i] = true;
      app().guard([&] { mark.listener(moved, mark.fraction); });
    }
  }

  void step(Target& moved) {
    if (!extras) return first.write(moved, transition(run, time, first.start, first.change));
    tellMarks(moved, run / time);
    if (!goesOnWith(moved)) return;
    for (const Move& move : extras->moves) move.write(moved, transition(run, time, move.start, move.change));
    follow(moved, run);
  }

  void follow(Target& moved, double passed) {
    const std::optional<ParametrizedCurve>& path = extras->params.parametrizedCurve;
    if (!path) return;
    app().guard([&] {
      const Point place = path->curve(path->startT + passed);
      if (goesOnWith(moved)) moveTo(moved, place);
    });
  }

  void loop(Target& moved) {
    if (loopCount > 0) --loopCount;
    if (extras) tellMarks(moved, 1);
    if (isEnded) return;
    if (loopDirection == LoopDirection::kBounce) revert();
    run = 0;
    if (extras) extras->toldMarks.assign(extras->toldMarks.size(), false);
    tell(&Params::onLoop, moved);
    letOwnerGo(moved);
    if (!isEnded && isForsaken(moved)) endWithoutTarget(moved);
  }

  void revert() {
    std::swap(transition, transitionBounce);
    curve = transition.plain();
    first.turn();
    if (!extras) return;
    for (Move& move : extras->moves) move.turn();
    for (ProgressMark<Target>& mark : extras->params.onFrac) mark.fraction = 1 - mark.fraction;
  }

  void complete(Target& moved) {
    if (extras) {
      for (const Move& move : extras->moves) move.write(moved, move.end);
      follow(moved, time);
      tellMarks(moved, 1);
      if (isEnded) return;
    } else {
      first.write(moved, first.end);
    }
    end(moved, true);
    tell(&Params::onComplete, moved);
  }

  void end(Target& moved, bool isCompletion) {
    if (std::exchange(isEnded, true)) return;
    const Ref<Counted> alive(this), ownerAlive = owner.lock();
    tell(&Params::onStop, moved);
    if (!isCompletion) tell(&Params::onCancel, moved);
  }

  // What every frame reads stands first and close together.
  bool hasStarted = false;
  int loopCount;
  double prevTime;
  double run;  // milliseconds into the current run; below 0 until the delay is over
  double time;
  Easing::Curve curve;  // that of `transition`
  Ref<Target> kept;
  Move first;
  std::unique_ptr<Extras> extras;

  const TweenEngine& engine;
  Weak<Target> target;
  Easing transition, transitionBounce;
  LoopDirection loopDirection;
};

TweenEngine::TweenEngine() { app().events.addListener("frame", *this, &TweenEngine::update); }

TweenEngine::~TweenEngine() {
  // Objects that hold their own tweens would otherwise be kept by them for ever.
  for (const Ref<Running>& tween : std::exchange(transitionStack, {})) {
    tween->endSilently();
    tween->clear();
  }
}

namespace {

/// Sets the given values, and answers what leads back to the earlier ones.
template <class Target, class Params>
Params reversed(Target& target, Params params) {
  for (const auto& property : propertiesOf(target)) {
    std::optional<double>& wanted = params.*property.wanted;
    if (!wanted || !property.isThere(target)) continue;
    const double current = property.read(target);
    property.write(target, params.delta ? current + *wanted : *wanted);
    wanted = params.delta ? -*wanted : current;
  }
  return params;
}

}  // namespace

Ref<Tween> TweenEngine::to(DisplayObject& target, const TweenParams& params) {
  return transitionStack.emplace_back(make<RunningOf<DisplayObject, TweenParams>>(*this, target, params));
}
Ref<Tween> TweenEngine::to(TouchJoint& target, const JointTweenParams& params) {
  return transitionStack.emplace_back(make<RunningOf<TouchJoint, JointTweenParams>>(*this, target, params));
}
Ref<Tween> TweenEngine::from(DisplayObject& target, const TweenParams& params) {
  return to(target, reversed(target, params));
}
Ref<Tween> TweenEngine::from(TouchJoint& target, const JointTweenParams& params) {
  return to(target, reversed(target, params));
}

void TweenEngine::cancel(const Ref<Tween>& tween) const {
  if (tween) tween->cancel();
}
void TweenEngine::pause(const Ref<Tween>& tween) const {
  if (tween) tween->pause();
}
void TweenEngine::resume(const Ref<Tween>& tween) const {
  if (tween) tween->resume();
}

int TweenEngine::tweensThatKeep(const Counted& target) const {
  const auto isKeeping = [&](const Ref<Running>& tween) { return tween && tween->keeps(target); };
  return static_cast<int>(std::ranges::count_if(transitionStack, isKeeping));
}

std::vector<Ref<TweenEngine::Running>> TweenEngine::newestFirst() const {
  return {transitionStack.rbegin(), transitionStack.rend()};
}
void TweenEngine::pauseAll() {
  for (const Ref<Running>& tween : newestFirst()) tween->pause();
}
void TweenEngine::resumeAll() {
  for (const Ref<Running>& tween : newestFirst()) tween->resume();
}
void TweenEngine::cancelAll() {
  for (const Ref<Running>& tween : newestFirst()) tween->cancel();
}

void TweenEngine::update(const FrameEvent& frame) {
  Application& application = app();
  bool hasEnded = false;
  const std::size_t count = transitionStack.size();  // those that start meanwhile begin with the next frame
  for (std::size_t i = 0; i < count; ++i) {
    Running& tween = *transitionStack[i];
    if (tween.hasEnded()) {
      hasEnded = true;
    } else {
      application.guard([&] { tween.advance(frame.time); });
    }
  }
  if (hasEnded) removeEnded();
}

void TweenEngine::removeEnded() {
  // Letting go of their callbacks may end other objects, which may start new tweens.
  auto free = transitionStack.begin();
  for (Ref<Running>& tween : transitionStack) {
    if (tween->hasEnded()) {
      leaving.push_back(std::move(tween));
    } else {
      *free++ = std::move(tween);
    }
  }
  transitionStack.erase(free, transitionStack.end());
  for (const Ref<Running>& tween : leaving) tween->clear();
  leaving.clear();
}
