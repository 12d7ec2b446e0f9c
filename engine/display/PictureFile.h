#pragma once

#include <SDL_rect.h>
#include <SDL_surface.h>

#include <memory>
#include <string>

/// The pixels of a picture, four bytes each, not multiplied by alpha.
using Pixels = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

/// Reads a PNG or JPEG file. Nothing when it is none, is damaged, or holds more than a screen could ever show.
Pixels readPixels(const std::string& path);
/// Its size in pixels, in most cases without reading all of it; 0 when it cannot be read.
SDL_Point sizeOfPicture(const std::string& path);
