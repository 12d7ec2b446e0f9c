#pragma once

#include <array>
#include <string_view>

inline constexpr int kGridColumns = 7, kGridRows = 9;

/// A board as a level begins, or where its ooze lies: one letter for each cell, rows from the top.
///
///     _       empty; the refill fills it     O       wall
///     a to f  creature of colour 1 to 6      l, L    destructible wall with 1 or 2 hit points
///     g       white creature                 p       pill
using GridLayout = std::array<std::string_view, kGridRows>;

extern const GridLayout Grid1, Grid2, Grid3, Grid4;
