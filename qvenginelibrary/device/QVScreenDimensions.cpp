#include "QVScreenDimensions.h"

#include "NativeInterface.h"
#include "QVConfiguration.h"
#include "Screen.h"

namespace {
// Keeps content clear of the bar at the bottom of that device.
constexpr char kDeviceWithBar[] = "Kindle Fire";
constexpr double kBarHeight = 10;
}  // namespace

ScreenDimensions::ScreenDimensions() {
  measure();
  if (QVStore->google && configQV->forceImmersive) keepSystemBarsHidden();
}

void ScreenDimensions::measure() {
  const Screen& screen = app().screen;
  const double bar = app().facts.model == kDeviceWithBar ? kBarHeight : 0;
  centerX = screen.contentCenterX;
  centerY = screen.contentCenterY - bar / 2;
  screenX = screenLeft = screen.originX;
  screenY = screenTop = screen.originY;
  screenWidth = screen.contentWidth - 2 * screen.originX;
  screenHeight = screen.contentHeight - 2 * screen.originY - bar;
  screenRight = screenLeft + screenWidth;
  screenBottom = screenTop + screenHeight;
}

/// The system shows them again whenever the program comes back or its window changes.
void ScreenDimensions::keepSystemBarsHidden() {
  app().native.hideSystemBars();
  app().events.addListener("system", *this, [](const SystemEvent& event) {
    if (event.type == "resume") app().native.hideSystemBars();
  });
  app().events.addListener("resize", *this, [this] {
    app().native.hideSystemBars();
    if (std::exchange(isMeasuredWithoutBars, true)) return;
    app().screen = Screen(app().settings, app().window);
    measure();
  });
}
