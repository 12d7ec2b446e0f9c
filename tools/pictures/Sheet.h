#pragma once

#include <filesystem>

#include "Drawings.h"
#include "Recipe.h"

/// A suffix of file names and the number of pixels that a unit has there.
struct Resolution {
  const char* suffix;
  int scale;
};
constexpr Resolution kResolutions[] = {{"", 1}, {"-ipad", 2}, {"-ipadhd", 4}};

/// Renders, trims and packs the frames; writes `target`.png and `target`.json in each resolution.
void makeSheet(const Recipe& recipe, Drawings& drawings, const std::filesystem::path& target);

/// Writes each frame as a file of its own into the folder.
void makePictures(const Recipe& recipe, Drawings& drawings, const std::filesystem::path& folder);

/// Draws every frame with its name, on grey and on a colour of the game.
void makeContactSheet(const Recipe& recipe, Drawings& drawings, const std::filesystem::path& file);
