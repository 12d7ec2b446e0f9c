#pragma once

#include <vector>

#include "QVStage.h"

struct ImageParams;

/// What a cell of the grid shows: a picture, or whatever a function makes. Without either it stays empty.
struct GridImage {
  /// `{.image = gridPicture({.name = "hills", .imageSheet = kHomeSheet})}`
  std::function<Ref<DisplayObject>()> image{};
  double offsetX = 0, offsetY = 0;                    ///< from the middle of the cell
  double offsetXVariation = 0, offsetYVariation = 0;  ///< and up to so much more, by chance
};
std::function<Ref<DisplayObject>()> gridPicture(const ImageParams& picture);

/// Covers a group with cells of equal size, of which there are only those near the screen. Columns and rows count from
/// 1 at the group's origin, and go on below that. The pictures repeat without end, unless they are told not to.
class QVGridController : public QVStage {
 public:
  struct Size {
    int columns = 0, rows = 0;
  };

  struct Params {
    Ref<Group> group{};
    std::vector<std::vector<GridImage>> images{};  ///< row by row
    // Or, without `images`, how many there are and what they are.
    std::function<Size()> getGridDimensions{};
    std::function<GridImage(int column, int row)> getImageForCoordinates{};
    double width = 320, height = 480;  ///< of a cell
    /// How far beyond the screen cells are made, in cells.
    double offsetLeft = 0, offsetRight = 0, offsetTop = 0, offsetBottom = 0;
    /// How far beyond it they leave; absent is the same.
    std::optional<double> exitOffsetLeft{}, exitOffsetRight{}, exitOffsetTop{}, exitOffsetBottom{};
    double xInitial = 0, yInitial = 0;  ///< what lies in the corner of the screen when it begins, in the group
    bool loopsX = true, loopsY = true;
    /// The position in the group for a new item; 0 is on top.
    std::function<std::size_t(int column, int row)> getZIndexForItem{};
  };

  explicit QVGridController(const Params& params);

  void update(std::optional<int> tick = {}) override;
  /// Gets the cells ready that a screen with this point in its corner shows.
  void loadCoordinate(double x, double y);

  struct Cell {
    int column = 0, row = 0;
    bool operator==(const Cell&) const = default;
  };
  Cell indexForPosition(double x, double y) const;
  /// The middle of a cell.
  Point positionForIndex(Cell cell) const;
  /// Which of the pictures a cell shows; nothing beyond the last.
  std::optional<Cell> imageIndexForIndex(Cell cell) const;
  bool getOccupiedForColumnRow(Cell cell) const;

 protected:
  void removeItem(DisplayObject& item) override;

 private:
  void addBufferParamsForColumnRow(Cell cell);
  Ref<DisplayObject> newItem(Cell cell);
  void updateBoundaryBuffer();

  const Params params;
  const Size size;
  struct Occupied {
    Cell cell;
    const DisplayObject* item;
  };
  std::vector<Occupied> state;
};
