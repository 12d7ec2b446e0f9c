#pragma once

#include "PageController.h"

/// Pages that follow a finger, go on when they are thrown, and end at the first and the last one.
class LineMosaicScroll : public PageController {
 public:
  struct Params {
    double scrollSize = 0;                           ///< how much is seen at once
    std::optional<double> startPosition{};           ///< to scroll to when it is started for the first time
    Callback<const PageScrollInfo&> onEnterFrame{};  ///< in every frame in which the pages move
  };
  LineMosaicScroll(Ref<LivingGroup> content, Ref<LineMosaic> model, Params params);

  double getScrollPosition() const { return -contentPosition(); }
  /// At once. Pages that were on their way stay there.
  void setScrollPosition(double position);
  using PageController::moveToPosition;
  /// Where the page begins, as a place of the content.
  virtual Point getPositionOfBuilderInModel(std::size_t index) const { return startOfPage(index); }
  /// A finger on such an object stops the pages.
  std::function<Value(TouchEvent&)> newTouchListenerForObjects(std::function<Value(TouchEvent&)> listener) override;

 protected:
  LineMosaicScroll(Ref<LivingGroup> content, Ref<LineMosaic> model, Setup setup, std::optional<double> startPosition);

  void onStart() override;
  void onDragBegan() override { setScrollPosition(getScrollPosition()); }
  void update() override;
  /// Finds out where the content is wanted and how fast it is.
  void followOrCoast();

  bool firstUpdate = true;

 private:
  const double startPosition;
  double oldPos = 0;  ///< where it was wanted before
};
