#include "Background.h"

#include <cmath>

#include "QVStyle.h"
#include "QVTransitionImproved.h"
#include "Shapes.h"
#include "Sheets.h"

namespace {

constexpr Notification<> kBackgroundCreated{"kBackgroundCreated"};  // those that are alive answer with their phase

// The side borders are stretched inwards by a fifth and come back, a second for every tenth.
constexpr double kRest = 1, kStretched = 1.2;
constexpr double kStep = 0.1, kStepTime = 1000;

/// From the edge: up to here nothing shows through a border at rest, and up to there a stretched one reaches.
constexpr double kOpaqueBorder = 32, kWidestBorder = 62;
constexpr double kOverlap = 1;  // of what lies side by side

// The corners would shrink and come back.
constexpr double kSmallCorner = 0.8, kCornerTime = 4000;

// What stands at the edges: at which of them (-1 is left and top, 1 right and bottom), and how it is turned.
struct Place {
  double x, y;
  double rotation;
};
constexpr Place kLeft = {-1, 0, 0}, kRight = {1, 0, 180};
constexpr Place kShades[] = {{0, -1, 0}, {0, 1, 180}, {-1, 0, -90}, {1, 0, 90}};
constexpr Place kTopCorners[] = {{-1, -1, 0}, {1, -1, 90}};
constexpr Place kBottomCorners[] = {{1, 1, 180}, {-1, 1, -90}};

ImageParams picture(const char* name) { return {.name = name, .imageSheet = kBackgroundSheet}; }

template <class T>
Ref<T> placeAt(const Place& place, const Background::Params& params, Ref<T> object) {
  object->x = place.x * params.width / 2;
  object->y = place.y * params.height / 2;
  object->rotation = place.rotation;
  return object;
}

Ref<TiledImage> newBorder(const Place& place, const Background::Params& params, const Colour& colour) {
  const Ref<TiledImage> border =
      placeAt(place, params, QVStyle->newTiledImage({.image = picture("vertical_back"), .height = params.height}));
  border->anchorX = 0;
  border->setFillColor(colour);
  return border;
}

Ref<TiledImage> newPattern(const Background::Params& params, const Colour& colour) {
  const Ref<TiledImage> pattern =
      QVStyle->newTiledImage({.image = picture("tile_back"), .width = params.width, .height = params.height});
  pattern->setFillColor(colour);
  return pattern;
}

Ref<Image> newShade(const Place& place, const Background::Params& params, const Colour& colour) {
  const Ref<Image> shade = placeAt(place, params, QVStyle->newImage(picture("degrade_back")));
  shade->anchorY = 0;
  shade->setWidth(place.x == 0 ? params.width : params.height);
  shade->fill = colour;
  shade->blendMode = BlendMode::kMultiply;
  return shade;
}

Ref<Image> newCorner(const Place& place, const Background::Params& params, const Colour& colour) {
  const Ref<Image> corner = placeAt(place, params, QVStyle->newImage(picture("border_back")));
  corner->anchorX = corner->anchorY = 0;
  corner->fill = colour;
  return corner;
}

}  // namespace

Background::Background(ColorTheme color, const Params& params) : LivingGroup(params.gameObjectNotifications) {
  const Colour& borderColour = (params.inGame ? Colors::inGameBorderColors : Colors::borderColors)[color];
  const Colour& shadeColour = (params.inGame ? Colors::inGameGradientColors : Colors::gradientColors)[color];
  x = params.x;
  y = params.y;

  // Between the borders, where nothing moves, the colour of the ground is part of the one picture.
  const auto insertGround = [&](Group& into, double centreX, double width) {
    into.insert(make<Rect>(centreX, 0, width, params.height))->fill = Colors::rectColors[color];
  };
  const double middle = params.width / 2 - kWidestBorder;
  const double behindBorder = kWidestBorder + kOverlap - kOpaqueBorder;
  for (const int side : {-1, 1}) {
    insertGround(*this, side * (params.width / 2 - kOpaqueBorder - behindBorder / 2), behindBorder);
  }
  left.strip = insert(newBorder(kLeft, params, borderColour));
  right.strip = insert(newBorder(kRight, params, borderColour));
  still = insert(make<StillGroup>());
  insertGround(*still, 0, 2 * (middle + kOverlap));
  still->opaquePart = {-middle, -params.height / 2, middle, params.height / 2};
  still->insert(newPattern(params, Colors::tiledColors[color]));
  for (const Place& place : kShades) still->insert(newShade(place, params, shadeColour));

  const auto insertCorners = [&](std::span<const Place> places) {
    for (const Place& place : places) {
      corners.push_back(still->insert(newCorner(place, params, Colors::cornersColors[color])));
    }
  };
  if (params.insertTopCorners) insertCorners(kTopCorners);
  if (params.insertBottomCorners) insertCorners(kBottomCorners);
}

// --- breathing -------------------------------------------------------------------------------------------------------

void Background::onStart() {
  const std::vector<Value> phases = QVNotification->notify(kBackgroundCreated);
  startAnimation(phases.empty() ? BreathingPhase() : phases.front().get(BreathingPhase()));
  listen(kBackgroundCreated, &Background::handOver);
}

/// Starts anew from where it is, so that it takes as long for the rest as the one that it answers.
BreathingPhase Background::handOver() {
  const BreathingPhase current = phase();
  startAnimation(current);
  return current;
}

void Background::startAnimation(const BreathingPhase& phase) {
  for (Border* border : {&left, &right}) {
    border->strip->xScale = phase.xScale;
    breathe(*border, phase.direction);
  }
}

void Background::breathe(Border& border, BreathingDirection direction) {
  const bool isIn = direction == BreathingDirection::kIn;
  const double target = isIn ? kStretched : kRest;
  border.transitionDirection = direction;
  transitionTo(*border.strip,
               {.xScale = target,
                .time = kStepTime * std::ceil(std::abs(border.strip->xScale - target) / kStep),
                .transition = Easing::kInOutSine,
                .onComplete = [this, &border,
                               isIn] { breathe(border, isIn ? BreathingDirection::kOut : BreathingDirection::kIn); }},
               border.transition);
}

void Background::startCornersAnimation() {
  for (std::size_t i = 0; i < corners.size(); ++i) {
    insert(corners[i]);  // out of what stands still
    startTransition("corner" + std::to_string(i),
                    QVTransitionImproved->to(*corners[i], {.xScale = kSmallCorner,
                                                           .yScale = kSmallCorner,
                                                           .time = kCornerTime,
                                                           .transition = Easing::kInOutSine,
                                                           .loopCount = kForever,
                                                           .loopDirection = LoopDirection::kBounce}));
  }
  still->refresh();
}
