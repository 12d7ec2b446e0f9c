#include "Map.h"

#include <algorithm>
#include <cmath>

#include "Canvas.h"
#include "Constants.h"
#include "GameLevels.h"
#include "MapConstants.h"
#include "Patterns.h"
#include "PopupBoosts.h"
#include "PopupGate.h"
#include "QVAds.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVTouchLocker.h"
#include "Sheets.h"
#include "Touches.h"

namespace {

constexpr double kBelowMap = 30;  // stays out of sight

constexpr double kFirstScrollTime = 3;
constexpr double kStreamingTick = 1;
constexpr double kDragDistance = 12;  // from here on a finger on a button scrolls

constexpr double kAfterWin = 2000, kAfterGate = 600;  // before the mark sets off

/// Moves by whole pixels. The lands are pictures that were taken once: they meet without a line only where their edges
/// fall on the pixels as they did then.
class SteppingGroup : public Group {
 public:
  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override {
    const Transform& toPixels = canvas.contentToPixels();
    Transform stepped = toPixels * toContent;
    stepped.x = std::round(stepped.x);
    stepped.y = std::round(stepped.y);
    Group::draw(canvas, toPixels.inverse() * stepped, shownAlpha);
  }
};

constexpr Point kClouds[] = {{0, 0}, {-60, 20}, {-90, 0}, {110, 0}, {110, 26}, {30, 15}};

/// Across the top of the map.
Ref<Group> newMapEnd() {
  auto end = make<Group>();
  end->x = kMapScreenWidth / 2;
  for (const Point& place : kClouds) {
    end->insert(QVStyle->newImage({.name = "map_end", .imageSheet = kMapSheet, .x = place.x, .y = place.y}));
  }
  return end;
}

bool isGated(int level) {
  const LevelRecord* record = GameLevelsManager->getLevelForIndex(level);
  return record && record->progress().isBehindGate();
}

// --- places on the whole map -----------------------------------------------------------------------------------------

Point placeOnMap(int mapScreen, Point place, Point offset = {}) {
  return {kMapScreenWidth / 2 + place.x + offset.x, (mapScreen - 0.5) * kMapScreenHeight + place.y + offset.y};
}

Point placeOfLevel(int level, Point offset = {}) {
  const int mapScreen = Patterns::getMapScreenByLevel(level);
  const auto slot = static_cast<std::size_t>(level - Patterns::startLevel(mapScreen));
  return placeOnMap(mapScreen, Patterns::layer(mapScreen)->path().levelsPositions[slot], offset);
}

Point placeOfMark(int level, bool isAtGate) {
  if (!isAtGate) return placeOfLevel(level, LevelButton::kMarkOffset);
  const int mapScreen = Patterns::getMapScreenByLevel(level);
  return placeOnMap(mapScreen, Patterns::layer(mapScreen)->path().gatePosition, Gate::kMarkOffset);
}

}  // namespace

Map::Map(Ref<ContentStack> popups, const MapSceneParams& params)
    : LivingGroup(kGameObjectNotifications),
      stack(std::move(popups)),
      unlockedLevel(std::clamp(QVSettings->read(kLastLevelReached, 1), 1, static_cast<int>(GameLevels->size()))),
      focusLevel(params.shouldAnimate && unlockedLevel > 1 ? unlockedLevel - 1 : unlockedLevel),
      isAdvancePending(params.shouldAnimate) {
  const double scrollHeight = Patterns::layerCount() * kMapScreenHeight - kBelowMap;
  const double top = std::clamp(placeOfLevel(focusLevel).y - kMapScreenHeight / 2, 0.0, scrollHeight - screenHeight);

  scrollView = insert(make<ScrollView>({.x = centerX,
                                        .y = centerY,
                                        .width = screenWidth,
                                        .height = screenHeight,
                                        .hideBackground = true,
                                        .horizontalScrollDisabled = true,
                                        .isBounceEnabled = false,
                                        .listener = [this](ScrollEvent& event) { onScroll(event); }}));
  gridGroup = scrollView->insert(make<SteppingGroup>());
  const auto front = scrollView->insert(make<SteppingGroup>());
  front->isHitTestable = false;  // the mark stands on a level's button
  gridGroup->x = front->x = (screenWidth - kMapScreenWidth) / 2;
  playerMark = gameObject_insert(front->insert(make<PlayerMark>()));
  placeMark(focusLevel);
  front->insert(newMapEnd());

  // The new height puts the content back to its top; the scroll ends after that.
  scrollView->setScrollHeight(scrollHeight);
  scrollView->scrollToPosition({.y = -top, .time = kFirstScrollTime, .onComplete = [this, top] { begin(top); }});
}

void Map::placeMark(int level) {
  const Point place = placeOfMark(level, isGated(level));
  playerMark->x = place.x;
  playerMark->y = place.y;
}

void Map::onStart() {
  listen(kGateTouchedNotification, &Map::gateTouchedListener);
  listen(kGateDestroyedNotification, &Map::gateUnlockedListener);
}

// --- map screens -----------------------------------------------------------------------------------------------------

void Map::begin(double top) {
  std::vector<std::vector<GridImage>> rows;
  for (int index = 1; Patterns::layer(index); ++index) {
    rows.push_back({{.image = [this, index] { return newMapScreen(index); }}});
  }
  gridController = make<QVGridController>({.group = gridGroup,
                                           .images = std::move(rows),
                                           .width = kMapScreenWidth,
                                           .height = kMapScreenHeight,
                                           .offsetTop = 1,
                                           .offsetBottom = 1,
                                           .yInitial = top,
                                           .loopsX = false,
                                           .loopsY = false,
                                           .getZIndexForItem = [this](int, int row) { return positionFor(row); }});
  startTimer(
      "streaming", kStreamingTick, [this] { gridController->update(); }, 0);
  if (isAdvancePending) animateLevelPosition(focusLevel, kAfterWin);
}

Ref<MapScreen> Map::newMapScreen(int index) {
  const auto mapScreen =
      make<MapScreen>({.index = index,
                       .unlockedLevel = unlockedLevel,
                       .onSelect = [this](const LevelButton& button) { levelSelectButtonEvent(button); },
                       .onDrag = [this](const ButtonEvent& event) { onDrag(event); }});
  if (isAdvancePending) {
    if (const auto won = mapScreen->levelButton(unlockedLevel - 1)) won->setState(MapStopState::kActive);
    if (const auto next = mapScreen->levelButton(unlockedLevel)) next->setState(MapStopState::kLocked);
  }
  return gameObject_insert(mapScreen);
}

/// Each lies over the one above it, wherever the player came from: some flowers reach over their screen's upper edge.
std::size_t Map::positionFor(int mapScreen) const {
  const auto isAbove = [&](std::size_t position) {
    const auto* other = dynamic_cast<const MapScreen*>(gridGroup->child(position));
    return other && other->index < mapScreen;
  };
  std::size_t position = 1;
  while (isAbove(position)) ++position;
  return position;
}

Ref<LevelButton> Map::levelButton(int level) const {
  for (const Ref<DisplayObject>& item : gridController->items()) {
    if (const auto button = item.as<MapScreen>()->levelButton(level)) return button;
  }
  return {};
}
Ref<Gate> Map::gateBefore(int level) const {
  for (const Ref<DisplayObject>& item : gridController->items()) {
    if (const auto gate = item.as<MapScreen>()->gateBefore(level)) return gate;
  }
  return {};
}

// --- under the finger ------------------------------------------------------------------------------------------------

/// On some phones small moves begin anew: those are not heard.
void Map::onScroll(const ScrollEvent& event) {
  if (event.limitReached) return;
  const bool isHeld = event.phase == TouchPhase::kBegan || event.phase == TouchPhase::kMoved;
  if (std::exchange(isPicked, isHeld) != isHeld) QVAudio->playSound(kSFXMapSwipe[isHeld ? 0 : 1]);
}

void Map::onDrag(const ButtonEvent& event) {
  if (std::hypot(event.x - event.xStart, event.y - event.yStart) >= kDragDistance) scrollView->takeFocus(event);
}

void Map::levelSelectButtonEvent(const LevelButton& button) {
  QVAudio->playSound(kSFXMapLevelSelect);
  GameLevelsManager->setLevel(button.index);
  QVSettings->write(kCurrentColorTheme, nameOf(Patterns::layer(Patterns::getMapScreenByLevel(button.index))->color));
  stack->push<PopupBoosts>({.index = button.index, .stars = button.starsEarned});
}

/// A finger that is on the map lets go; one on the buttons above it or on a popup stays.
void Map::disableUI() {
  if (touchSwallower) return;
  app().touches.cancelIn(*this);
  scrollView->getView()->stop();
  touchSwallower = insert(newGlobalLocker());
}
void Map::enableUI() {
  if (touchSwallower) std::exchange(touchSwallower, nullptr)->destroy();
}

// --- on to the next level --------------------------------------------------------------------------------------------

void Map::animateLevelPosition(int level, double delay) {
  disableUI();
  startTimer(delay, [this, level] { advanceFrom(level); });
  if (QVSettings->read(kLastLevelReached).get(0) >= kMinLevelforInterstitial) {
    QVAds->showInterstitialIfNoCredits("MapScreen");
  }
}

/// From a level that was won to the next one, or to the gate before that; or through a gate that has opened.
void Map::advanceFrom(int level) {
  const auto start = levelButton(level);
  const bool isGateOpened = start && start->lockedWithGate;
  const int nextLevel = isGateOpened ? level : level + 1;
  const auto next = levelButton(nextLevel);
  const auto gate = isGateOpened ? nullptr : gateBefore(nextLevel);
  const auto onComplete = [this, next, gate] { endAdvance(next, gate); };
  if (!start || !next) return onComplete();

  playerMark->startNextLevelAnimation({.wonLevel = isGateOpened ? nullptr : start,
                                       .destination = gate ? Ref<MapStop>(gate) : next,
                                       .place = placeOfMark(nextLevel, gate != nullptr),
                                       .isThroughGate = isGateOpened || gate,
                                       .onComplete = onComplete});
}

/// Opens what the mark has come to, unless the player has chosen a level while the gate's monster went.
void Map::endAdvance(const Ref<LevelButton>& next, const Ref<Gate>& gate) {
  isAdvancePending = false;
  enableUI();
  if (!gate) QVAds->ignorePendingInterstitial();
  if (stack->peekContent(1).as<PopupBoosts>()) return;
  if (gate) {
    gateTouchedListener(gate);
  } else if (next) {
    levelSelectButtonEvent(*next);
  }
}

// --- gates -----------------------------------------------------------------------------------------------------------

/// It may be open already: a share that was asked for on an earlier map is answered on this one.
void Map::gateTouchedListener(const Ref<Gate>& gate) {
  if (!isGated(unlockedLevel)) return gate->unlockGate();
  stack->push<PopupGate>(
      {.gatePrice = gate->gatePrice, .unlockGate = [map = Weak<Map>(this), closed = Weak<Gate>(gate)] {
         if (map) map->openGate(closed.lock());
       }});
}

/// It may be out of sight by now: a share is answered late.
void Map::openGate(const Ref<Gate>& gate) {
  if (!gate || gate->isDestroyed()) return placeMark(unlockedLevel);
  gate->unlockGate();
}

void Map::gateUnlockedListener() { animateLevelPosition(unlockedLevel, kAfterGate); }
