#pragma once

#include <optional>
#include <string>

#include "LivingGroup.h"
#include "ScrollAxis.h"
#include "Shapes.h"

/// How the scroll bars of a map look.
struct MapBarStyle {
  struct Picture {
    std::string file{};
    double width = 0, height = 0;
    double xOffset = 0, yOffset = 0;  ///< of a track
  };

  double width = 10;  ///< how thick they are
  Colour customSliderRGB = rgb(75, 75, 75);
  double xOffset = 0, yOffset = 0;       ///< how much further the side bar and the bottom bar are from the window
  bool fade = false;                     ///< shows them only while the map moves
  std::optional<Picture> customArrow{};  ///< stands on each slider, and lies on the bottom one
  std::optional<Picture> bottomBarBG{}, sideBarBG{};  ///< the tracks; absent are plain ones
};

/// The bars below a window and at its right side. Their sliders show which part of the content is in the window.
class MapScrollBars : public LivingGroup {
 public:
  MapScrollBars(const MapBarStyle& style, const Bounds& window);

  struct Bar {
    const ScrollAxis& axis;
    double (DisplayObject::*length)() const;  // along the axis
    void (DisplayObject::*setLength)(double);
    Ref<DisplayObject> track{};
    Ref<Group> slider{};
    Ref<Rect> face{};  ///< of the slider
  };
  Bar bottom{kScrollAcross, &DisplayObject::width, &DisplayObject::setWidth};
  Bar side{kScrollDown, &DisplayObject::height, &DisplayObject::setHeight};

  /// Shows where the content lies now.
  void follow(const Bounds& content);
  /// Has bars that fade appear for a while.
  void wake();
  void setShown(bool areSlidersShown);
  /// Whether plain tracks are seen too, from the next `setShown` on.
  bool shouldShow = false;

 protected:
  void onStart() override;

 private:
  void addSlider(Bar& bar);
  void follow(const Bar& bar, const Bounds& content);

  const MapBarStyle style;
  const Bounds window;
  bool isAwake = false;
};
