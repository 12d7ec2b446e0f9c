/*
 * Fits the content area into the window once, and later maps the area that was visible then onto
 * whatever size the window has.
 */
#include "Screen.h"

#include <algorithm>

#include "Application.h"
#include "Window.h"

Screen::Screen(const ApplicationSettings& settings, const Window& window) {
  contentWidth = settings.width;
  contentHeight = settings.height;
  contentCenterX = contentWidth / 2;
  contentCenterY = contentHeight / 2;
  pixelWidth = window.width();
  pixelHeight = window.height();
  // The tighter side decides, and the other shows more: content of 320 x 480 in 640 x 1136 pixels
  // gives 2 pixels a unit, 320 x 568 visible units and an originY of 240 - 284 = -44.
  pixelsPerUnit = std::min(pixelWidth / contentWidth, pixelHeight / contentHeight);
  unitsPerPixelX = unitsPerPixelY = 1 / pixelsPerUnit;
  visibleWidth = pixelWidth / pixelsPerUnit;
  visibleHeight = pixelHeight / pixelsPerUnit;
  originX = contentCenterX - visibleWidth / 2;
  originY = contentCenterY - visibleHeight / 2;
}

Transform Screen::toPixels(const Window& window) const {
  const double width = window.width(), height = window.height();
  const double fitted = std::min(width / visibleWidth, height / visibleHeight);
  // The shift brings the centre of the content to the middle of the window, leaving equal margins
  // when the proportions differ.
  return {fitted, 0, 0, fitted, width / 2 - contentCenterX * fitted, height / 2 - contentCenterY * fitted};
}
