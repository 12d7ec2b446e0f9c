#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Geometry.h"
#include "Handle.h"
#include "Sprite.h"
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
  double time = 500;                  ///< milliseconds of one run
  double delay = 0;                   ///< before the first run
  bool delta = false;                 ///< the values are offsets
  std::string transition = "linear";  ///< name of the curve; an unknown one is linear
  std::string transitionBounce{};     ///< that of the runs back; empty is the mirror of `transition`
  int loopCount = 0;                  ///< runs after the first; below 0 without end
  LoopDirection loopDirection = LoopDirection::kForward;  ///< every run starts anew, or leads back
  std::vector<ProgressMark<DisplayObject>> onFrac{};
  Callback<DisplayObject&> onStart{}, onLoop{};  ///< after the delay; between two runs
  Callback<DisplayObject&> onStop{};             ///< however it ends, before the next two
  Callback<DisplayObject&> onComplete{}, onCancel{};
};

/// The same for the point that a joint pulls to.
struct JointTweenParams {
  std::optional<double> targetX{}, targetY{};
  std::optional<ParametrizedCurve> parametrizedCurve{};
  double time = 500;
  double delay = 0;
  bool delta = false;
  std::string transition = "linear";
  std::string transitionBounce{};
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

/// The library's own animations. Beside the engine's transitions they know loops, marks and masks, and take a curve by
/// its name. All values are taken from the object when the tween is made, not when its delay is over.
///
///     QVTransitionImproved->to(*star, {.rotation = 360, .time = 4000, .loopCount = -1});
///
/// A tween of an object that is destroyed is cancelled with a warning, one of an object that nobody shows or holds any
/// more ends silently. In an object's own code, hand it to `startTransition`: then it ends silently with the object,
/// and no callback finds the object gone.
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

  // The same as the tween's own operations; there need not be a tween.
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
  std::vector<Ref<Running>> newestFirst() const;

  std::vector<Ref<Running>> transitionStack;  // the newest last; those that ended leave it with the next frame
  std::vector<Ref<Running>> leaving;
};

inline constexpr Handle<TweenEngine> QVTransitionImproved{"qvenginelibrary.QVTransitionImproved"};
