#include "QVGameObject.h"

#include <algorithm>

#include "Console.h"

using enum GameObjectState;

const GameObject::Lifecycle::Definition GameObject::kLifecycle = {
    .initialState = kStateDead,
    .states = {
        {kStateDead, {.transitionTable = {{LifecycleInput::kInputStart, kStateAlive, &GameObject::startRoutine}}}},
        {kStateAlive,
         {.transitionTable = {{LifecycleInput::kInputPause, kStatePaused, &GameObject::pauseRoutine},
                              {LifecycleInput::kInputStop, kStateDead, &GameObject::stopRoutine}}}},
        {kStatePaused,
         {.transitionTable = {{LifecycleInput::kInputResume, kStateAlive, &GameObject::resumeRoutine},
                              {LifecycleInput::kInputStop, kStateDead, &GameObject::resumeAndStopRoutine}}}},
    }};

/// Stands for the object with those who must not keep it alive, and outlives it where they still hold on to it.
struct GameObject::Presence final : Counted {
  Presence(GameObject& present, GameObjectNotifications signals) : object(&present), signals(std::move(signals)) {}

  GameObject* object;
  const GameObjectNotifications signals;

  bool isAlive() const { return object && !isFallingApart(*object); }
  void send(LifecycleInput input, Arguments arguments) {
    if (isAlive()) object->gameObject_send(input, {arguments.begin(), arguments.end()});
  }
  void pause(Arguments arguments) { send(LifecycleInput::kInputPause, arguments); }
  void resume(Arguments arguments) { send(LifecycleInput::kInputResume, arguments); }
  void stop(Arguments arguments) { send(LifecycleInput::kInputStop, arguments); }

  using Reaction = void (Presence::*)(Arguments);
  void follow(const std::optional<Signal>& signal, Reaction reaction) {
    if (signal) centre().register_(*signal, *this, reaction);
  }
  void leave(const std::optional<Signal>& signal, Reaction reaction) {
    if (signal) centre().deregister(*signal, *this, reaction);
  }
  NotificationCentre& centre() const {
    return signals.notificationsObserver ? *signals.notificationsObserver : *QVNotification;
  }
};

GameObject::GameObject(GameObjectNotifications signals)
    : gameObject_machine(*this, kLifecycle), gameObject_presence(make<Presence>(*this, std::move(signals))) {}

GameObject::~GameObject() {
  gameObject_presence->object = nullptr;
  if (parentObject) std::erase(parentObject->gameObject_children, gameObject_presence);
  for (const Ref<Presence>& child : gameObject_children) child->object->parentObject = nullptr;
}

void GameObject::gameObject_send(LifecycleInput input, const LifecycleArguments& arguments) {
  gameObject_machine.transitionWithInput(input, arguments);
}

void GameObject::startRoutine(const LifecycleArguments& arguments) {
  Presence& self = *gameObject_presence;
  self.follow(self.signals.pause, &Presence::pause);
  self.follow(self.signals.stop, &Presence::stop);
  onStart(arguments);
  sendToChildren(LifecycleInput::kInputStart);
}

void GameObject::pauseRoutine(const LifecycleArguments& arguments) {
  Presence& self = *gameObject_presence;
  self.follow(self.signals.resume, &Presence::resume);
  sendToChildren(LifecycleInput::kInputPause);
  onPause(arguments);
  pauseAllTimers();
  pauseAllTransitions();
  self.leave(self.signals.pause, &Presence::pause);
}

void GameObject::resumeRoutine(const LifecycleArguments& arguments) {
  Presence& self = *gameObject_presence;
  self.follow(self.signals.pause, &Presence::pause);
  resumeAllTimers();
  resumeAllTransitions();
  onResume(arguments);
  sendToChildren(LifecycleInput::kInputResume);
  self.leave(self.signals.resume, &Presence::resume);
}

void GameObject::stopRoutine(const LifecycleArguments& arguments) {
  Presence& self = *gameObject_presence;
  sendToChildren(LifecycleInput::kInputStop);
  onStop(arguments);
  stopAllTimers();
  cancelAllTransitions();
  stopListening();
  self.leave(self.signals.pause, &Presence::pause);
  self.leave(self.signals.stop, &Presence::stop);
}

void GameObject::resumeAndStopRoutine(const LifecycleArguments& arguments) {
  resumeRoutine(arguments);
  stopRoutine(arguments);
}

/// Reaches every child once, also those that are added on the way.
void GameObject::sendToChildren(LifecycleInput input) {
  std::vector<Ref<Presence>> reached;
  for (bool isComplete = false; !isComplete;) {
    isComplete = true;
    for (const Ref<Presence>& child : std::vector(gameObject_children)) {
      if (!child->isAlive() || std::ranges::find(reached, child) != reached.end()) continue;
      child->object->gameObject_send(input, {});
      reached.push_back(child);
      isComplete = false;
    }
  }
}

void GameObject::gameObject_insert(GameObject& child, GameObjectOptions options) {
  if (isFallingApart(child)) return;
  const Ref<Counted> alive = wholeObject(*this), childAlive = wholeObject(child);
  if (child.parentObject != this) {
    for (const GameObject* above = this; above; above = above->parentObject) {
      if (above == &child) throw Error("a game object cannot be inserted into itself");
    }
    if (child.parentObject) child.parentObject->gameObject_remove(child);
    child.parentObject = this;
    gameObject_children.push_back(child.gameObject_presence);
  }
  if (options.noAutoSync) return;

  const GameObjectState childState = child.gameObject_state();
  switch (gameObject_state()) {
    case kStateDead:
      child.gameObject_stop();
      break;
    case kStateAlive:
      if (childState == kStateDead) child.gameObject_start();
      if (childState == kStatePaused) child.gameObject_resume();
      break;
    case kStatePaused:
      if (childState == kStateDead) child.gameObject_start();
      if (childState != kStatePaused) child.gameObject_pause();
      break;
  }
}

void GameObject::gameObject_remove(GameObject& child) {
  if (child.parentObject != this) {
    app().console.print("WARNING : QVGameObject : remove - no such child");
    return;
  }
  child.parentObject = nullptr;
  std::erase(gameObject_children, child.gameObject_presence);
}

void GameObject::gameObject_removeSelf() {
  if (!parentObject) {
    app().console.print("WARNING : QVGameObject : removeSelf - no parent");
    return;
  }
  parentObject->gameObject_remove(*this);
}
