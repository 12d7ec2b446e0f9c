#pragma once

#include <deque>
#include <vector>

#include "QVGridController.h"

/// An endless strip of pictures that moves across the screen, upright or level. Each picture is made when it comes onto
/// the screen and ends when it has left. The strip moves only when it is told to.
///
///     auto clouds = insert(make<QVMovingBackground>(
///         {.images = {{.image = gridPicture({.name = "cloud", .imageSheet = kHomeSheet}), .offsetX = 40}},
///          .sense = {-1, 0},
///          .velocity = 2}));
///     app().events.addListener("frame", *clouds, [clouds = clouds.get()] { clouds->moveBackground(); });
class QVMovingBackground : public Group {
 public:
  struct Params {
    /// One after the other, again and again. The offset along the strip is the gap to the next picture, the other one
    /// leads aside.
    std::vector<GridImage> images{};
    Point sense{};        ///< where to: across or up and down, of any length
    double velocity = 0;  ///< units per step; a negative one leads back
  };

  explicit QVMovingBackground(Params params);

  /// One step.
  void moveBackground();
  void moveBackground(double newVelocity) {
    setVelocity(newVelocity);
    moveBackground();
  }
  void setVelocity(double newVelocity) { velocity = newVelocity; }

 private:
  struct Piece {
    Ref<DisplayObject> image;
    std::size_t number;  ///< of its picture
    double gap;          ///< to the piece that is put beside it
  };
  enum class End { kLow, kHigh };  ///< on the left or at the top, on the right or at the bottom

  void initialize();
  Piece infoToImage(std::size_t number);
  void removeWhatHasLeft();
  void grow(End end, double overlap);
  bool leavesGap(End end) const;
  /// Where the next piece will begin.
  double edge(End end) const;

  double halfLength(const DisplayObject& image) const;
  bool isOnScreen(const DisplayObject& image) const;

  const std::vector<GridImage> images;
  const bool isVertical;
  double DisplayObject::*const place;  // along the strip
  const double sense;
  double velocity;
  std::deque<Piece> strip;  // from the low end to the high one
};
