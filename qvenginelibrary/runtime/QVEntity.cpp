#include "QVEntity.h"

#include <iterator>

#include "DisplayObject.h"
#include "QVNotification.h"

struct QVEntity::Reaction {
  const char* notification;
  void (QVEntity::*react)();
};

// What the notifications carry is no matter.
const QVEntity::Reaction QVEntity::kReactions[] = {
    {"kPauseNotification", &QVEntity::doPause},   {"kResumeNotification", &QVEntity::resume},
    {"kRestartNotification", &QVEntity::restart}, {"kGameOverNotification", &QVEntity::finish},
    {"kExitGameNotification", &QVEntity::finish},
};

void QVEntity::init() {
  if (finished || initialized) return;
  const Ref<Counted> self = wholeObject(*this);
  check(self != nullptr, "an entity must be part of a counted object");
  initialized = true;
  for (const Reaction& reaction : kReactions) {
    const auto listen = [this, react = reaction.react] { (this->*react)(); };
    listeners.push_back(QVNotification->register_(reaction.notification, *self, Callable(listen)));
  }
  onInit();
}

void QVEntity::doPause() {
  const Ref<Counted> alive = wholeObject(*this);
  pauseAllTimers();
  pauseAllTransitions();
  onPause();
}

void QVEntity::resume() {
  const Ref<Counted> alive = wholeObject(*this);
  resumeAllTimers();
  resumeAllTransitions();
  onResume();
}

void QVEntity::finish() {
  if (finished) return;
  const Ref<Counted> self = wholeObject(*this);
  finished = true;
  stopAllTimers();
  cancelAllTransitions();
  const std::vector<Callable> ending = std::exchange(listeners, {});
  for (std::size_t i = 0; i < ending.size(); ++i) {
    QVNotification->deregister(kReactions[i].notification, *self, ending[i]);
  }
  onFinish();
}

void QVEntity::restart() {
  finish();
  const auto* shown = dynamic_cast<const DisplayObject*>(this);
  if (shown && shown->isDestroyed()) return;  // its end was for good
  initialized = finished = false;
  init();
}
