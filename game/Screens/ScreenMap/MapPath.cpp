#include "MapPath.h"

#include <span>

#include "Patterns.h"
#include "Places.h"
#include "QVStyle.h"
#include "Textures.h"

namespace {

constexpr double kScale = 2;  // of the drawings
constexpr int kBridge = 0;    // the layer that keeps its colours
constexpr bool kBelow = true;

struct Picture {
  const char *sheet, *name;
  int layer;
  bool isBelow = false;  ///< in the colour of the screen below
};

// What the ways are drawn with, from the bottom to the top.

constexpr Picture kPath1[] = {
    {"Path1a", "path1_layer1a", 1}, {"Path1a", "path1_layer1b", 1}, {"Path1a", "path1_layer1c", 1},
    {"Path1a", "path1_layer1d", 1}, {"Path1a", "path1_layer1e", 1}, {"Path1a", "path1_layer2", 2},
    {"Path1b", "path1_layer3", 3},  {"Path1b", "path1_layer4", 4},
};

constexpr Picture kPath2[] = {
    {"Path2a", "path2_layer1a", 1}, {"Path2a", "path2_layer1b", 1}, {"Path2a", "path2_layer1c", 1},
    {"Path2a", "path2_layer1d", 1}, {"Path2a", "path2_layer2", 2},  {"Path2b", "path2_layer3a", 3},
    {"Path2b", "path2_layer3b", 3}, {"Path2b", "path2_layer4", 4},
};

constexpr Picture kPath3[] = {
    {"Path3a", "path3_layer1a", 1},         {"Path3a", "path3_layer1b", 1},         {"Path3a", "path3_layer2b", 2},
    {"Path3a", "path3_layer2", 2, kBelow},  {"Path3b", "path3_layer3ba", 3},        {"Path3b", "path3_layer3bb", 3},
    {"Path3b", "path3_layer3a", 3, kBelow}, {"Path3b", "path3_layer3b", 3, kBelow}, {"Path3b", "path3_layer5", kBridge},
    {"Path3b", "path3_layer4b", 4},         {"Path3b", "path3_layer4a", 4, kBelow},
};

constexpr Picture kPath4[] = {
    {"Path4a", "path4_layer1a", 1}, {"Path4a", "path4_layer1b", 1}, {"Path4a", "path4_layer1c", 1},
    {"Path4a", "path4_layer2", 2},  {"Path4b", "path4_layer3a", 3}, {"Path4b", "path4_layer3b", 3},
    {"Path4c", "path4_layer4", 4},
};

constexpr Picture kPath5[] = {
    {"Path5a", "path5_layer1a", 1}, {"Path5a", "path5_layer1b", 1}, {"Path5a", "path5_layer1c", 1},
    {"Path5a", "path5_layer1d", 1}, {"Path5a", "path5_layer2", 2},  {"Path5b", "path5_layer3a", 3},
    {"Path5b", "path5_layer3b", 3}, {"Path5b", "path5_layer4", 4},
};

constexpr std::span<const Picture> kPaths[] = {kPath1, kPath2, kPath3, kPath4, kPath5};

constexpr ThemePalette kTints[] = {
    {rgb(255, 53, 91), rgb(209, 54, 255), rgb(97, 187, 45), rgb(87, 197, 255)},
    {rgb(231, 17, 37), rgb(227, 70, 255), rgb(163, 233, 81), rgb(31, 178, 255)},
    {rgb(255, 141, 141), rgb(227, 70, 255), rgb(240, 255, 112), rgb(31, 178, 255)},
    {rgb(147, 17, 38), rgb(179, 25, 212), rgb(75, 134, 21), rgb(40, 108, 176)},
};

std::string sheetOf(const Picture& picture) { return std::string(mapResourcesFolder) + picture.sheet + "-sheet.png"; }

/// Light and shadow lie in the third layer.
BlendMode blendModeOf(int layer, ColorTheme color) {
  if (layer != 3) return BlendMode::kNormal;
  switch (color) {
    case ColorTheme::kRed:
      return BlendMode::kNormal;
    case ColorTheme::kPurple:
      return BlendMode::kMultiply;
    case ColorTheme::kGreen:
    case ColorTheme::kBlue:
      return BlendMode::kScreen;
  }
  return BlendMode::kNormal;
}

}  // namespace

Ref<Group> newPath(ColorTheme color, int pathType, std::optional<ColorTheme> nextColor) {
  auto path = make<Group>();
  path->xScale = path->yScale = kScale;
  for (const Picture& picture : kPaths[pathType - 1]) {
    const auto image = path->insert(QVStyle->newImage({.name = picture.name, .imageSheet = sheetOf(picture)}));
    if (picture.layer == kBridge) continue;
    const ColorTheme theme = picture.isBelow ? nextColor.value_or(color) : color;
    image->fill = kTints[picture.layer - 1][theme];
    image->blendMode = blendModeOf(picture.layer, theme);
  }
  return path;
}

void readPathAhead(int pathType) {
  for (const Picture& picture : kPaths[pathType - 1]) app().textures.readAhead(sheetOf(picture));
}

void readPathsAround(int level) {
  const int middle = Patterns::getMapScreenByLevel(level);
  for (const int index : {middle - 1, middle, middle + 1}) {
    if (const MapScreenPattern* const pattern = Patterns::layer(index)) readPathAhead(pattern->pathType);
  }
}
