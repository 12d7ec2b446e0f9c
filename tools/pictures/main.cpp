// Makes pictures from a recipe:  picturemaker RECIPE FONT TARGET CONTACT_SHEET DEPENDENCIES
//
// TARGET is the sheet's path without an ending, or the folder for single pictures and fonts. DEPENDENCIES is a file
// that tells the build what the pictures were made from.
#include <fstream>
#include <iostream>

#include "BitmapFont.h"
#include "Sheet.h"

namespace {

/// The drawings lie in the folder that holds the recipes' folder "sheets".
std::filesystem::path drawingsFolder(const std::filesystem::path& recipe) {
  std::filesystem::path folder = std::filesystem::absolute(recipe).parent_path();
  while (folder.filename() != "sheets" && folder.has_relative_path()) folder = folder.parent_path();
  return folder.parent_path() / "drawings";
}

void writeDependencies(const std::filesystem::path& file, const std::filesystem::path& made, const Drawings& drawings) {
  std::ofstream list(file);
  list << made.string() << ':';
  for (const std::filesystem::path& drawing : drawings.filesRead()) list << " \\\n  " << drawing.string();
  list << '\n';
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 6) {
    std::cerr << "usage: picturemaker RECIPE FONT TARGET CONTACT_SHEET DEPENDENCIES\n";
    return 2;
  }
  const std::filesystem::path file = arguments[1], target = arguments[3], contactSheet = arguments[4];
  try {
    Fonts fonts(arguments[2]);
    Drawings drawings(drawingsFolder(file), fonts);
    if (file.extension() == ".font") {
      makeBitmapFont(file, arguments[2], fonts, target, contactSheet);
    } else {
      const Recipe recipe = readRecipe(file);
      (recipe.isSheet ? makeSheet : makePictures)(recipe, drawings, target);
      makeContactSheet(recipe, drawings, contactSheet);
    }
    writeDependencies(arguments[5], contactSheet, drawings);
  } catch (const std::exception& error) {
    std::cerr << file.string() << ": " << error.what() << '\n';
    return 1;
  }
  return 0;
}
