#pragma once

#include <filesystem>

#include "Drawings.h"
#include "Recipe.h"

/// A suffix of file names and the number of pixels that a unit has there. The image of a sheet may have more than its
/// descriptor counts, since the game goes by their ratio: "-ipad" is also shown by phones with 3.4 pixels a unit.
struct Resolution {
  const char* suffix;
  int scale;
  int pixelsOfSheet;
};
constexpr Resolution kResolutions[] = {{"", 1, 1}, {"-ipad", 2, 3}, {"-ipadhd", 4, 4}};

/// Renders, trims and packs the frames; writes `target`.png and `target`.json in each resolution.
void makeSheet(const Recipe& recipe, Drawings& drawings, const std::filesystem::path& target);

/// Writes each frame as a file of its own into the folder.
void makePictures(const Recipe& recipe, Drawings& drawings, const std::filesystem::path& folder);

/// Draws every frame with its name, on grey and on a colour of the game.
void makeContactSheet(const Recipe& recipe, Drawings& drawings, const std::filesystem::path& file);
