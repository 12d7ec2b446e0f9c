#pragma once

#include <optional>
#include <vector>

#include "Group.h"
#include "Touches.h"

/// Follows the finger that was last pressed on a group and is still down. The application hears its touches as
/// "touchControl".
class TouchControl : public Counted {
 public:
  explicit TouchControl(const Ref<Group>& tracked) : group(tracked) {}
  ~TouchControl() override;

  void activate();
  /// Ends the touch for the listeners too, and forgets all fingers.
  void deactivate();

  /// Where the finger was last; nothing before the first touch.
  const std::optional<Point>& place() const { return lastPlace; }

 private:
  struct Finger {
    std::optional<TouchId> id;
    Point pressedAt;
  };
  bool onTouch(const TouchEvent& event);
  void releaseFocus();
  void post(TouchEvent event);

  Weak<Group> group;
  std::vector<Finger> fingers;  // in the order in which they were pressed
  std::optional<Point> lastPlace;
};
