#include "MapScrollBars.h"

#include <algorithm>

#include "Image.h"

namespace {

const Colour kTrackColour(0, 0.3);
constexpr double kFadeInTime = 150, kFadeOutTime = 500, kRestTime = 500;
constexpr char kFade[] = "fade", kRest[] = "rest";

Ref<Image> newPicture(const MapBarStyle::Picture& picture, double x = 0, double y = 0) {
  const auto image = Image::fromFile(picture.file, picture.width, picture.height);
  check(image != nullptr, "there is no picture " + picture.file + " for the scroll bars of a map");
  image->x = x + picture.xOffset;
  image->y = y + picture.yOffset;
  return image;
}

}  // namespace

MapScrollBars::MapScrollBars(const MapBarStyle& look, const Bounds& view) : style(look), window(view) {
  const Point middle = window.centre();
  if (const auto& picture = style.bottomBarBG) {
    bottom.track = newPicture(*picture, window.xMin + picture->width / 2, window.yMax + picture->height);
  } else {
    bottom.track =
        make<Rect>(middle.x, window.yMax + style.width + style.yOffset, window.width(), style.width, style.width / 2);
  }
  if (const auto& picture = style.sideBarBG) {
    side.track = newPicture(*picture, window.xMax + picture->width, window.yMin + picture->height / 2);
  } else {
    side.track =
        make<Rect>(window.xMax + style.width + style.xOffset, middle.y, style.width, window.height(), style.width / 2);
  }
  for (const Bar* bar : {&bottom, &side}) {
    insert(bar->track);
    if (const auto plain = bar->track.as<Rect>()) plain->fill = kTrackColour;
  }
  for (Bar* bar : {&bottom, &side}) addSlider(*bar);
  setShown(true);
}

void MapScrollBars::addSlider(Bar& bar) {
  bar.slider = insert(make<Group>());
  bar.slider->x = bar.track->x;
  bar.slider->y = bar.track->y;
  bar.face = bar.slider->insert(make<Rect>(0, 0, style.width, style.width, style.width / 2));
  bar.face->fill = style.customSliderRGB;
  if (!style.customArrow) return;
  const auto arrow = bar.slider->insert(newPicture(*style.customArrow));
  if (&bar == &bottom) arrow->rotation = 90;
}

void MapScrollBars::follow(const Bounds& content) {
  follow(bottom, content);
  follow(side, content);
}

void MapScrollBars::follow(const Bar& bar, const Bounds& content) {
  const auto& [place, finger, coordinate, start, end] = bar.axis;
  const double contentSize = content.*end - content.*start, windowSize = window.*end - window.*start;
  const bool isWhole = contentSize <= windowSize;
  const double track = ((*bar.track).*bar.length)();
  ((*bar.face).*bar.setLength)(isWhole ? track : windowSize / contentSize * track);
  const double beyond = isWhole ? 0 : window.centre().*coordinate - content.centre().*coordinate;
  (*bar.slider).*place = (*bar.track).*place + (isWhole ? 0 : beyond / contentSize * track);
}

void MapScrollBars::setShown(bool areSlidersShown) {
  for (const Bar* bar : {&bottom, &side}) {
    const bool isPlain = bar->track.as<Rect>() != nullptr;
    bar->track->isVisible = shouldShow || (areSlidersShown && !isPlain);
    bar->slider->isVisible = areSlidersShown;
  }
}

void MapScrollBars::onStart() {
  isAwake = false;
  alpha = 1;  // until the first move
}

void MapScrollBars::wake() {
  if (!style.fade) return;
  if (!std::exchange(isAwake, true)) transitionTo(*this, {.alpha = 1, .time = kFadeInTime}, kFade);
  startTimer(kRest, kRestTime, [this] {
    isAwake = false;
    transitionTo(*this, {.alpha = 0, .time = kFadeOutTime}, kFade);
  });
}
