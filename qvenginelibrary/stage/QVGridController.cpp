#include "QVGridController.h"

#include <algorithm>
#include <cmath>

#include "QVStyle.h"
#include "Random.h"
#include "Shapes.h"

namespace {

QVStage::Params stageOf(const QVGridController::Params& grid) {
  const auto exit = [](std::optional<double> offset, double edge, double cell) {
    return offset ? std::optional(edge + *offset * cell) : std::nullopt;
  };
  return {.group = grid.group,
          .configuration = {.stageOffsetLeft = screenLeft - grid.offsetLeft * grid.width,
                            .stageOffsetRight = screenRight + grid.offsetRight * grid.width,
                            .stageOffsetTop = screenTop - grid.offsetTop * grid.height,
                            .stageOffsetBottom = screenBottom + grid.offsetBottom * grid.height,
                            .stageExitOffsetLeft = exit(grid.exitOffsetLeft, screenLeft, -grid.width),
                            .stageExitOffsetRight = exit(grid.exitOffsetRight, screenRight, grid.width),
                            .stageExitOffsetTop = exit(grid.exitOffsetTop, screenTop, -grid.height),
                            .stageExitOffsetBottom = exit(grid.exitOffsetBottom, screenBottom, grid.height)}};
}

QVGridController::Size sizeOf(const QVGridController::Params& grid) {
  if (grid.images.empty()) return grid.getGridDimensions ? grid.getGridDimensions() : QVGridController::Size();
  return {static_cast<int>(grid.images.front().size()), static_cast<int>(grid.images.size())};
}

int indexOf(double place, double length) { return 1 + static_cast<int>(std::floor(place / length)); }

/// 0 where there is none.
int wrapped(int index, int count, bool isRepeated) {
  if (count == 0) return 0;
  if (isRepeated) return 1 + ((index - 1) % count + count) % count;
  return index >= 1 && index <= count ? index : 0;
}

}  // namespace

std::function<Ref<DisplayObject>()> gridPicture(const ImageParams& picture) {
  return [picture] { return QVStyle->newImage(picture); };
}

QVGridController::QVGridController(const Params& params)
    : QVStage(stageOf(params)), params(params), size(sizeOf(params)) {
  loadCoordinate(params.xInitial, params.yInitial);
  update();
}

void QVGridController::update(std::optional<int>) {
  QVStage::update();
  if (group->isDestroyed()) return;  // it lies nowhere any more, and would want tiles without end
  updateBoundaryBuffer();
}

// --- columns and rows ------------------------------------------------------------------------------------------------

QVGridController::Cell QVGridController::indexForPosition(double x, double y) const {
  return {indexOf(x, params.width), indexOf(y, params.height)};
}

Point QVGridController::positionForIndex(Cell cell) const {
  return {(cell.column - 0.5) * params.width, (cell.row - 0.5) * params.height};
}

std::optional<QVGridController::Cell> QVGridController::imageIndexForIndex(Cell cell) const {
  const Cell image{wrapped(cell.column, size.columns, params.loopsX), wrapped(cell.row, size.rows, params.loopsY)};
  return image.column && image.row ? std::optional(image) : std::nullopt;
}

bool QVGridController::getOccupiedForColumnRow(Cell cell) const {
  return std::ranges::find(state, cell, &Occupied::cell) != state.end();
}

// --- what may come next ----------------------------------------------------------------------------------------------

void QVGridController::loadCoordinate(double x, double y) {
  clearBuffer();
  const Cell first = indexForPosition(x, y);
  const auto last = [](double place, double length, double cell) {
    return static_cast<int>(std::ceil((place + length) / cell));
  };
  const int lastColumn = last(x, screenWidth, params.width), lastRow = last(y, screenHeight, params.height);
  for (int column = first.column; column <= lastColumn; ++column) {
    for (int row = first.row; row <= lastRow; ++row) addBufferParamsForColumnRow({column, row});
  }
}

void QVGridController::addBufferParamsForColumnRow(Cell cell) {
  if (getOccupiedForColumnRow(cell) || !imageIndexForIndex(cell)) return;
  const Point middle = positionForIndex(cell);
  addParamsToBuffer({.triggerX = middle.x,
                     .triggerY = middle.y,
                     .triggerWidth = params.width,
                     .triggerHeight = params.height,
                     .newItem = [this, cell] { return newItem(cell); }});
}

/// All free cells of the box around the screen and around what there is, then those along its edges.
void QVGridController::updateBoundaryBuffer() {
  const Bounds frame = getInsertFrame();
  Cell first = indexForPosition(frame.xMin, frame.yMin), last = indexForPosition(frame.xMax, frame.yMax);
  for (const Occupied& there : state) {
    first = {std::min(first.column, there.cell.column), std::min(first.row, there.cell.row)};
    last = {std::max(last.column, there.cell.column), std::max(last.row, there.cell.row)};
  }

  clearBuffer();
  const auto addBlock = [this](Cell from, Cell to) {
    for (int row = from.row; row <= to.row; ++row) {
      for (int column = from.column; column <= to.column; ++column) addBufferParamsForColumnRow({column, row});
    }
  };
  const int left = first.column - 1, right = last.column + 1, top = first.row - 1, bottom = last.row + 1;
  addBlock(first, last);
  addBlock({left, first.row}, {left, last.row});
  addBlock({right, first.row}, {right, last.row});
  addBlock({first.column, bottom}, {last.column, bottom});
  addBlock({first.column, top}, {last.column, top});
  for (const Cell corner : {Cell{left, bottom}, Cell{left, top}, Cell{right, bottom}, Cell{right, top}}) {
    const bool isInTable = wrapped(corner.column, size.columns, false) && wrapped(corner.row, size.rows, false);
    if ((params.loopsX && params.loopsY) || isInTable) addBufferParamsForColumnRow(corner);
  }
}

// --- items -----------------------------------------------------------------------------------------------------------

Ref<DisplayObject> QVGridController::newItem(Cell cell) {
  const Cell index = *imageIndexForIndex(cell);
  const GridImage image =
      params.images.empty()
          ? params.getImageForCoordinates(index.column, index.row)
          : params.images[static_cast<std::size_t>(index.row - 1)].at(static_cast<std::size_t>(index.column - 1));
  const Point middle = positionForIndex(cell);
  Ref<DisplayObject> item;
  if (image.image) {
    item = image.image();
    item->x = middle.x + image.offsetX + app().random.real() * image.offsetXVariation;
    item->y = middle.y + image.offsetY + app().random.real() * image.offsetYVariation;
  } else {
    item = make<Rect>(middle.x, middle.y, params.width, params.height);
    item->isVisible = false;
  }
  const std::size_t position = params.getZIndexForItem ? params.getZIndexForItem(cell.column, cell.row) : 0;
  group->insert(position ? position : group->numChildren() + 1, item);
  state.push_back({cell, item.get()});
  return item;
}

void QVGridController::removeItem(DisplayObject& item) {
  std::erase_if(state, [&](const Occupied& there) { return there.item == &item; });
  QVStage::removeItem(item);
}
