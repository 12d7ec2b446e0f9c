#pragma once

#include <vector>

#include "QVTimer.h"
#include "QVTransition.h"

/// Something in a level that follows the level's own notifications: it pauses, resumes, starts anew and ends with the
/// game, and its timers and transitions with it. A part of any counted object.
///
///     class Mine : public Group, public QVEntity {
///      public:
///       Mine() { init(); }
///
///      protected:
///       void onInit() override { startTimer("fuse", 5000, [this] { explode(); }); }
///       void onDestroy() override { finish(); }
///     };
///
/// Unlike a `GameObject` it has no children and needs nobody who starts and stops it.
class QVEntity : public TimerControls, public TransitionControls {
 public:
  /// From now on it follows the notifications. Does nothing a second time, nor once it has finished.
  void init();
  // These two work in every state.
  void doPause();
  void resume();
  /// Ends all that it has started, for good: it doesn't hear of a later restart any more.
  void finish();

  bool isFinished() const { return finished; }

 protected:
  virtual void onInit() {}
  virtual void onPause() {}
  virtual void onResume() {}
  virtual void onFinish() {}

 private:
  struct Reaction;
  static const Reaction kReactions[];
  void restart();

  std::vector<Callable> listeners;  // one for each reaction, while it follows the notifications
  bool initialized = false, finished = false;
};
