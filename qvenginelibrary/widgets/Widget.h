#pragma once

#include <optional>
#include <string>

#include "DisplayObject.h"
#include "Touches.h"

/// What buttons, scroll views and their like have in common, whatever kind of group they are. They lie by the centre of
/// what they show.
class Widget {
 public:
  std::string id;

  /// Gives up the touch that it holds and tells nobody. So a scroll view takes over a drag that began on a button.
  virtual void loseFocus() = 0;

 protected:
  explicit Widget(std::string id) : id(std::move(id)) {}
  ~Widget() = default;
};

/// Where a widget stands: by its centre when both `x` and `y` are given, else by its top left corner.
struct WidgetPlace {
  std::optional<double> x{}, y{};
  double left = 0, top = 0;
};

/// Puts a widget that has its size already in its place.
inline void placeWidget(DisplayObject& widget, const WidgetPlace& place) {
  const bool isByCentre = place.x && place.y;
  widget.x = isByCentre ? *place.x : place.left + widget.width() / 2;
  widget.y = isByCentre ? *place.y : place.top + widget.height() / 2;
}
