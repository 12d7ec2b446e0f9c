#pragma once

#include <vector>

#include "Picture.h"

struct PackedItem {
  Rectangle place;
  bool isFixed = false;  // it stays where it is
};

/// Finds a place for every item, `gap` units apart; the same items always get the same places.
/// Answers false if it finds no way to fit them all.
bool pack(std::vector<PackedItem>& items, int width, int height, int gap);
