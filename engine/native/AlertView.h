#pragma once

#include <vector>

#include "Group.h"
#include "NativeInterface.h"

/// What an alert looks like: a panel in the middle of the screen with its texts, and under them the buttons, side by
/// side if they fit, else one below the other.
class AlertView : public Group {
 public:
  explicit AlertView(const NativeInterface::OpenAlert& alert);

  /// The button at a place, from 1; 0 where there is none.
  int buttonAt(Point place) const;
  /// Shows one button pressed, all others released.
  void press(int button);

 private:
  struct Button {
    Ref<Group> face;
    Ref<DisplayObject> lip;
    Bounds area;
  };
  void addButton(const std::string& label, Point centre, double width);

  std::vector<Button> buttons;
};
