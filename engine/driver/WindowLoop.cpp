#include "WindowLoop.h"

#include <SDL.h>

#include <chrono>
#include <functional>
#include <string>
#include <thread>
#include <utility>

#include "Application.h"
#include "Canvas.h"
#include "Clock.h"
#include "Fonts.h"
#include "Keys.h"
#include "NativeInterface.h"
#include "Screen.h"
#include "TextInput.h"
#include "Textures.h"
#include "Touches.h"
#include "Window.h"

namespace {

constexpr TouchId kMouse = 1;
constexpr int kLongestSleep = 1000;  // milliseconds; a signal that comes just before it wakes nobody up

/// From a place between (0, 0) and (1, 1) of the window.
Point contentPlace(double across, double down) {
  const Window& window = app().window;
  return app().screen.toPixels(window).inverse().apply(Point{across * window.width(), down * window.height()});
}

void feedTouch(TouchPhase phase, Point place, TouchId finger, Uint32 timestamp) {
  const double age = SDL_GetTicks() - timestamp;
  app().touches.feed(phase, place, finger, app().clock.now() - age);
}

void feedMouse(TouchPhase phase, int x, int y, Uint32 timestamp) {
  int width = 1, height = 1;
  SDL_GetWindowSize(app().window.handle(), &width, &height);
  feedTouch(phase, contentPlace(x * 1.0 / width, y * 1.0 / height), kMouse, timestamp);
}

void feedFinger(TouchPhase phase, const SDL_TouchFingerEvent& event) {
  feedTouch(phase, contentPlace(event.x, event.y), event.fingerId + kMouse + 1, event.timestamp);
}

void feedKey(const char* phase, const SDL_KeyboardEvent& event) {
  const std::string name = Keys::nameOf(event.keysym.sym);
  if (event.repeat == 0) {
    app().keys.feed(name, phase);
  } else if (const Ref<TextInput> input = app().native.typedInto()) {
    input->press(name);  // held down, to delete more than a letter
  }
}

void typeText(const char* text) {
  if (const Ref<TextInput> input = app().native.typedInto()) input->type(text);
}

void composeText(const char* text) {
  if (const Ref<TextInput> input = app().native.typedInto()) input->compose(text);
}

void pressKey(const SDL_KeyboardEvent& event) {
  const SDL_Keysym& key = event.keysym;
  if (key.sym == SDLK_v && (key.mod & (KMOD_CTRL | KMOD_GUI)) != 0) {
    char* const pasted = SDL_GetClipboardText();
    typeText(pasted);
    SDL_free(pasted);
  }
  feedKey("down", event);
}

/// Some machines lose what was drawn into textures when they are short of memory, or change the screen.
void redrawTextures() {
  app().fonts.forgetLetters();
  app().window.canvas().loseTextures();
}

void handleWindow(const SDL_WindowEvent& event) {
  app().window.canvas().forgetShown();  // whatever has happened to it
  switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
      return app().suspend();
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:  // some systems bring a large window back with this alone
      return app().resume();
    case SDL_WINDOWEVENT_FOCUS_LOST:
      return app().touches.cancelAll();  // the mouse is no longer captured
    default:
      return;
  }
}

/// Phones report so the address that the program was opened with. On a desktop it is a file that was dropped on the
/// window, which nobody wants.
void openAddress(const std::string& dropped) {
  if (dropped.find("://") == std::string::npos) return;
  SystemEvent opened("open", dropped);
  app().events.dispatch(opened);
}

void handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:
    case SDL_APP_TERMINATING:
      return app().requestExit();
    case SDL_APP_WILLENTERBACKGROUND:
      return app().suspend();
    case SDL_APP_DIDENTERFOREGROUND:
      app().window.canvas().forgetShown();
      return app().resume();
    case SDL_DROPFILE:
      openAddress(event.drop.file);
      return SDL_free(event.drop.file);
    case SDL_RENDER_TARGETS_RESET:
      return redrawTextures();
    case SDL_APP_LOWMEMORY:
      return app().textures.dropUnused(0);
    case SDL_WINDOWEVENT:
      return handleWindow(event.window);
    case SDL_KEYDOWN:
      return pressKey(event.key);
    case SDL_KEYUP:
      return feedKey("up", event.key);
    case SDL_TEXTINPUT:
      return typeText(event.text.text);
    case SDL_TEXTEDITING:
      return composeText(event.edit.text);
    case SDL_TEXTEDITING_EXT:
      composeText(event.editExt.text);
      return SDL_free(event.editExt.text);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button != SDL_BUTTON_LEFT) return;
      return feedMouse(event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::kBegan : TouchPhase::kEnded, event.button.x,
                       event.button.y, event.button.timestamp);
    case SDL_MOUSEMOTION:
      return feedMouse(TouchPhase::kMoved, event.motion.x, event.motion.y, event.motion.timestamp);
    case SDL_FINGERDOWN:
      return feedFinger(TouchPhase::kBegan, event.tfinger);
    case SDL_FINGERMOTION:
      return feedFinger(TouchPhase::kMoved, event.tfinger);
    case SDL_FINGERUP:
      return feedFinger(TouchPhase::kEnded, event.tfinger);
    default:
      return;
  }
}

/// Answers whether all pictures are lost.
bool handleAll() {
  bool areLost = false;
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    handle(event);
    areLost |= event.type == SDL_RENDER_DEVICE_RESET;
  }
  return areLost;
}

/// Tells of a new size of the window, once however often it changed since the last frame. A program that was suspended
/// hears of it afterwards.
class SizeWatch {
 public:
  void look() {
    const Size found = current();
    if (found == known) return;
    known = found;
    Event resized("resize");
    app().events.dispatch(resized);
  }

 private:
  using Size = std::pair<int, int>;
  static Size current() { return {app().window.width(), app().window.height()}; }
  Size known = current();
};

/// Holds the frames to their rate where the screen does not, or has a faster one.
class Pace {
 public:
  explicit Pace(double fps)
      : period(std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(1 / fps))) {}

  void wait() {
    const Time::time_point now = Time::now();
    if (due - now > period / 8) {
      std::this_thread::sleep_until(due);
      due += period;
    } else {
      due = now + period;
    }
  }

 private:
  using Time = std::chrono::steady_clock;
  Time::duration period;
  Time::time_point due{};
};

}  // namespace

bool runWindowLoop() {
  bool arePicturesLost = false;
  Pace pace(app().settings.fps);
  SizeWatch size;
  const std::function<void()> input = [&] {
    arePicturesLost = handleAll();
    if (!app().isSuspended()) size.look();
  };
  while (!app().isExitRequested()) {
    if (arePicturesLost) return true;
    if (app().isSuspended()) {
      SDL_WaitEventTimeout(nullptr, kLongestSleep);
      arePicturesLost = handleAll();
      continue;
    }
    app().step(app().clock.measure(), input);
    if (app().isSuspended()) continue;
    app().draw();
    pace.wait();
  }
  return false;
}
