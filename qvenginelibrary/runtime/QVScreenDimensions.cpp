/*
 * Works out the visible area in content coordinates once, at construction, and for one device
 * model cuts a strip off its bottom.
 */
#include "QVScreenDimensions.h"

#include "Screen.h"

namespace {
// Keeps content clear of the bar at the bottom of that device.
constexpr char kDeviceWithBar[] = "Kindle Fire";
constexpr double kBarHeight = 10;
}  // namespace

ScreenDimensions::ScreenDimensions() {
  const Screen& screen = app().screen;
  const double bar = app().facts.model == kDeviceWithBar ? kBarHeight : 0;
  centerX = screen.contentCenterX;
  centerY = screen.contentCenterY - bar / 2;
  screenX = screenLeft = screen.originX;
  screenY = screenTop = screen.originY;
  // With contentWidth 320 and originX -20 this gives 360: the margin counts on both sides.
  screenWidth = screen.contentWidth - 2 * screen.originX;
  screenHeight = screen.contentHeight - 2 * screen.originY - bar;
  screenRight = screenLeft + screenWidth;
  screenBottom = screenTop + screenHeight;
}
