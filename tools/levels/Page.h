#pragma once

#include <string>
#include <vector>

#include "Figures.h"

/// Writes the figures into the page `levels.md` of a folder and draws their curve beside it. Levels that were not
/// measured keep the figures that the page has, so that several people can measure their own levels at once.
void writePage(const std::string& folder, const std::vector<LevelFigures>& measured);
