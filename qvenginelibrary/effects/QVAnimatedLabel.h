#pragma once

#include "LivingGroup.h"
#include "QVStyle.h"

class Tween;

/// A text that rises, grows and fades away when it is played: points that were won, a life that was lost.
///
///     auto points = insert(make<QVAnimatedLabel>({.label = "+100", .y = 200, .defaultStyle = "GameGoalText"}));
///     points->play([points = points.get()] { points->destroy(); });
class QVAnimatedLabel : public LivingGroup {
 public:
  struct Params {
    std::string label{};
    double x = centerX, y = centerY;
    StyleOf<TextStyle> defaultStyle{};
    std::optional<StyleOf<TextStyle>> shadowStyle{};  ///< absent: no shadow but that of the style above
    Point shadowOffset{-1, 1};
  };

  explicit QVAnimatedLabel(const Params& params);

  /// Rises from the label's place, or from where it is while it still rises. The function is called once, at the end or
  /// by `stop`; it takes the place of one that still waits. When the label or its screen ends, nobody is told.
  void play(Callback<> callback = {});
  void pause() { pauseAllTransitions(); }
  void resume() { resumeAllTransitions(); }
  /// Leaves the text where it is.
  void stop();

 protected:
  void onStop() override { callback = {}; }

 private:
  void onCompleteAnimation();

  const Ref<Group> text = insert(make<Group>());
  Ref<Tween> rise;  // the last one
  Callback<> callback;
};
