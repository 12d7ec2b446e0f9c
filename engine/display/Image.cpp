/*
 * Shows a rectangular part of a texture, either a whole picture or one frame of a sheet. A frame
 * may have been trimmed of its empty margins; `source` then still knows the untrimmed size.
 * Measuring can go by that whole size, while drawing goes by the trimmed box.
 */
#include "Image.h"

#include "Application.h"
#include "Canvas.h"
#include "Console.h"
#include "Group.h"
#include "Textures.h"

namespace {

void warnOfTrimming(const char* property) {
  app().console.print(std::string("WARNING: Setting ") + property + " on a trimmed image.");
}

}  // namespace

// The drawn size starts as the frame's and changes with the setters, while `source` keeps the
// original measures.
Image::Image(std::string label, Ref<Texture> picture, const Bounds& partOfPicture, SheetFrame frame, bool plain)
    : name(std::move(label)),
      texture(std::move(picture)),
      part(partOfPicture),
      source(frame),
      drawnWidth(frame.width),
      drawnHeight(frame.height),
      isPlain(plain) {}

Image::~Image() = default;

Ref<Image> Image::fromFile(const std::string& name, Directory directory) {
  Ref<Image> image = fromTexture(app().textures.load(name, directory));
  // `fromTexture` leaves the name empty, so it is filled in here.
  if (image) image->name = name;
  return image;
}

Ref<Image> Image::fromFile(const std::string& name, double width, double height, Directory directory) {
  Ref<Image> image = fromFile(name, directory);
  if (!image) return {};
  image->setWidth(width);
  image->setHeight(height);
  return image;
}

Ref<Image> Image::fromSheet(const ImageSheet& sheet, int number, bool plain) {
  // A number without a frame gives an empty reference, not an error.
  const SheetFrame* frame = sheet.info->frame(number);
  if (!frame) return {};
  return make<Image>(sheet.info->nameOf(number), sheet.texture, sheet.info->partOf(*frame), *frame, plain);
}

Ref<Image> Image::fromTexture(Ref<Texture> texture) {
  if (!texture) return {};
  // The size comes from the texture's units, while the part is given in fractions from 0 to 1.
  const SheetFrame whole{.width = texture->unitWidth, .height = texture->unitHeight};
  return make<Image>(std::string(), std::move(texture), Bounds{0, 0, 1, 1}, whole, false);
}

// With a source width of 100 and a frame of 80, an image that measures the whole answers 100, even
// after `setWidth(40)`.
double Image::width() const { return measuresWhole() ? source.sourceWidth.value_or(drawnWidth) : drawnWidth; }
double Image::height() const { return measuresWhole() ? source.sourceHeight.value_or(drawnHeight) : drawnHeight; }

void Image::setWidth(double width) {
  // It only warns: the drawn width changes all the same.
  if (measuresWhole() && source.sourceWidth) warnOfTrimming("width");
  drawnWidth = width;
}

void Image::setHeight(double height) {
  if (measuresWhole() && source.sourceHeight) warnOfTrimming("height");
  drawnHeight = height;
}

Bounds Image::localBounds() const {
  const Bounds box = measuresWhole() ? source.box(anchorX, anchorY) : source.drawnBox(anchorX, anchorY);
  return box.scaledBy(horizontalFactor(), verticalFactor());
}

// When measuring the whole, the parent decides just the place; its scale and rotation do not enter
// the size. An image 100 wide in a group scaled by 2 still gives a box 100 wide.
Bounds Image::contentBounds() const {
  if (!measuresWhole() || isDestroyed()) return DisplayObject::contentBounds();
  Transform own = DisplayObject::transform();
  const Point place = parent() ? parent()->localToContent({x, y}) : Point{x, y};
  own.x = place.x;
  own.y = place.y;
  const double w = width(), h = height();
  return own.apply(Bounds{-anchorX * w, -anchorY * h, (1 - anchorX) * w, (1 - anchorY) * h});
}

void Image::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  // Takes the trimmed box even when the whole is measured: `part` holds no margins, and stretching
  // it over the full size would distort the picture.
  const Bounds box = source.drawnBox(anchorX, anchorY).scaledBy(horizontalFactor(), verticalFactor());
  canvas.draw({texture.get(), part, box}, toContent, shownFill(shownAlpha), blendMode);
}
