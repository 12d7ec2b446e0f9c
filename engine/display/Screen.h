#pragma once

#include "Geometry.h"

class Window;
struct ApplicationSettings;

/// How the content area lies on the screen. Measured once, when the window opens: a later change of the window's size
/// scales the same visible area and sends the event "resize".
class Screen {
 public:
  Screen(const ApplicationSettings& settings, const Window& window);

  double contentCenterX = 0, contentCenterY = 0;
  double contentWidth = 0, contentHeight = 0;  ///< of the content area: 320 x 480
  double visibleWidth = 0, visibleHeight = 0;  ///< of all that can be seen, in content units
  double originX = 0, originY = 0;             ///< top left of what can be seen; negative beside the content area
  double pixelWidth = 0, pixelHeight = 0;
  double pixelsPerUnit = 1;  ///< chooses picture files
  double unitsPerPixelX = 1, unitsPerPixelY = 1;

  /// All that can be seen, in content units.
  Bounds visibleBounds() const { return {originX, originY, originX + visibleWidth, originY + visibleHeight}; }
  /// From content units to the pixels of the window as it is now.
  Transform toPixels(const Window& window) const;
};
