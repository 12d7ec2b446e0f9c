#pragma once

#include <cairo.h>

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

struct Rectangle {
  int x = 0, y = 0, width = 0, height = 0;

  bool contains(const Rectangle& other) const {
    return x <= other.x && y <= other.y && other.x + other.width <= x + width && other.y + other.height <= y + height;
  }
};

/// Pixels with transparency.
class Picture {
 public:
  Picture(int width, int height);

  /// Renders an SVG document; a unit becomes `scale` pixels.
  static Picture render(const std::string& svg, double width, double height, int scale);

  int width() const { return cairo_image_surface_get_width(surface.get()); }
  int height() const { return cairo_image_surface_get_height(surface.get()); }
  cairo_surface_t* pixels() const { return surface.get(); }

  /// The part of the picture that can be seen with a `margin` around it, grown to whole blocks of `grid` pixels; empty
  /// if there is none.
  Rectangle visible(int grid, int margin) const;

  /// Copies a part of another picture, pixel by pixel.
  void copy(const Picture& source, const Rectangle& part, int x, int y);
  void save(const std::filesystem::path& file) const;

 private:
  /// Red, green, blue and alpha of each pixel, not multiplied.
  std::vector<unsigned char> plainColours() const;

  std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface;
};
