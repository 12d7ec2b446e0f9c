#include "Window.h"

#include <SDL.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "Canvas.h"
#include "Error.h"

namespace {

/// Drivers that draw with the processor take some megabytes for every picture and give them back. The C library would
/// hand them to the system each time, and ask for them again.
void keepMemoryBetweenPictures() {
#ifdef __GLIBC__
  mallopt(M_TOP_PAD, 16 << 20);
  mallopt(M_TRIM_THRESHOLD, 128 << 20);
  mallopt(M_MMAP_THRESHOLD, 4 << 20);
#endif
}

}  // namespace

Window::Window(const std::string& title, int width, int height, bool isShown) {
  keepMemoryBetweenPictures();
  SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
  SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
  SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");  // a driver asked for by name would do each call at once
  check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, std::string("no window: ") + SDL_GetError());
  Uint32 flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  if (!isShown) flags |= SDL_WINDOW_HIDDEN;
  window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
  check(window, std::string("no window: ") + SDL_GetError());
  Uint32 drawing = SDL_RENDERER_TARGETTEXTURE;
  if (isShown) drawing |= SDL_RENDERER_PRESENTVSYNC;
  drawer = SDL_CreateRenderer(window, -1, drawing);
  check(drawer, std::string("nothing can be drawn: ") + SDL_GetError());
  brush = std::make_unique<Canvas>(drawer);
}

Window::~Window() {
  brush.reset();
  SDL_DestroyRenderer(drawer);
  SDL_DestroyWindow(window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

int Window::width() const {
  int width = 0;
  SDL_GetWindowSizeInPixels(window, &width, nullptr);
  return width;
}
int Window::height() const {
  int height = 0;
  SDL_GetWindowSizeInPixels(window, nullptr, &height);
  return height;
}

void Window::resize(int width, int height) { SDL_SetWindowSize(window, width, height); }
