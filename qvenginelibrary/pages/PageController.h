#pragma once

#include <functional>
#include <optional>
#include <set>
#include <vector>

#include "LineMosaic.h"
#include "ScrollAxis.h"
#include "Shapes.h"
#include "SoundInfo.h"
#include "Touches.h"

/// Where the pages are after a move. The scroll position is 0 while the first one begins at the container's origin, and
/// grows as they move on.
struct PageScrollInfo {
  double currentPosition, totalPosition;
};

struct PageMoveParams {
  double pos = 0;                                    ///< where the content goes; the negative of a scroll position
  std::optional<double> time{};                      ///< absent is by the distance:
  double minTime = 200, maxTime = 800, speed = 0.5;  ///< the latter in milliseconds a unit
  Callback<> onComplete{}, onCancel{};
  TransitionParams transitionParams{};  ///< the easing and the like
};

/// How pages go to where they belong after some were inserted or removed, one after the other.
struct PageTransitionParams {
  bool invertedOrder = false;                     ///< the last page first
  std::set<const PageBuilder*> ignoreBuilders{};  ///< these stay
  double transitionTime = 0, delayStep = 0;       ///< of each; from one to the next
  Callback<DisplayObject&> onStartPageTransition{}, onCompletePageTransition{};
  Callback<> onComplete{};
};

/// Moves the pages of a `ScrollPages` as fingers and the program want it, and has those made that come into view. It
/// lies beneath them, so that they get touches first, and works while it lives.
class PageController : public LivingGroup {
 public:
  void transitionAllPagesToTargetPosition(const PageTransitionParams& params);
  /// Removes pages, and lets the others close ranks. Those that come into view meanwhile start from `x` and `y`, where
  /// these are given.
  void removePages(const std::vector<Ref<PageBuilder>>& builders, PageTransitionParams params,
                   std::optional<double> x = {}, std::optional<double> y = {});
  /// For what can be touched on a page: a finger that means to scroll goes on to scroll, all else is the listener's.
  virtual std::function<Value(TouchEvent&)> newTouchListenerForObjects(std::function<Value(TouchEvent&)> listener);

 protected:
  struct Setup {
    double scrollSize = 0;  ///< of what can be touched, along the scrolled axis
    Point touchAreaOffset{};
    const SoundInfo* snapSound = nullptr;
    Callback<const PageScrollInfo&> onEnterFrame{};
  };
  PageController(Ref<LivingGroup> content, Ref<LineMosaic> model, Setup setup);

  void onStart() override;
  void onStop() override;
  /// In every frame.
  virtual void update() = 0;
  // A finger takes hold of the content; it lets go after so many units.
  virtual void onDragBegan() {}
  virtual void onDragEnded(double) {}

  double contentPosition() const { return (*content).*axis.place; }
  /// Puts the content there at once, with the pages that are seen then.
  void showAt(double position);
  void moveToPosition(const PageMoveParams& params);
  void stopAnimation();
  /// Brings the content to rest there. Fingers can't take hold of it until then.
  void snapTo(double position);
  /// The middle of a page, or where it begins.
  Point middleOfPage(std::size_t index) const;
  Point startOfPage(std::size_t index) const;
  std::size_t clampedIndex(std::size_t index) const;

  const Ref<LivingGroup> content;
  const Ref<LineMosaic> model;
  const Setup setup;
  const Ref<Rect> touchArea;

  const ScrollAxis axis;

  struct Drag {
    std::optional<TouchId> finger;
    double contentStart, fingerStart;
  };
  std::optional<Drag> drag;
  std::optional<double> toPos;  ///< where the content is wanted in the next frame
  double vel = 0;               ///< units per frame, of content that goes on by itself
  bool animatingContent = false, snappingContent = false;

 private:
  bool touch(const TouchEvent& event);
  void letGo();
  void enterFrame();

  /// Stands where an animation wants the content. It is never on the display, so that no animation ends half-way when
  /// the pages are taken off it.
  const Ref<Group> aim;
};
