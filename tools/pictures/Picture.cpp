/*
 * Renders SVG into a cairo surface with librsvg and works on its pixels directly: it finds the
 * visible part, copies blocks and writes PNG files. Cairo keeps a pixel as a 32-bit number with
 * alpha in the top byte and the colours multiplied by it. copy() can therefore move pixels as they
 * are, while save() needs plainColours() to undo the multiplication.
 */
#include "Picture.h"

#include <librsvg/rsvg.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <vector>

namespace {

constexpr int kBytesPerPixel = 4;
constexpr std::uint32_t kFaintestAlpha = 3;  // the ends of a glow that nobody sees don't count as visible

}  // namespace

Picture::Picture(int width, int height)
    : surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy) {
  // Cairo reports a failure through the status of the surface it returns, not with a null pointer.
  if (cairo_surface_status(surface.get()) != CAIRO_STATUS_SUCCESS) throw std::runtime_error("a picture is too large");
}

Picture Picture::render(const std::string& svg, double width, double height, int scale) {
  GError* error = nullptr;
  RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error);
  // Part of a pixel needs a whole one: 10.5 units at scale 3 are 31.5 pixels and get 32. The
  // viewport keeps the exact 31.5, so the drawing isn't stretched.
  Picture picture(static_cast<int>(std::ceil(width * scale)), static_cast<int>(std::ceil(height * scale)));
  if (handle) {
    cairo_t* canvas = cairo_create(picture.surface.get());
    const RsvgRectangle viewport{0, 0, width * scale, height * scale};
    rsvg_handle_render_document(handle, canvas, &viewport, &error);
    cairo_destroy(canvas);
    g_object_unref(handle);
  }
  // Covers both steps, as a document that can't be read leaves no handle but sets the error.
  if (error) {
    const std::string message = error->message;
    g_error_free(error);
    throw std::runtime_error(message);
  }
  // Pending drawing has to reach the memory before other methods read it directly.
  cairo_surface_flush(picture.surface.get());
  return picture;
}

Rectangle Picture::visible(int grid, int margin) const {
  int left = width(), top = height(), right = -1, bottom = -1;
  const unsigned char* row = cairo_image_surface_get_data(surface.get());
  for (int y = 0; y < height(); ++y, row += cairo_image_surface_get_stride(surface.get())) {
    for (int x = 0; x < width(); ++x) {
      std::uint32_t pixel = 0;
      std::memcpy(&pixel, row + x * kBytesPerPixel, kBytesPerPixel);
      if (pixel >> 24 <= kFaintestAlpha) continue;
      left = std::min(left, x);
      right = std::max(right, x);
      top = std::min(top, y);
      // Rows are visited downwards, so the latest one is the lowest.
      bottom = y;
    }
  }
  if (bottom < 0) return {};
  // With a grid of 4 and a margin of 1, visible columns 5 to 9 grow to 4 to 10, which are blocks 1
  // and 2: x is 4 and the width 8. The last block may reach beyond the picture if its size is no
  // multiple of the grid.
  const int firstColumn = std::max(left - margin, 0) / grid, firstRow = std::max(top - margin, 0) / grid;
  const int lastColumn = std::min(right + margin, width() - 1) / grid;
  const int lastRow = std::min(bottom + margin, height() - 1) / grid;
  return {firstColumn * grid, firstRow * grid, (lastColumn + 1 - firstColumn) * grid, (lastRow + 1 - firstRow) * grid};
}

// Replaces the pixels, transparency included, without blending. The part is cut off at the right
// and bottom edges of both pictures, but x, y and the part's corner must not be negative.
void Picture::copy(const Picture& source, const Rectangle& part, int x, int y) {
  const int columns = std::min({part.width, source.width() - part.x, width() - x});
  const int rows = std::min({part.height, source.height() - part.y, height() - y});
  cairo_surface_flush(surface.get());
  const int sourceStride = cairo_image_surface_get_stride(source.surface.get());
  const int stride = cairo_image_surface_get_stride(surface.get());
  const unsigned char* from = cairo_image_surface_get_data(source.surface.get());
  unsigned char* to = cairo_image_surface_get_data(surface.get());
  for (int row = 0; row < rows; ++row) {
    std::memcpy(to + (y + row) * stride + x * kBytesPerPixel,
                from + (part.y + row) * sourceStride + part.x * kBytesPerPixel,
                static_cast<std::size_t>(columns * kBytesPerPixel));
  }
  // Cairo has to be told of changes made behind its back.
  cairo_surface_mark_dirty(surface.get());
}

std::vector<unsigned char> Picture::plainColours() const {
  std::vector<unsigned char> colours;
  colours.reserve(static_cast<std::size_t>(width()) * static_cast<std::size_t>(height()) * kBytesPerPixel);
  const unsigned char* row = cairo_image_surface_get_data(surface.get());
  for (int y = 0; y < height(); ++y, row += cairo_image_surface_get_stride(surface.get())) {
    for (int x = 0; x < width(); ++x) {
      std::uint32_t pixel = 0;
      std::memcpy(&pixel, row + x * kBytesPerPixel, kBytesPerPixel);
      const std::uint32_t alpha = pixel >> 24;
      // The shifts give red, green and blue in the order that the PNG format expects.
      for (const int shift : {16, 8, 0}) {
        const std::uint32_t part = pixel >> shift & 0xff;
        // Adding half of alpha rounds to the nearest: a part of 64 at alpha 128 becomes 16384 /
        // 128 = 128. Fully transparent pixels become 0, which also avoids dividing by zero.
        colours.push_back(static_cast<unsigned char>(alpha ? (part * 255 + alpha / 2) / alpha : 0));
      }
      colours.push_back(static_cast<unsigned char>(alpha));
    }
  }
  return colours;
}

void Picture::save(const std::filesystem::path& file) const {
  std::filesystem::create_directories(file.parent_path());
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(width());
  image.height = static_cast<png_uint_32>(height());
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;  // the game reads such a file more than twice as fast, and it is hardly larger
  // The row stride of 0 lets libpng work it out from the width. The temporary vector lives until
  // the call returns.
  if (!png_image_write_to_file(&image, file.c_str(), false, plainColours().data(), 0, nullptr)) {
    throw std::runtime_error(file.string() + " can't be written");
  }
}
