#pragma once

#include <cmath>
#include <initializer_list>
#include <optional>

#include "Group.h"
#include "QVTransition.h"
#include "QVTransitionImproved.h"
#include "QVUtil.h"
#include "StyleSheet.h"

/// A number of a part that a bar drives to show how full it is.
struct BarNumber {
  double& (*of)(DisplayObject& part);
  std::optional<double> TweenParams::*tweened;
};
inline constexpr BarNumber kBarX{[](DisplayObject& part) -> double& { return part.x; }, &TweenParams::x};
inline constexpr BarNumber kBarY{[](DisplayObject& part) -> double& { return part.y; }, &TweenParams::y};
inline constexpr BarNumber kBarXScale{[](DisplayObject& part) -> double& { return part.xScale; }, &TweenParams::xScale};
inline constexpr BarNumber kBarYScale{[](DisplayObject& part) -> double& { return part.yScale; }, &TweenParams::yScale};

/// What a number is to become. Each whole one of it counts as a way of so many units.
struct BarTarget {
  const BarNumber& number;
  double value;
  double units = 1;
};

/// How a part of a bar gets to its targets.
struct BarMove {
  bool animated = true;          ///< or it is there at once
  double speed = 0;              ///< units per millisecond; at 0 it is there with the next frame
  std::optional<double> time{};  ///< milliseconds, whatever the distance
  Easing transition{};
  std::optional<Key> id{};  ///< ends what runs under that name
  Callback<> onComplete{};  ///< never, when it is stopped
};

/// The way of a fill or a marker, from an empty bar to a full one.
struct BarTravel {
  double initialX = 0, initialY = 0;
  double finalX = 0, finalY = 0;

  /// Where it stands at a fraction, which may lie beyond the ends.
  Point at(double fraction) const {
    return {std::lerp(initialX, finalX, fraction), std::lerp(initialY, finalY, fraction)};
  }
};

/// What all bars have in common: parts that move by distance and speed. It isn't paused or stopped with its screen: the
/// screen tells it.
class Bar : public Group, public TransitionControls {
 public:
  /// Leaves everything where it stands. A new value goes on from there.
  virtual void stop() { cancelAllTransitions(); }
  virtual void pause() { pauseAllTransitions(); }
  virtual void resume() { resumeAllTransitions(); }

 protected:
  void onDestroy() override { cancelAllTransitions(); }
  /// A picture at the origin of a group of the bar, on top; nothing where there is none.
  static Ref<Image> insertPicture(Group& layer, const std::optional<ImageParams>& picture);
  /// Does nothing once the bar was taken away.
  void moveTo(DisplayObject& part, std::initializer_list<BarTarget> targets, const BarMove& move);
};

/// -1, 0 or 1: the way a bar fills along an axis.
constexpr double directionOf(double orientation) { return (orientation > 0) - (orientation < 0); }

/// Where the fills of a bar have their anchor: at the point that is named, or else as the numbers say.
template <class Params>
Point fillAnchorOf(const Params& params) {
  return params.fillReferencePoint ? convertReferencePointConstantsToAnchor(*params.fillReferencePoint)
                                   : Point{params.fillAnchorX, params.fillAnchorY};
}
