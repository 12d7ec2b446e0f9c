#pragma once

#include <functional>
#include <limits>
#include <vector>

#include "Handle.h"
#include "QVTracker.h"

struct KeyEvent;

/// Leads the phone's back key to one action: the one at the top of a list, into which screens and popups put their own
/// as they come. An action belongs to its owner, and goes with it at the latest.
///
///     QVBackKeyListeners->insertBackKeyListener(*this, [this] { close(); });
///     QVBackKeyListeners->removeBackKeyListener(*this);
class BackKeyListeners : public Counted {
 public:
  using Action = std::function<void()>;

  BackKeyListeners();

  /// The list becomes this action alone.
  void addBackKeyListener(const Counted& owner, Action action);
  /// Position 1 is the top.
  void insertBackKeyListener(const Counted& owner, Action action, std::size_t position = 1);
  static constexpr std::size_t kBottom = std::numeric_limits<std::size_t>::max();
  /// The owner's uppermost action.
  void removeBackKeyListener(const Counted& owner);
  /// Empties the list.
  void removeBackKeyListener() { listeners.clear(); }

  // The action that asks whether to leave the game: below all others for the home screen, or on top.
  void addHomeBackKeyListener();
  void removeHomeBackKeyListener() { removeBackKeyListener(*this); }
  void addConfirmExit();
  void removeConfirmExit() { removeBackKeyListener(*this); }
  void confirmExit();  ///< asks at once

  /// As long as somebody holds the lock, the key does nothing. It may be held by an object, which lets go when it ends,
  /// or under a name.
  template <class Holder>
  void lock(const Holder& holder) {
    locks.tracker_track(holder);
  }
  template <class Holder>
  void unlock(const Holder& holder) {
    locks.tracker_untrack(holder);
  }
  /// The same for an object that doesn't know whether it holds the lock already.
  void setLocked(const Counted& holder, bool isHeld);
  bool isLocked() const { return locks.tracker_isTracked(); }
  template <class Holder>
  bool isLockedBy(const Holder& holder) const {
    return locks.tracker_isTrackedBy(holder);
  }
  /// A lock of its own, which the questions above don't count.
  void addBackKeyBlocker() { blockers.tracker_track(kBlocker); }
  void removeBackKeyBlocker() { blockers.tracker_untrack(kBlocker); }

 private:
  static constexpr char kBlocker[] = "QVBackKeyListenersBlockerToken";
  struct Listener {
    Weak<Counted> owner;
    Action action;
  };
  bool onKey(KeyEvent& event);

  std::vector<Listener> listeners;  ///< the top one first
  Tracked locks, blockers;
  bool isAsking = false;
};

inline constexpr Handle<BackKeyListeners> QVBackKeyListeners{"qvenginelibrary.QVBackKeyListeners"};
