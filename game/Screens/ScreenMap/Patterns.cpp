#include "Patterns.h"

#include <algorithm>

#include "GameLevels.h"

namespace {

using Item = MapScreenPattern::Item;

// --- the ways --------------------------------------------------------------------------------------------------------

constexpr Point kSlots1[] = {{-24, 114}, {51, 75},   {3, 40},    {-63, 12},   {-15, -38},
                             {-51, -88}, {19, -107}, {57, -156}, {-15, -186}, {-81, -222}};
constexpr Point kSlots2[] = {{-43, 215}, {25, 174},  {44, 105},  {-48, 83},  {-31, 8},
                             {19, -58},  {69, -120}, {-1, -159}, {19, -215}, {-66, -228}};
constexpr Point kSlots3[] = {{-20, 211}, {-100, 162}, {-20, 126}, {-71, 14},  {-8, -47},
                             {87, -58},  {61, -135},  {32, -202}, {-66, -222}};
constexpr Point kSlots4[] = {{-35, 201}, {43, 157}, {-14, 109}, {-72, 42}, {9, 2},
                             {-1, -63},  {99, -92}, {82, -153}, {-1, -178}};
constexpr Point kSlots5[] = {{-19, 201}, {43, 150},   {-37, 107}, {43, 53},   {-39, 12},
                             {16, -52},  {-62, -100}, {51, -128}, {-5, -185}, {-82, -217}};

constexpr PathInfo kPaths[] = {
    {kSlots1}, {kSlots2}, {.levelsPositions = kSlots3, .gatePosition = {-71, 34}}, {kSlots4}, {kSlots5}};

// --- what grows beside them ------------------------------------------------------------------------------------------

constexpr double kMirrored = -1;

constexpr Item kItems1[] = {
    {"area03_object03", 768, 429, kMirrored},
    {"area03_object02", 655, 1164, kMirrored},
    {"area03_object02", 856, 812, kMirrored},
    {"area03_object03", 851, 538},
    {"area03_object02", 371, 875},
    {"area03_object01", 678, 54},
    {"area03_object03", 735, 1805},
    {"area03_object03", 930, 1444, kMirrored},
    {"area03_object03", 521, 1582, kMirrored},
    {"area03_object01", 372, 180, kMirrored},
    {"area03_object03", 1162, 395, kMirrored},
    {"area03_object03", 864, 224},
};
constexpr Item kItems2[] = {
    {"area03_object03", 1102, 522},          {"area03_object03", 723, 14},
    {"area03_object02", 1007, 267},          {"area03_object03", 795, 624, kMirrored},
    {"area03_object03", 216, 24, kMirrored}, {"area03_object03", 545, 214, kMirrored},
};
constexpr Item kItems3[] = {
    {"area04_object01", 837, 946},  {"area04_object03", 903, 1383},
    {"area04_object01", 857, 622},  {"area04_object03", 537, 412, kMirrored},
    {"area04_object02", 447, 1583}, {"area04_object01", 459, 798, kMirrored},
};
constexpr Item kItems4[] = {
    {"area04_object01", 1114, 498},
    {"area04_object01", 564, 259, kMirrored},
    {"area04_object03", 771, 615, kMirrored},
};
constexpr Item kItems5[] = {
    {"area01_object02", 544, 1583, kMirrored},
    {"area01_object01", 708, 1196},
    {"area01_object02", 658, 529, kMirrored},
    {"area01_object02", 903, 658},
    {"area01_object04", 310, 1056},
    {"area01_object03", 907, 259},
    {"area01_object04", 985, 1454, kMirrored},
    {"area01_object04", 435, 213},
};
constexpr Item kItems6[] = {
    {"area01_object02", 1017, 248},
    {"area01_object04", 775, 591},
};
constexpr Item kItems7[] = {
    {"area03_object02", 856, 812, kMirrored}, {"area02_object02", 799, 123},  {"area03_object02", 628, 1180},
    {"area02_object02", 219, 66, kMirrored},  {"area02_object02", 936, 1415}, {"area03_object02", 314, 977},
    {"area03_object02", 453, 905, kMirrored},
};
constexpr Item kItems8[] = {
    {"area02_object02", 799, 76},
    {"area02_object03", 390, 1242},
    {"area02_object01", 502, 402, kMirrored},
};

/// The uppermost first.
constexpr MapScreenPattern kLayers[] = {{"8", 4, ColorTheme::kGreen, kItems1},  {"7", 3, ColorTheme::kGreen, kItems2},
                                        {"6", 5, ColorTheme::kPurple, kItems3}, {"5", 3, ColorTheme::kPurple, kItems4},
                                        {"4", 2, ColorTheme::kRed, kItems5},    {"3", 3, ColorTheme::kRed, kItems6},
                                        {"2", 4, ColorTheme::kBlue, kItems7},   {"1", 1, ColorTheme::kBlue, kItems8}};

/// Levels for which there is no place yet lie above them, on screens like these uppermost ones, whose ways join.
constexpr int kRepeated = 2;

}  // namespace

const PathInfo& MapScreenPattern::path() const { return kPaths[pathType - 1]; }

namespace Patterns {

int layerCount() {
  int places = 0;
  for (const MapScreenPattern& drawn : kLayers) places += drawn.path().totalLevels();
  int count = static_cast<int>(std::size(kLayers));
  for (; places < static_cast<int>(GameLevels->size()); count += kRepeated) {
    for (int i = 0; i < kRepeated; ++i) places += kLayers[i].path().totalLevels();
  }
  return count;
}

const MapScreenPattern* layer(int index) {
  if (index < 1 || index > layerCount()) return nullptr;
  const int added = layerCount() - static_cast<int>(std::size(kLayers));
  return &kLayers[index <= added ? (index - 1) % kRepeated : index - 1 - added];
}

/// The levels of all screens below come first.
int startLevel(int index) {
  int level = 1;
  while (const MapScreenPattern* const below = layer(++index)) level += below->path().totalLevels();
  return level;
}

int getMapScreenByLevel(int level) {
  if (level < 1) return 0;
  int index = 1;
  while (startLevel(index) > level) ++index;
  return index;
}

}  // namespace Patterns
