#include "MapScreen.h"

#include <algorithm>

#include "Background.h"
#include "GameLevels.h"
#include "MapConstants.h"
#include "MapPath.h"
#include "Patterns.h"
#include "Sheets.h"

namespace {

// How a land begins in the colour of its neighbour.
constexpr ThemePalette kStripTints{rgb(92, 3, 12), rgb(58, 7, 86), rgb(7, 41, 1), rgb(1, 27, 88)};
constexpr double kNeighbourAlpha = 0.9;

enum class Edge { kTop = -1, kBottom = 1 };

/// The drawings are narrower than an unfolded phone, or a wide window.
double landWidth() { return std::max<double>(kMapScreenWidth, screenWidth); }

/// Reaches from an edge into the screen.
Ref<Image> newStrip(const char* name, Edge edge, ColorTheme theme, double alpha) {
  auto strip = QVStyle->newImage({.name = name, .imageSheet = kBackgroundSheet, .color = kStripTints[theme]});
  const double side = static_cast<double>(edge);
  strip->anchorY = 0;
  strip->y = side * kMapScreenHeight / 2;
  strip->yScale = -side;
  strip->setWidth(landWidth());
  strip->alpha = alpha;
  return strip;
}

}  // namespace

MapScreen::MapScreen(const Params& params) : index(params.index) {
  const MapScreenPattern& pattern = *Patterns::layer(index);
  const MapScreenPattern *above = Patterns::layer(index - 1), *below = Patterns::layer(index + 1);

  const auto land = insert(newBackground(pattern.color, {.x = 0,
                                                         .y = 0,
                                                         .width = landWidth(),
                                                         .height = kMapScreenHeight,
                                                         .insertTopCorners = !above,
                                                         .insertBottomCorners = !below}));
  if (above && above->color != pattern.color) {
    land->insertStill(newStrip("changelevel_down", Edge::kTop, pattern.color, 1));
    land->insertStill(newStrip("changelevel_up", Edge::kTop, above->color, kNeighbourAlpha));
  }
  if (below && below->color != pattern.color) {
    land->insertStill(newStrip("changelevel_up", Edge::kBottom, below->color, 1));
    land->insertStill(newStrip("changelevel_down", Edge::kBottom, pattern.color, kNeighbourAlpha));
  }
  land->insertStill(newPath(pattern.color, pattern.pathType, below ? std::optional(below->color) : std::nullopt));
  for (const MapScreenPattern* neighbour : {above, below}) {
    if (neighbour) readPathAhead(neighbour->pathType);
  }
  insertLevels(params);
  for (const MapScreenPattern::Item& item : pattern.items) {
    const Point place = item.place();
    const auto image =
        insert(QVStyle->newImage({.name = item.name, .imageSheet = kMapSheet, .x = place.x, .y = place.y}));
    image->xScale = item.xScale;
    image->isHitTestable = false;  // some reach over a level's button
  }
}

void MapScreen::insertLevels(const Params& params) {
  const PathInfo& path = Patterns::layer(index)->path();
  int level = Patterns::startLevel(index);
  for (const Point& place : path.levelsPositions) {
    if (level > static_cast<int>(GameLevels->size())) break;
    const auto button =
        insert(make<LevelButton>({.index = level, .onSelect = params.onSelect, .onDrag = params.onDrag}));
    button->x = place.x;
    button->y = place.y;
    levels.push_back(button);
    if (button->lockedWithGate) {
      gatedLevel = level;
      gate = insert(make<Gate>(button->gatePrice));
      gate->x = path.gatePosition.x;
      gate->y = path.gatePosition.y;
      gate->setState(level == params.unlockedLevel ? MapStopState::kActive : MapStopState::kLocked);
    }
    ++level;
  }
}

Ref<LevelButton> MapScreen::levelButton(int level) const {
  const auto found = std::ranges::find(levels, level, [](const Ref<LevelButton>& button) { return button->index; });
  return found == levels.end() ? nullptr : *found;
}
Ref<Gate> MapScreen::gateBefore(int level) const { return level == gatedLevel ? gate : nullptr; }

std::optional<Bounds> MapScreen::boundsIn(const Transform& fromGroup) const {
  constexpr Bounds kBox{-kMapScreenWidth, -kMapScreenHeight, kMapScreenWidth, kMapScreenHeight};
  return (fromGroup * transform()).apply(kBox);
}
