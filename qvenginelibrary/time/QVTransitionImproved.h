#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Geometry.h"
#include "Handle.h"
#include "Loops.h"
#include "Transitions.h"

class TouchJoint;

/// Tells a listener once in every run when the run has reached a fraction of its time.
template <class Target>
struct ProgressMark {
  double fraction = 0;
  Callback<Target&, double> listener{};
};

/// A path to follow: `curve` answers the place at `startT` plus the milliseconds into the run.
struct ParametrizedCurve {
  double startT = 0;
  std::function<Point(double)> curve{};
};

/// What to move, where to, and how. What is absent stays as it is.
struct TweenParams {
  std::optional<double> x{}, y{}, width{}, height{}, xScale{}, yScale{}, alpha{}, rotation{};
  std::optional<double> maskX{}, maskY{}, maskScaleX{}, maskScaleY{}, maskRotation{};  ///< of a group
  std::optional<double> vx{}, vy{};  ///< speed, of an object with a body
  std::optional<ParametrizedCurve> parametrizedCurve{};
  double time = 500;   ///< milliseconds of one run
  double delay = 0;    ///< before the first run
  bool delta = false;  ///< the values are offsets
  Easing transition{};
  std::optional<Easing> transitionBounce{};  ///< for the runs back; absent is the mirror of `transition`
  int loopCount = 0;                         ///< runs after the first, or `kForever`
  LoopDirection loopDirection = LoopDirection::kForward;
  std::vector<ProgressMark<DisplayObject>> onFrac{};
  Callback<DisplayObject&> onStart{}, onLoop{};  ///< after the delay; between two runs
  Callback<DisplayObject&> onStop{};             ///< however it ends, before the next two
  Callback<DisplayObject&> onComplete{}, onCancel{};
};

/// Where to move the point that a joint pulls to, and how. The members are those of `TweenParams`.
struct JointTweenParams {
  std::optional<double> targetX{}, targetY{};
  std::optional<ParametrizedCurve> parametrizedCurve{};
  double time = 500;
  double delay = 0;
  bool delta = false;
  Easing transition{};
  std::optional<Easing> transitionBounce{};
  int loopCount = 0;
  LoopDirection loopDirection = LoopDirection::kForward;
  std::vector<ProgressMark<TouchJoint>> onFrac{};
  Callback<TouchJoint&> onStart{}, onLoop{};
  Callback<TouchJoint&> onStop{};
  Callback<TouchJoint&> onComplete{}, onCancel{};
};

/// A running tween.
class Tween : public Transition {
 public:
  double timeScale = 1;  ///< how fast its own clock runs
};

/// The library's own animations. Beside the engine's transitions they know loops, marks and masks. All values are taken
/// from the object when the tween is made, not when its delay is over.
///
///     QVTransitionImproved->to(*star, {.rotation = 360, .time = 4000, .loopCount = kForever});
///
/// A tween is cancelled with a warning when its object was destroyed, and at the end of a run when nobody shows or
/// holds it any more. Its functions still get the object. In an object's own code, hand it to `startTransition`: then
/// it ends silently with the object, and no callback finds the object gone.
class TweenEngine : public Counted {
 public:
  TweenEngine();
  ~TweenEngine() override;

  /// From where the target is to the given values.
  Ref<Tween> to(DisplayObject& target, const TweenParams& params);
  Ref<Tween> to(TouchJoint& target, const JointTweenParams& params);
  /// From the given values, which are set at once, to where the target is.
  Ref<Tween> from(DisplayObject& target, const TweenParams& params);
  Ref<Tween> from(TouchJoint& target, const JointTweenParams& params);

  // These call the tween's own operations; there need not be a tween.
  void cancel(const Ref<Tween>& tween) const;
  void pause(const Ref<Tween>& tween) const;
  void resume(const Ref<Tween>& tween) const;

  // The newest first.
  void pauseAll();
  void resumeAll();
  void cancelAll();

 private:
  class Running;
  template <class Target, class Params>
  class RunningOf;
  void update(const FrameEvent& frame);
  void removeEnded();
  int tweensThatKeep(const Counted& target) const;
  std::vector<Ref<Running>> newestFirst() const;

  std::vector<Ref<Running>> transitionStack;  // the newest last; those that ended leave it with the next frame
  std::vector<Ref<Running>> leaving;
};

inline constexpr Handle<TweenEngine> QVTransitionImproved{"qvenginelibrary.QVTransitionImproved"};
