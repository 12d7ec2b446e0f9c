#include "HomePicture.h"

#include <algorithm>
#include <cmath>

#include "Background.h"
#include "QVStyle.h"
#include "Sheets.h"

namespace {

constexpr Notification<> kPauseHome{"kPauseHome"}, kResumeHome{"kResumeHome"};

constexpr double kTitleY = 108;  // from the upper edge of the screen

constexpr int kZibbs = 10;
constexpr double kZibbsX = 20, kZibbsTop = 190, kZibbsBottom = 80;  // where they appear, from the edges
constexpr double kFadeTime = 250;

constexpr double kRadius = 22;      // of a creature
constexpr double kEnoughRoom = 12;  // around it; more is no better

/// The title, Play and what stands in the lower corners. A creature that a button cuts in two looks like a mistake.
std::vector<Bounds> takenPlaces() {
  constexpr double kPlayWidth = 124, kPlayHeight = 70;
  constexpr double kLeftWidth = 95, kLeftHeight = 135, kRightSize = 75;
  return {
      {screenLeft, screenTop, screenRight, screenTop + kZibbsTop},
      {centerX - kPlayWidth / 2, centerY - kPlayHeight / 2, centerX + kPlayWidth / 2, centerY + kPlayHeight / 2},
      {screenLeft, screenBottom - kLeftHeight, screenLeft + kLeftWidth, screenBottom},
      {screenRight - kRightSize, screenBottom - kRightSize, screenRight, screenBottom},
  };
}

double distance(Point place, const Bounds& box) {
  return std::hypot(place.x - std::clamp(place.x, box.xMin, box.xMax),
                    place.y - std::clamp(place.y, box.yMin, box.yMax));
}

}  // namespace

HomePicture::HomePicture() : LivingGroup({.pause = kPauseHome, .resume = kResumeHome, .stop = kStopHome}) {
  insert(newBackground(ColorTheme::kPurple, {.insertTopCorners = true, .insertBottomCorners = true}));
  for (int i = 0; i < kZibbs; ++i) {
    const auto zibb = insert(make<Zibb>([this](const Zibb& it, Point place) { return roomFor(it, place); }));
    zibb->appearIn({screenLeft + kZibbsX, screenTop + kZibbsTop, screenRight - kZibbsX, screenBottom - kZibbsBottom});
    zibbs.push_back(zibb);
  }
  insert(QVStyle->newImage({.name = "logo", .imageSheet = kHomeSheet, .x = centerX, .y = screenTop + kTitleY}));
}

void HomePicture::onStart() {
  for (const Ref<Zibb>& zibb : zibbs) transitionFrom(*zibb, {.alpha = 0, .time = kFadeTime});
}

/// How far it is from there to whatever is next, as far as that matters.
double HomePicture::roomFor(const Zibb& zibb, Point place) const {
  double room = std::min({kEnoughRoom + kRadius, place.x - screenLeft, screenRight - place.x, screenBottom - place.y});
  for (const Bounds& taken : takenPlaces()) room = std::min(room, distance(place, taken));
  for (const Ref<Zibb>& other : zibbs) {
    if (other.get() != &zibb) room = std::min(room, std::hypot(place.x - other->x, place.y - other->y) - kRadius);
  }
  return room;
}
