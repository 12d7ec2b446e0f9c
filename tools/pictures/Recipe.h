#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "Expression.h"
#include "Markup.h"

/// One picture that a recipe asks for: a part in a canvas of its own.
struct Frame {
  std::string name;
  double width = 0, height = 0;
  int pixelsPerUnit = 0;  // of a single picture that exists in one resolution only
  Element part;
  Scope::Names names;    // "step" of an animation
  bool isWhole = false;  // never trimmed, though its sheet is
};

/// What the descriptor of a frame has to say, its fields in their order.
struct FixedPlace {
  bool isAnywhere = false;  // x and y are free
  int x = 0, y = 0, width = 0, height = 0, sourceX = 0, sourceY = 0;
};

struct Recipe {
  bool isSheet = false;
  int contentWidth = 0, contentHeight = 0;
  int gap = 2;
  bool isTrimmed = false;
  std::map<std::string, FixedPlace> fixed;
  std::vector<Frame> frames;  // in byte order of their names
};

/// Reads a recipe; its form is described in assets/pictures/README.md. An error names the line.
Recipe readRecipe(const std::filesystem::path& file);
