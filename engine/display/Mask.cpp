/*
 * Turns a picture file into a mask and tells whether a touch passes it. Loading keeps the openness
 * twice: as the alpha of a white texture, and as one byte a pixel, which showsAt reads through
 * shownAt. Mask itself only places that picture, by its centre, in the group's space.
 */
#include "Mask.h"

#include "Application.h"
#include "Canvas.h"
#include "Textures.h"

namespace {
constexpr int kTouchable = 128;
}

MaskPicture::MaskPicture(Ref<Texture> picture, std::vector<unsigned char> open)
    : texture(std::move(picture)), shown(std::move(open)) {}

MaskPicture::~MaskPicture() = default;

Ref<MaskPicture> MaskPicture::load(const std::string& name, Directory directory) {
  const auto path = app().files.path(name, directory);
  const Pixels pixels = path ? readPixels(*path) : readPixels({});
  if (!pixels) return {};
  const auto count = static_cast<std::size_t>(pixels->w) * static_cast<std::size_t>(pixels->h);
  std::vector<unsigned char> shown(count);
  auto* part = static_cast<unsigned char*>(pixels->pixels);
  // Transparency hides as blackness does: brightness 200 at alpha 128 gives 200 * 128 / 255 = 100.
  // The colours turn white only after the brightness is taken from them.
  for (std::size_t i = 0; i < count; ++i, part += 4) {
    const int brightness = (part[0] + part[1] + part[2]) / 3;
    shown[i] = static_cast<unsigned char>(brightness * part[3] / 255);
    part[0] = part[1] = part[2] = 255;
    part[3] = shown[i];
  }
  Ref<Texture> texture = app().textures.fromPixels(pixels->pixels, pixels->w, pixels->h, pixels->w, pixels->h);
  return texture ? make<MaskPicture>(std::move(texture), std::move(shown)) : nullptr;
}

int MaskPicture::shownAt(double x, double y) const {
  // The range is tested in the negative so that NaN, too, ends here and not in the casts below.
  if (!(x >= 0 && y >= 0 && x < texture->pixelWidth && y < texture->pixelHeight)) return 0;
  const auto row = static_cast<std::size_t>(y), column = static_cast<std::size_t>(x);
  return shown[row * static_cast<std::size_t>(texture->pixelWidth) + column];
}

Bounds Mask::box() const {
  const double width = picture->texture->pixelWidth, height = picture->texture->pixelHeight;
  return {-width / 2, -height / 2, width / 2, height / 2};
}

Transform Mask::transform() const { return Transform::placed({x, y}, xScale, yScale, rotation); }

bool Mask::showsAt(Point point) const {
  if (!picture) return true;
  // Taking off the corner of the box turns a place counted from the centre into a pixel: in a
  // picture 64 wide, x = 0 is column 32.
  const std::optional<Point> inside = transform().pointInside(point);
  return inside && picture->shownAt(inside->x - box().xMin, inside->y - box().yMin) >= kTouchable;
}
