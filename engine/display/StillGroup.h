#pragma once

#include "Canvas.h"
#include "Group.h"

/// A group for what stands still. Its children are drawn once, into two pictures that show in their place from then on:
/// many layers over each other cost no more than two, and look the same over whatever moves under them. The group
/// itself may move and fade. Only light that is added beyond white looks a little different. Out of sight it keeps no
/// pictures.
class StillGroup : public Group {
 public:
  StillGroup();

  /// Draws the children anew. To be called after every change of them.
  void refresh();

  Bounds opaquePart;  ///< where nothing shows through the children: there, one picture does

  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;

 protected:
  ~StillGroup() override;

 private:
  bool hasPictures(const Canvas& canvas, const Transform& toPixels) const;
  void takePictures(Canvas& canvas, const Transform& toContent);

  Ref<Texture> passage, light;
  Bounds box;                             ///< that they fill, in its own space
  double pixelsWide = 0, pixelsHigh = 0;  ///< of a unit, when they were taken
  int losses = 0;
};
