#pragma once

#include <string>

#include "LivingGroup.h"

class QVContentStack;

/// What lies on a `QVContentStack`: a question, a page, a popup. The stack starts it, and it fades in.
///
/// A question to the player is written on `DialogueContent`; this is for what looks different.
class Content : public LivingGroup {
 public:
  explicit Content(QVContentStack& host);

  /// Fades out and leaves the stack, once. The callback comes after that, so that what it pushes lies on top. It comes
  /// as well if the content is taken away meanwhile.
  void finish(Callback<> onGone = {});
  /// Whether it is shown and has not begun to leave.
  bool isActive() const { return active; }

 protected:
  // `onStart()` and `onStop()` are free: there it listens to notifications, and no longer. The first comes when it has
  // begun to appear.

  // How it comes and goes.

  virtual void appear();
  /// The callback must come once, however this ends.
  virtual void disappear(Callback<> onGone);
  /// It finishes, or is taken away: nobody can use it any more.
  virtual void onDeactivate() {}

  /// Moves it, or a part of it. Nothing on the stack takes a touch until that has ended.
  void transitionLocked(DisplayObject& target, TransitionParams params, const std::string& name);

  QVContentStack& contentStack;

 private:
  friend class QVContentStack;
  void onStart(Arguments arguments) final;
  void onStop(Arguments arguments) final;
  bool deactivate();

  bool active = false;
  bool willAutoPop = false;  ///< as soon as it lies on top
};
