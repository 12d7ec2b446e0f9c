#pragma once

#include "LineMosaicScroll.h"

/// Pages of which one always comes to rest with its middle at the container's origin: the focused one. They can be
/// pulled beyond the first and the last one, and come back. Each line holds one page.
class LineMosaicSnapScroll : public LineMosaicScroll {
 public:
  struct Params {
    double scrollSize = 0;                  ///< how much can be touched, from the origin on
    Point touchAreaOffset{};                ///< moves that
    std::optional<double> startPosition{};  ///< to scroll to when it is started for the first time
    std::size_t focusedIndex = 1;
    std::size_t leftFocusOffset = 0, rightFocusOffset = 0;  ///< so many pages at each end never have the focus
    double borderOffset = 0;                                ///< by so much earlier the pages resist the finger
    const SoundInfo* snapSound = nullptr;
    Callback<const PageScrollInfo&> onEnterFrame{};  ///< in every frame in which the pages move
  };
  LineMosaicSnapScroll(Ref<LivingGroup> content, Ref<LineMosaic> model, Params params);

  std::size_t getFocusedIndex() const { return focusedIndex; }
  /// Whether a finger moves the pages, or they still go on from that. The next focus is not settled yet.
  bool isTurning() const { return !snappingContent && (drag || vel != 0); }
  /// Moves the pages there, or to the nearest one that can have the focus; not while they come to rest.
  void focusOnItem(std::size_t index);
  /// The middle of the page, as a place of the content.
  Point getPositionOfBuilderInModel(std::size_t index) const override { return middleOfPage(index); }
  std::function<Value(TouchEvent&)> newTouchListenerForObjects(std::function<Value(TouchEvent&)> listener) override {
    return PageController::newTouchListenerForObjects(std::move(listener));
  }

 protected:
  void update() override;

 private:
  void snap(std::size_t index);
  double withResistance(double position);
  double sizeOfPages(std::size_t first, std::size_t last) const;

  std::size_t focusedIndex;
  const std::size_t leftFocusOffset, rightFocusOffset;
  const double borderOffset;
};
