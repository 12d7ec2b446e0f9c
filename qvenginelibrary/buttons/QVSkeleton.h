#pragma once

#include <deque>
#include <string>
#include <vector>

#include "LivingGroup.h"
#include "QVStyle.h"

/// A figure with animations that are played by name. It moves while it lives.
class QVSkeleton : public LivingGroup {
 public:
  struct Params {
    SheetSource imageSheet{};
    std::vector<FrameSequence> animations{};  ///< how often each repeats is said when it is played
    /// The animation of that name starts. This may queue the next one.
    Callback<QVSkeleton&, const std::string&> onAnimationStart{};
  };
  explicit QVSkeleton(Params params);

  /// Plays it at once and forgets what was queued. One that does not loop stays on its last frame.
  void setAnimationByName(const std::string& name, bool loop = false);
  /// Plays it when the current one comes to its end, or next to the end of its run; at once when it stands still.
  void addAnimationByName(const std::string& name, bool loop = false);

  /// What it plays.
  const std::string& animation() const { return sprite->sequence(); }

 protected:
  void onStart() override { onResume(); }
  void onPause() override { sprite->pause(); }
  void onResume() override {
    if (isMoving) sprite->play();
  }
  void onStop() override { sprite->pause(); }

 private:
  struct Queued {
    std::string name;
    bool isLooping;
  };
  void start(const Queued& next);
  void endRun();

  const Ref<Sprite> sprite;
  const Callback<QVSkeleton&, const std::string&> onAnimationStart;
  std::deque<Queued> queue;
  bool isLooping = false;
  bool isMoving = false;  ///< or would, if it lived
};
