#pragma once

#include <optional>
#include <vector>

#include "EnumNames.h"
#include "ListenerControls.h"
#include "QVStateMachine.h"
#include "QVTimer.h"
#include "QVTransition.h"

enum class GameObjectState { kStateDead, kStateAlive, kStatePaused };
inline constexpr const char* kGameObjectStateNames[] = {"kStateDead", "kStateAlive", "kStatePaused"};
constexpr Names<GameObjectState> namesOf(GameObjectState) { return kGameObjectStateNames; }

/// Signals that an object follows by itself once it has been started.
struct GameObjectNotifications {
  std::optional<Signal> pause{}, resume{}, stop{};
  Ref<NotificationCentre> notificationsObserver{};  ///< absent is the centre that everybody shares
};

struct GameObjectOptions {
  bool noAutoSync = false;  ///< leaves the child in its own state for now
};

/// Something that lives: it is started, may be paused and resumed, and is stopped. Its timers and transitions live with
/// it, and so do its children, which are other game objects and need not be in its display group. What it listens to
/// ends with its stop.
///
///     class Hud : public Group, public GameObject {
///      public:
///       Hud() : GameObject({.pause = kPauseNotification, .resume = kResumeNotification}) {
///         moves = gameObject_insert(insert(make<MovesCounter>()));
///       }
///
///      protected:
///       void onStart() override {
///         listen(kScoreChangedNotification, &Hud::showScore);
///         startTimer("hint", 10000, [this] { moves->blink(); });
///       }
///     };
///
/// It is dead at first, and can be started again after a stop. What does not fit its state is ignored: a dead object is
/// not paused. What is asked of it while it is on its way to another state waits until it has arrived.
class GameObject : public TimerControls, public TransitionControls, public ListenerControls {
 public:
  // What is given to them reaches the object's own `onStart` ..., but not its children. `Arguments` alone are handed on
  // one by one.

  template <class... Given>
  void gameObject_start(const Given&... arguments) {
    gameObject_send(LifecycleInput::kInputStart, gameObject_arguments(arguments...));
  }
  template <class... Given>
  void gameObject_pause(const Given&... arguments) {
    gameObject_send(LifecycleInput::kInputPause, gameObject_arguments(arguments...));
  }
  template <class... Given>
  void gameObject_resume(const Given&... arguments) {
    gameObject_send(LifecycleInput::kInputResume, gameObject_arguments(arguments...));
  }
  /// Resumes a paused object first.
  template <class... Given>
  void gameObject_stop(const Given&... arguments) {
    gameObject_send(LifecycleInput::kInputStop, gameObject_arguments(arguments...));
  }

  /// Takes the child from its former parent and brings it into line with this object. It is not kept alive.
  void gameObject_insert(GameObject& child, GameObjectOptions options = {});
  template <class T>
  Ref<T> gameObject_insert(Ref<T> child, GameObjectOptions options = {}) {
    gameObject_insert(*child, options);
    return child;
  }
  // These change no state.
  void gameObject_remove(GameObject& child);
  void gameObject_removeSelf();

  GameObjectState gameObject_state() const { return gameObject_machine.state(); }
  GameObject* gameObject_parent() const { return parentObject; }

 protected:
  explicit GameObject(GameObjectNotifications signals = {});
  ~GameObject() override;

  // Each is overridden in one of its two forms. An object is started and resumed before its children, and paused and
  // stopped after them.
  virtual void onStart() {}
  virtual void onStart(Arguments) { onStart(); }
  virtual void onStop() {}
  virtual void onStop(Arguments) { onStop(); }
  virtual void onPause() {}
  virtual void onPause(Arguments) { onPause(); }
  virtual void onResume() {}
  virtual void onResume(Arguments) { onResume(); }

 private:
  enum class LifecycleInput { kInputStart, kInputPause, kInputResume, kInputStop };
  using LifecycleArguments = std::vector<Value>;
  using Lifecycle = StateMachine<GameObject, GameObjectState, LifecycleInput, LifecycleArguments>;
  static const Lifecycle::Definition kLifecycle;
  struct Presence;

  template <class... Loose>
  static LifecycleArguments gameObject_arguments(const Loose&... arguments) {
    if constexpr (sizeof...(Loose) == 1 && (std::convertible_to<const Loose&, Arguments> && ...)) {
      const Arguments all(arguments...);
      return {all.begin(), all.end()};
    } else {
      return {Value(arguments)...};
    }
  }
  void gameObject_send(LifecycleInput input, const LifecycleArguments& arguments);
  void startRoutine(const LifecycleArguments& arguments);
  void pauseRoutine(const LifecycleArguments& arguments);
  void resumeRoutine(const LifecycleArguments& arguments);
  void stopRoutine(const LifecycleArguments& arguments);
  void resumeAndStopRoutine(const LifecycleArguments& arguments);
  void sendToChildren(LifecycleInput input);

  Lifecycle gameObject_machine;
  const Ref<Presence> gameObject_presence;
  GameObject* parentObject = nullptr;
  std::vector<Ref<Presence>> gameObject_children;
};
