#pragma once

#include <array>
#include <optional>
#include <stdexcept>
#include <string_view>

#include "BoardVocabulary.h"

inline constexpr int kGridColumns = 7, kGridRows = 9;

/// A board as a level begins, or where its ooze lies: one letter for each cell, rows from the top.
/// Creatures fall, and slide down beside walls; what walls enclose is never refilled.
///
///     _       empty; the refill fills it     O       wall
///     a to f  creature of colour 1 to 6      l, L    destructible wall with 1 or 2 hit points
///     g       white creature                 p       pill
using GridLayout = std::array<std::string_view, kGridRows>;

struct LayoutBlock {
  BlockType type{};
  int hitPoints = 0;  ///< of a destructible wall
};
/// What a letter stands for; nothing for an empty cell. Raises an error for a letter that means none.
constexpr std::optional<LayoutBlock> layoutBlock(char letter) {
  switch (letter) {
    case '_':
      return {};
    case 'O':
      return {{BlockType::kWallBlockType1}};
    case 'l':
      return {{BlockType::kDestructableWallBlockType1, 1}};
    case 'L':
      return {{BlockType::kDestructableWallBlockType1, 2}};
    case 'g':
      return {{BlockType::kDoubleBlockType1}};
    case 'p':
      return {{BlockType::kBlockerBlockType2}};
    default:
      if (letter < 'a' || letter > 'f') throw std::invalid_argument("unknown cell");
      return {{kSingleBlockTypes[static_cast<std::size_t>(letter - 'a')]}};
  }
}

/// From a picture of its cells. One that has another size or other letters doesn't compile.
consteval GridLayout layout(const char (&cells)[kGridColumns * kGridRows + 1]) {
  GridLayout rows;
  for (std::size_t row = 0; row < kGridRows; ++row) rows[row] = {cells + row * kGridColumns, kGridColumns};
  for (const std::string_view row : rows) {
    for (const char letter : row) layoutBlock(letter);
  }
  return rows;
}
