/*
 * Paints the stage or one object into a texture through the window's canvas, then wraps it as an
 * image or writes it as a PNG. A frame picks the window pixels to take; when it is empty there is
 * no texture, so captures return nothing and saves raise an error.
 */
#include "Capture.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "Canvas.h"
#include "Group.h"
#include "NativeInterface.h"
#include "Screen.h"
#include "Textures.h"
#include "Window.h"

namespace {

constexpr double kRounding = 0.001;  // of a pixel

/// A part of the window in whole pixels.
struct Frame {
  int left, top, width, height;

  /// As much of the content bounds as the window shows.
  static Frame of(const Bounds& contentBounds) {
    const Bounds box = app().screen.toPixels(app().window).apply(contentBounds);
    // A destroyed object has no bounds, which must not be taken for a number of pixels.
    auto within = [](double place, int length) {
      // The order of arguments matters: std::max returns its first one when compared with NaN, so
      // NaN becomes 0 and the frame ends up empty.
      return static_cast<int>(std::min(std::max(0.0, place), 1.0 * length));
    };
    const int width = app().window.width(), height = app().window.height();
    // Edges round outwards, but the tolerance absorbs rounding noise: 9.9996 to 20.0004 becomes 10
    // to 20, where plain floor and ceil would give 9 to 21.
    const int left = within(std::floor(box.xMin + kRounding), width);
    const int top = within(std::floor(box.yMin + kRounding), height);
    return {left, top, within(std::ceil(box.xMax - kRounding), width) - left,
            within(std::ceil(box.yMax - kRounding), height) - top};
  }
  static Frame ofWindow() { return {0, 0, app().window.width(), app().window.height()}; }

  Transform toPixels() const {
    // The shift comes after the screen's transform, so that window pixel (left, top) lands on (0,
    // 0) of the texture.
    return Transform{1, 0, 0, 1, -1.0 * left, -1.0 * top} * app().screen.toPixels(app().window);
  }
  Bounds contentBounds() const { return toPixels().inverse().apply(Bounds{0, 0, 1.0 * width, 1.0 * height}); }
};

/// Lets `draw` draw into a new texture.
template <class F>
Ref<Texture> drawn(const Frame& frame, F draw) {
  if (frame.width <= 0 || frame.height <= 0) return {};
  const Bounds content = frame.contentBounds();
  Ref<Texture> texture = app().textures.makeTarget(frame.width, frame.height, content.width(), content.height());
  if (!texture) return {};
  Canvas& canvas = app().window.canvas();
  canvas.begin(frame.toPixels(), texture.get());
  app().guard([&] { draw(canvas); });
  canvas.end();
  return texture;
}

Ref<Image> asImage(const Frame& frame, Ref<Texture> texture) {
  Ref<Image> image = Image::fromTexture(std::move(texture));
  if (!image) return {};
  // This is the middle of the frame after rounding and clamping, which can differ from that of the
  // bounds asked for.
  const Point centre = frame.contentBounds().centre();
  image->x = centre.x;
  image->y = centre.y;
  return image;
}

void drawStage(Canvas& canvas) { app().stage.draw(canvas, app().stage.transform(), app().stage.alpha); }

void save(const std::string& path, const Frame& frame, void (*draw)(Canvas&)) {
  const Ref<Texture> texture = drawn(frame, draw);
  check(texture != nullptr, "there is nothing to save in " + path);
  const Pixels pixels(SDL_CreateRGBSurfaceWithFormat(0, frame.width, frame.height, 24, SDL_PIXELFORMAT_RGB24),
                      SDL_FreeSurface);
  SDL_Renderer* renderer = app().window.renderer();
  // SDL reads from the current render target. The window is set back before the result is checked,
  // so a failed read does not leave drawing directed at the texture.
  SDL_SetRenderTarget(renderer, texture->handle);
  const bool isRead =
      pixels && SDL_RenderReadPixels(renderer, nullptr, pixels->format->format, pixels->pixels, pixels->pitch) == 0;
  SDL_SetRenderTarget(renderer, nullptr);
  check(isRead && IMG_SavePNG(pixels.get(), path.c_str()) == 0, path + " cannot be written: " + SDL_GetError());
}

}  // namespace

void drawScreen(Canvas& canvas) {
  // A window of another shape than the one that was measured has bars beside the picture.
  canvas.pushClip(app().screen.visibleBounds());
  drawStage(canvas);
  app().native.draw(canvas);
  canvas.popClip();
}

Ref<Image> captureBounds(const Bounds& contentBounds) {
  const Frame frame = Frame::of(contentBounds);
  return asImage(frame, drawn(frame, drawStage));
}

Ref<Image> captureObject(DisplayObject& object) {
  const Frame frame = Frame::ofWindow();
  return asImage(frame, drawn(frame, [&](Canvas& canvas) {
                   // Outer groups count for the place but not for the alpha. Drawing leaves the
                   // test for visibility to its caller.
                   if (object.isVisible) object.draw(canvas, object.contentTransform(), object.alpha);
                 }));
}

void saveScreen(const std::string& path) { save(path, Frame::ofWindow(), drawScreen); }
// Pixel bounds from 1000 to 1100 in a window 800 wide both clamp to 800, which leaves no width and
// raises the error.
void saveBounds(const std::string& path, const Bounds& contentBounds) {
  save(path, Frame::of(contentBounds), drawStage);
}
