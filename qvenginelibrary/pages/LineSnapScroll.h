#pragma once

#include "PageController.h"

/// Pages that are turned one by one: a swipe goes on to the next one, or back. The focused one comes to rest with its
/// beginning at the container's origin.
class LineSnapScroll : public PageController {
 public:
  struct Params {
    double scrollSize = 0;  ///< how much is seen at once
    std::size_t focusedIndex = 1;
    const SoundInfo* snapSound = nullptr;
    Callback<const PageScrollInfo&> onEnterFrame{};  ///< in every frame in which the pages move
  };
  LineSnapScroll(Ref<LivingGroup> content, Ref<LineMosaic> model, Params params);

  std::size_t getFocusedIndex() const { return focusedIndex; }
  /// Moves the pages to that one or the nearest there is, as soon as no finger holds them.
  void focusOnItem(std::size_t index);
  /// Brings the focused page to its place, even if it is there.
  void snap();

 protected:
  void onStart() override;
  void onStop() override;
  void update() override;
  void onDragEnded(double distance) override;

 private:
  /// Of the content, with the focused page at its place.
  double restingPlace() const;

  std::size_t focusedIndex;
  bool needsSnap = false;
};
