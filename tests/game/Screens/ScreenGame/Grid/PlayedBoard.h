#pragma once

#include <string>
#include <vector>

#include "GameModules.h"
#include "GameNotifications.h"
#include "Grid.h"
#include "LibraryModules.h"
#include "Modules.h"
#include "QVAudio.h"
#include "TestApplication.h"
#include "Touches.h"

/// A board without a level around it, and a finger to play on it. Cells are counted from the top left of those that can
/// be seen, from 1.
class PlayedBoard : public TestApplication {
 protected:
  PlayedBoard() {
    addLibraryModules();
    addGameModules();
    app().modules.load("QVStyleConfig");
    QVAudio->setEnableSfx(false);
  }

  struct Cell {
    int col, row;
  };

  static GridParams paramsFor(const GridLayout& layout, int moves = 20) {
    return {.columns = 7,
            .rows = 9,
            .rowsOffset = 9,
            .blockWidth = 44,
            .blockHeight = 44,
            .initialConfiguration = &layout,
            .moves = moves};
  }
  /// Begins a play and waits until the board is at rest.
  void begin(const GridParams& params, const Wave& wave = {.blocks = {1, 2, 3, 4, 5, 6}}) {
    grid = make<Grid>(params);
    app().stage.insert(grid);
    grid->x = 7;
    grid->y = -320;
    grid->addEventListeners();
    grid->setBlocks(wave);
    grid->init();
    rest();
  }
  /// Until the player may go on; false when that never comes.
  bool rest(double longest = 30000) {
    for (double time = 0; time < longest; time += 50) {
      advance(50);
      if (grid->isAtRest()) return true;
    }
    return false;
  }

  Block* at(Cell cell) const { return grid->space.at(cell.col, cell.row + 9); }
  Point placeOf(Cell cell) const { return grid->localToContent({(cell.col - 0.5) * 44, (cell.row + 9 - 0.5) * 44}); }
  void touch(TouchPhase phase, Cell cell, TouchId finger = 1) { app().touches.feed(phase, placeOf(cell), finger); }
  /// Links the cells without lifting the finger.
  void draw(const std::vector<Cell>& cells) {
    touch(TouchPhase::kBegan, cells.front());
    for (std::size_t i = 1; i < cells.size(); ++i) touch(TouchPhase::kMoved, cells[i]);
  }
  void link(const std::vector<Cell>& cells) {
    draw(cells);
    touch(TouchPhase::kEnded, cells.back());
  }

  /// The visible cells as a layout writes them, rows from the top.
  std::string describe() const {
    std::string text;
    for (int row = 1; row <= 9; ++row) {
      for (int col = 1; col <= 7; ++col) {
        const Block* const block = at({col, row});
        text += block ? "abcdefgOlp"[static_cast<std::size_t>(block->type)] : '_';
      }
      text += '\n';
    }
    return text;
  }
  /// What is wrong with the board; empty when every cell holds one block or none and all else agrees with that.
  std::string faults() const {
    std::string found;
    int counts[std::size(kBlockTypeNames)] = {};
    for (const Ref<Block>& block : grid->space.all()) {
      ++counts[static_cast<std::size_t>(block->type)];
      if (!grid->space.holds(*block)) found += "a block lies in two cells\n";
      if (block->isLeaving) found += "a block stays though it was taken\n";
      const Point corner = grid->space.positionForCoordinates(block->col, block->row);
      if (grid->isAtRest() && (block->x != corner.x || block->y != corner.y)) {
        found += "a block lies " + numberText(block->x - corner.x) + ", " + numberText(block->y - corner.y) +
                 " beside its cell " + numberText(block->col) + ", " + numberText(block->row - 9) + "\n";
      }
    }
    for (std::size_t i = 0; i < std::size(counts); ++i) {
      if (counts[i] != grid->space.blocksCount(static_cast<BlockType>(i))) found += "the counts are wrong\n";
    }
    if (grid->isAtRest() && !grid->available.checkIfHasMovesAvailable()) found += "there is nothing to do\n";
    return found;
  }

  Ref<Grid> grid;
};
