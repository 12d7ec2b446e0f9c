#pragma once

#include <limits>
#include <map>
#include <optional>
#include <string>

#include "Callback.h"
#include "LivingGroup.h"
#include "MapScrollBars.h"

/// Makes a window onto a map, a board or any picture that is larger than it. One finger drags and throws the map, two
/// zoom it, and bars show which part is in the window. It works while it lives.
///
///     auto scroller = addMapScrolling(map, {.borders = {0, 40, 320, 440}, .max = 3});
///     scroller->focusOnItem(*castle);
///
/// All places are those of the group that it stands in.
class QVMapScroll : public LivingGroup {
 public:
  struct Mask {
    std::string maskFile{};
    double centerX = 0, centerY = 0;
  };
  struct Params {
    Bounds borders{};  ///< the window
    // Of the map; `max` counts most.
    double max = 1;
    double min = 0;
    bool limitByLargerSide = false;  ///< zooms out until all of the map is seen, not just until it fills the window
    MapBarStyle customBarParams{.width = 5, .customSliderRGB = rgb(175, 175, 175), .fade = true};
    Mask maskParams{};  ///< hides what lies beside the window; absent hides nothing
    /// Whether all touches on the map begin with the scroller. It hands a tap on to what is there; a finger that moves,
    /// and a second one, are for the map.
    bool useOverlay = false;
  };
  struct FocusResult {
    bool cancelled = false;  ///< by another focus
  };

  /// Takes the map into it, which doesn't move.
  QVMapScroll(Ref<Group> map, const Params& params);

  /// Makes it so many times as large, within the limits. What is in the middle of the window stays there.
  void zoom(double scale);
  /// How much smaller it can become.
  double getMaxZoomOut() const;
  /// Moves a point of the map to the middle of the window, or as near as the edges allow. Nobody else moves it then.
  void focusOnPoint(double x, double y, Callback<FocusResult> callback = {});
  void focusOnItem(const DisplayObject& item, Callback<FocusResult> callback = {}) {
    focusOnPoint(item.x, item.y, std::move(callback));
  }

  void hideBars() { barGroup->setShown(false); }
  void showBars() { barGroup->setShown(true); }
  // What fingers may do: drag and zoom the map, drag the sliders, zoom. The sliders are for looking at first.
  void enableMapControl() { mapControl = true; }
  void disableMapControl();
  void enableBarControl() { barControl = true; }
  void disableBarControl() { barControl = false; }
  void canZoom(bool enabled) { zoomEnabled = enabled; }
  /// Forgets the fingers that are on the map.
  void resetMapScrollTouches();

  const Ref<Group> map;
  const Ref<MapScrollBars> barGroup;

 protected:
  void onStart() override;
  void onStop() override;
  void onPause() override { letGo(); }

 private:
  /// A finger that is with something on the map, as long as it may become a tap.
  struct Lent {
    TouchId finger;
    Ref<DisplayObject> holder;
  };
  struct Moment {
    Point place;
    double time;
  };
  struct Fling {
    ScrollInertia x, y;
    std::optional<double> lastFrame{};
  };
  struct Focus {
    Point place;  // on the map
    int framesLeft;
    Callback<FocusResult> callback;
  };

  Bounds contentBox() const { return map->transform().apply(content); }
  bool move(Point step);
  Point wayToMiddle(Point onMap) const;

  bool touch(TouchEvent& event);
  void begin(TouchEvent& event);
  void follow(TouchEvent& event);
  void release(TouchEvent& event);
  void lend(TouchEvent& event);
  void takeBack();
  void pinch();
  bool dragSlider(const TouchEvent& event, const MapScrollBars::Bar& bar);

  void enterFrame(const FrameEvent& frame);
  void glide(double now);
  void approach();
  void letGo();

  const Params params;
  const Bounds content;         // of the map, in its own space
  const Ref<LivingGroup> view;  // the map with an area that takes touches

  bool mapControl = true, barControl = false, zoomEnabled = true;
  std::map<TouchId, Point> fingers;  // that are on the map
  std::optional<Lent> lent;
  std::optional<Moment> gestureStart;    // of a single finger
  std::optional<double> pinchReference;  // the square of the distance between two
  std::map<TouchId, double> grips;       // where fingers hold the sliders
  Point pendingMove;                     // until the next frame
  std::optional<Fling> fling;
  std::optional<Focus> focus;
};

/// Puts a scroller in the place of a map, on top of the group that this stands in. A map that stands nowhere gets one
/// that is still to be inserted.
Ref<QVMapScroll> addMapScrolling(const Ref<Group>& map, const QVMapScroll::Params& params);
