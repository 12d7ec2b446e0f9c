#pragma once

#include <array>
#include <stdexcept>
#include <string_view>

inline constexpr int kGridColumns = 7, kGridRows = 9;

/// A board as a level begins, or where its ooze lies: one letter for each cell, rows from the top.
///
///     _       empty; the refill fills it     O       wall
///     a to f  creature of colour 1 to 6      l, L    destructible wall with 1 or 2 hit points
///     g       white creature                 p       pill
using GridLayout = std::array<std::string_view, kGridRows>;

/// From a picture of its cells. One that has another size or other letters doesn't compile.
consteval GridLayout layout(const char (&cells)[kGridColumns * kGridRows + 1]) {
  GridLayout rows;
  for (std::size_t row = 0; row < kGridRows; ++row) rows[row] = {cells + row * kGridColumns, kGridColumns};
  for (const std::string_view row : rows) {
    if (row.find_first_not_of("_OlLabcdefgp") != row.npos) throw std::invalid_argument("unknown cell");
  }
  return rows;
}
