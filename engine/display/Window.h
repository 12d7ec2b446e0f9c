#pragma once

#include <memory>
#include <string>

#include "Ref.h"

class Canvas;
struct SDL_Window;
struct SDL_Renderer;

/// The window and what draws into it. It may outlive an application, so that tests open only one.
class Window : public Counted {
 public:
  /// Raises an error when the system gives no window.
  Window(const std::string& title, int width, int height, bool isShown);

  int width() const;  ///< in pixels
  int height() const;
  void resize(int width, int height);
  SDL_Window* handle() const { return window; }
  SDL_Renderer* renderer() const { return drawer; }
  /// Draws into it, or into textures.
  Canvas& canvas() const { return *brush; }

 protected:
  ~Window() override;

 private:
  SDL_Window* window = nullptr;
  SDL_Renderer* drawer = nullptr;
  std::unique_ptr<Canvas> brush;
};
