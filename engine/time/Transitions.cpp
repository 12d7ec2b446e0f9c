/*
 * Moves properties of display objects from one set of values to another, frame by frame. `to`,
 * `from` and `dissolve` create `Running` objects, which `update` advances and drops once they have
 * ended. Each goes through a delay, an aim that fixes its start and end values, the writes along
 * the curve, and completion. Callbacks may pause, cancel or start transitions, so the state is
 * checked again after `onStart`, and ending comes before `onComplete` and `onCancel`.
 */
#include "Transitions.h"

#include <algorithm>
#include <array>

#include "Application.h"
#include "Clock.h"
#include "DisplayObject.h"

namespace {

struct Property {
  std::optional<double> TransitionParams::*wanted;
  double (*read)(const DisplayObject&);
  void (*write)(DisplayObject&, double);
};

template <double DisplayObject::*kField>
constexpr Property field(std::optional<double> TransitionParams::*wanted) {
  return {wanted, [](const DisplayObject& object) { return object.*kField; },
          [](DisplayObject& object, double value) { object.*kField = value; }};
}

// The position in this table is also the index into `from` and `to` of a `Running`. A new property
// needs a line here and a field in `TransitionParams`.
constexpr std::array kProperties = {
    field<&DisplayObject::x>(&TransitionParams::x),
    field<&DisplayObject::y>(&TransitionParams::y),
    Property{&TransitionParams::width, [](const DisplayObject& object) { return object.width(); },
             [](DisplayObject& object, double value) { object.setWidth(value); }},
    Property{&TransitionParams::height, [](const DisplayObject& object) { return object.height(); },
             [](DisplayObject& object, double value) { object.setHeight(value); }},
    field<&DisplayObject::xScale>(&TransitionParams::xScale),
    field<&DisplayObject::yScale>(&TransitionParams::yScale),
    field<&DisplayObject::alpha>(&TransitionParams::alpha),
    field<&DisplayObject::rotation>(&TransitionParams::rotation),
};

}  // namespace

/// It waits for its delay, reads where the object stands, and moves it until the time is over.
struct Transitions::Running final : Transition {
  Running(DisplayObject& object, const TransitionParams& params)
      : target(&object),
        params(params),
        begin(app().clock.now() + params.delay),
        madeIn(app().clock.frame()),
        wasOnStage(object.isOnStage()) {}

  // Such a transition has its values set when it is created, but still enters the list, so that
  // its callbacks come with a later update.
  bool isImmediate() const { return params.delay <= 0 && params.time <= 0; }

  /// Moves from where the object stands to the wanted values.
  void aimTo(const DisplayObject& object) {
    isAimed = true;
    for (std::size_t i = 0; i < kProperties.size(); ++i) {
      const std::optional<double>& wanted = params.*kProperties[i].wanted;
      if (!wanted) continue;
      from[i] = kProperties[i].read(object);
      // With `delta`, an object at x = 100 and a wanted 20 goes to 120; without, to 20.
      to[i] = params.delta ? from[i] + *wanted : *wanted;
    }
  }
  /// Puts the object to the wanted values, and moves to where it stood.
  void aimFrom(DisplayObject& object) {
    // Aims forward first and then swaps the ends. As it is now aimed, `update` does not read the
    // object again after the delay. With `delta`, x = 100 and a wanted -50, the object jumps to 50
    // and moves back to 100.
    aimTo(object);
    std::swap(from, to);
    write(object, from);
  }

  void update(double now) {
    // Holds the owner until this call returns, even if a callback drops the last other reference
    // to it.
    const Ref<Counted> alive = owner.lock();
    const Ref<DisplayObject> object = target.lock();
    // Checked before the pause and the delay, so a transition whose object has left ends even
    // while it is paused or waiting.
    if (!object || hasLeft(*object)) return endSilently();
    if (isEnded || isPaused || now < begin || madeIn == app().clock.frame()) return;
    if (!isAimed) aimTo(*object);
    // Taken out of `params`, so it runs once, at the first update after the delay.
    if (const auto started = std::exchange(params.onStart, {})) app().guard([&] { started(*object); });
    if (isEnded || isPaused || hasLeft(*object)) return;
    if (!(now < begin + params.time)) return complete(*object);  // so does a time that is no number
    for (std::size_t i = 0; i < kProperties.size(); ++i) {
      if (!(params.*kProperties[i].wanted)) continue;
      // Elapsed time counts from `begin`, not from the first update. With a linear curve, alpha
      // going from 1 to 0 in 500 ms and a frame 100 ms after `begin`, this writes 0.8.
      kProperties[i].write(*object, params.transition(now - begin, params.time, from[i], to[i] - from[i]));
    }
  }

  void complete(DisplayObject& object) {
    // Writes the exact end values, since the last frame seldom falls on the end. An immediate
    // transition was written at its creation; writing again would undo what has changed the object
    // since.
    if (!isImmediate()) write(object, to);
    // Must be taken before `endSilently`, which clears it. As the transition has ended when the
    // callback runs, a cancel from within does nothing.
    const auto completed = std::exchange(params.onComplete, {});
    endSilently();
    app().guard([&] { completed(object); });
  }
  void write(DisplayObject& object, const std::array<double, kProperties.size()>& values) {
    if (object.isDestroyed()) return;
    for (std::size_t i = 0; i < kProperties.size(); ++i) {
      if (params.*kProperties[i].wanted) kProperties[i].write(object, values[i]);
    }
  }
  // Also notes when the object first appears on stage. One that has not been there yet may be
  // animated; one that was there and is gone counts as having left.
  bool hasLeft(const DisplayObject& object) {
    const bool isThere = object.isOnStage();
    wasOnStage = wasOnStage || isThere;
    return object.isDestroyed() || wasOnStage != isThere;
  }

  void cancel() override {
    const Ref<Counted> alive = owner.lock();
    const Ref<DisplayObject> object = target.lock();
    const auto cancelled = std::exchange(params.onCancel, {});
    if (isEnded) return;
    // The object stays where the last frame put it. `onCancel` is told only if the object still
    // exists and has not left.
    endSilently();
    if (object && !hasLeft(*object)) app().guard([&] { cancelled(*object); });
  }
  void pause() override {
    if (isEnded || isPaused) return;
    isPaused = true;
    pausedAt = app().clock.now();
  }
  void resume() override {
    if (isEnded || !isPaused) return;
    isPaused = false;
    // Shifts the beginning by the length of the pause, which serves the delay as well: with
    // `begin` at 1000, a pause from 900 to 1200 moves it to 1300, and 100 ms of delay remain.
    begin += app().clock.now() - pausedAt;
  }
  bool hasEnded() const override { return isEnded; }
  void endSilently() override {
    isEnded = true;
    params.onStart = params.onComplete = params.onCancel = {};
  }

  const Weak<DisplayObject> target;
  TransitionParams params;
  double begin;
  const std::uint64_t madeIn;
  bool wasOnStage;
  std::array<double, kProperties.size()> from{}, to{};
  bool isAimed = false;
  bool isPaused = false;
  bool isEnded = false;
  double pausedAt = 0;
};

/// Two fades that are one transition. They keep it while they run, and the engine keeps them.
struct Transitions::Dissolving final : Transition {
  void each(void (Transition::*operation)()) {
    for (const Weak<Transition>& fade : fades) {
      if (const Ref<Transition> running = fade.lock()) (running.get()->*operation)();
    }
  }
  void cancel() override { each(&Transition::cancel); }
  void pause() override { each(&Transition::pause); }
  void resume() override { each(&Transition::resume); }
  bool hasEnded() const override {
    // A fade that no longer exists counts as ended, because the engine lets go of finished ones.
    return std::ranges::all_of(fades, [](const Weak<Transition>& fade) { return !fade || fade->hasEnded(); });
  }

  std::array<Weak<Transition>, 2> fades;
};

Transitions::Transitions()
    : to([this](DisplayObject& target, const TransitionParams& params) { return start(target, params); }),
      from([this](DisplayObject& target, const TransitionParams& params) {
        const auto transition = make<Running>(target, params);
        transition->aimFrom(target);
        // Leads straight back to where the object stood.
        if (transition->isImmediate()) transition->write(target, transition->to);
        running.push_back(transition);
        return transition;
      }),
      dissolve([this](DisplayObject& source, DisplayObject& destination, double duration, double delay) {
        const auto both = make<Dissolving>();
        const auto fade = [&](DisplayObject& object, double alpha) {
          // The empty function is there for its capture: it holds the pair until this fade ends.
          // The pair refers to the fades only weakly, so no cycle arises.
          return start(object, {.alpha = alpha, .time = duration, .delay = delay, .onComplete = [both] {}});
        };
        both->fades = {fade(source, 0), fade(destination, 1)};
        return both;
      }) {}

Transitions::~Transitions() = default;

Ref<Transition> Transitions::start(DisplayObject& target, const TransitionParams& params) {
  const auto transition = make<Running>(target, params);
  if (transition->isImmediate()) {
    transition->aimTo(target);
    transition->write(target, transition->to);
  }
  running.push_back(transition);
  return transition;
}

void Transitions::update() {
  const std::size_t count = running.size();  // those that start meanwhile begin in the next frame
  for (std::size_t i = 0; i < count; ++i) {
    // A copy of the reference, because a callback that starts a transition may reallocate the
    // list.
    const Ref<Running> transition = running[i];
    transition->update(app().clock.now());
  }
  std::erase_if(running, [](const Ref<Running>& transition) { return transition->isEnded; });
}

void Transitions::endAll() {
  for (const Ref<Running>& transition : std::exchange(running, {})) transition->endSilently();
}
