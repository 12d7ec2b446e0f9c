#pragma once

#include <string>

#include "Geometry.h"
#include "Image.h"

class Canvas;

/// All that the window shows: the stage, and the native alerts over it.
void drawScreen(Canvas& canvas);

/// What the stage shows between the bounds now, as an image that lies where it was taken. Nothing when they are empty.
Ref<Image> captureBounds(const Bounds& contentBounds);
/// What a single object shows now, without what lies before and behind it, as far as the screen reaches.
Ref<Image> captureObject(DisplayObject& object);

/// Writes what the window shows into a PNG file, native alerts included. Raises an error when that fails.
void saveScreen(const std::string& path);
/// Writes a part of the stage into a PNG file.
void saveBounds(const std::string& path, const Bounds& contentBounds);
