/*
 * Draws the children into two textures and shows those for as long as they fit. `draw` decides
 * anew each time: a turned, mirrored, masked or wireframe group is drawn child by child, and one
 * out of sight gives its pictures up. `light` is taken last and only after `passage`, so it alone
 * tells whether both are there; when one can't be made, the children are drawn as usual.
 */
#include "StillGroup.h"

#include <cmath>

#include "Application.h"
#include "Canvas.h"
#include "Textures.h"

namespace {
constexpr double kRounding = 0.001;  // of a pixel
}

StillGroup::StillGroup() = default;
StillGroup::~StillGroup() = default;

void StillGroup::refresh() { passage = light = {}; }

void StillGroup::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  const Transform toPixels = canvas.contentToPixels() * toContent;
  const bool isUpright = toPixels.b == 0 && toPixels.c == 0 && toPixels.a > 0 && toPixels.d > 0;
  if (!isUpright || mask.picture || canvas.isWireframe) return Group::draw(canvas, toContent, shownAlpha);
  if (!canvas.canBeSeen(toPixels.apply((light ? box : localBounds()).corners()))) return refresh();
  if (!hasPictures(canvas, toPixels)) takePictures(canvas, toContent);
  if (!light) return Group::draw(canvas, toContent, shownAlpha);
  canvas.drawParts(*passage, *light, box, opaquePart, toContent, shownAlpha);
}

bool StillGroup::hasPictures(const Canvas& canvas, const Transform& toPixels) const {
  // The place is not compared, so the group may move with the same pictures; another scale needs
  // new ones.
  return light && losses == canvas.losses() && pixelsWide == toPixels.a && pixelsHigh == toPixels.d;
}

void StillGroup::takePictures(Canvas& canvas, const Transform& toContent) {
  refresh();
  const Transform toPixels = canvas.contentToPixels() * toContent;
  const Bounds seen = toPixels.apply(localBounds());
  // The edges go out to whole pixels. The rounding keeps a box from 10.0004 to 20.0004 at 10
  // pixels instead of 11.
  const double left = std::floor(seen.xMin + kRounding), top = std::floor(seen.yMin + kRounding);
  const double width = std::ceil(seen.xMax - kRounding) - left, height = std::ceil(seen.yMax - kRounding) - top;
  const Transform toPicture = Transform{1, 0, 0, 1, -left, -top} * canvas.contentToPixels();

  const auto take = [&](Canvas::Part part) {
    Ref<Texture> picture = app().textures.makeTarget(static_cast<int>(width), static_cast<int>(height), width, height);
    if (!picture) return picture;
    canvas.pushTexture(*picture, toPicture, part);
    // Drawn at full alpha: that of the group is applied when the pictures are shown, so fading
    // needs no new ones.
    drawChildren(canvas, toContent, 1);
    canvas.popTexture();
    return picture;
  };
  passage = take(Canvas::Part::kPassage);
  if (passage) light = take(Canvas::Part::kLight);
  box = toPixels.inverse().apply(Bounds{left, top, left + width, top + height});
  pixelsWide = toPixels.a;
  pixelsHigh = toPixels.d;
  losses = canvas.losses();
}
