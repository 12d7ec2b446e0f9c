/*
 * Shows the frames of a recipe with their names below them, once on each ground, one ground under
 * the other. The frames are rendered first, because their sizes decide the rows and the rows
 * decide the height of the sheet. The cells are arranged only once, and every ground draws them at
 * the same coordinates.
 */
#include <algorithm>
#include <cmath>

#include "Picture.h"
#include "Sheet.h"

namespace {

constexpr int kScale = 2;
constexpr int kWidth = 1600;
constexpr int kMargin = 16;
constexpr int kLabelHeight = 16;
// An estimate for kLabelSize, used to keep long names apart; the two have to change together.
constexpr double kCharacterWidth = 6.5;
constexpr double kLabelSize = 13;

struct Ground {
  double red, green, blue;
};
constexpr Ground kGrounds[] = {{0.5, 0.5, 0.5}, {0.29, 0.10, 0.42}};

struct Cell {
  Picture picture;
  std::string name;
  int x, y;
};

/// The frames in rows from left to right, as words on a page. Answers the height.
int arrange(std::vector<Cell>& cells) {
  int x = kMargin, y = kMargin, rowHeight = 0;
  for (Cell& cell : cells) {
    const int label = static_cast<int>(std::ceil(static_cast<double>(cell.name.size()) * kCharacterWidth));
    const int width = std::max(cell.picture.width(), label);
    // The first cell of a row stays even if it is too wide, or it would leave an empty row behind.
    // Two cells 800 wide don't share a row: the second would start at 832 and need 832 + 800 + 16
    // = 1648.
    if (x > kMargin && x + width + kMargin > kWidth) {
      x = kMargin;
      y += rowHeight + kMargin;
      rowHeight = 0;
    }
    cell.x = x;
    cell.y = y;
    x += width + kMargin;
    rowHeight = std::max(rowHeight, cell.picture.height() + kLabelHeight);
  }
  return y + rowHeight + kMargin;
}

void draw(cairo_t* canvas, const Cell& cell) {
  const double right = cell.picture.width(), bottom = cell.picture.height();
  cairo_save(canvas);
  cairo_translate(canvas, cell.x, cell.y);
  cairo_set_source_rgba(canvas, 1, 1, 1, 0.25);
  cairo_set_line_width(canvas, 1);
  // Half a pixel outwards puts the line exactly on the row of pixels around the picture, sharp and
  // without covering it.
  cairo_rectangle(canvas, -0.5, -0.5, right + 1, bottom + 1);
  cairo_stroke(canvas);
  cairo_set_source_surface(canvas, cell.picture.pixels(), 0, 0);
  cairo_paint(canvas);
  cairo_set_source_rgb(canvas, 1, 1, 1);
  cairo_move_to(canvas, 0, bottom + kLabelHeight - 3);
  cairo_show_text(canvas, cell.name.c_str());
  cairo_restore(canvas);
}

}  // namespace

void makeContactSheet(const Recipe& recipe, Drawings& drawings, const std::filesystem::path& file) {
  std::vector<Cell> cells;
  for (const Frame& frame : recipe.frames) {
    const std::string svg = drawings.document(frame.part, frame.width, frame.height, frame.names);
    cells.push_back({Picture::render(svg, frame.width, frame.height, kScale), frame.name, 0, 0});
  }
  const int height = arrange(cells);
  Picture sheet(kWidth, height * static_cast<int>(std::size(kGrounds)));
  cairo_t* canvas = cairo_create(sheet.pixels());
  cairo_select_font_face(canvas, drawings.fontFamily().c_str(), CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
  cairo_set_font_size(canvas, kLabelSize);
  for (const Ground& ground : kGrounds) {
    cairo_set_source_rgb(canvas, ground.red, ground.green, ground.blue);
    cairo_rectangle(canvas, 0, 0, kWidth, height);
    cairo_fill(canvas);
    for (const Cell& cell : cells) draw(canvas, cell);
    // Moves the origin down by one ground, so that the next one can use the same coordinates.
    cairo_translate(canvas, 0, height);
  }
  cairo_destroy(canvas);
  sheet.save(file);
}
