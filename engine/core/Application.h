#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Events.h"
#include "SystemFacts.h"

class Console;
class Clock;
class Random;
class Files;
class Modules;
class Timers;
class Transitions;
class Window;
class Screen;
class Textures;
class Fonts;
class Stage;
class Touches;
class Keys;
class Scenes;
class Audio;
class Http;
class NativeInterface;
class PlugIns;
class LocalNotifier;
struct EventAnalytics;
class Physics;

/// What the program tells the engine about itself before the window opens.
struct ApplicationSettings {
  struct ImageSuffix {
    std::string suffix;
    double fromPixelsPerUnit;
  };

  std::string name = "application";  ///< window title
  std::string maker = "maker";       ///< with `identifier`, the folder of the player's documents
  std::string identifier = "application";

  double width = 320, height = 480;      ///< the content area, fitted evenly into the window and centred
  double bgWidth = 512, bgHeight = 384;  ///< size of a picture that fills the screen
  double fps = 60;
  std::vector<ImageSuffix> imageSuffixes = {{"-ipad", 1.5}, {"-ipadhd", 4}};  ///< finer pictures, the finest last
  std::string systemFont = "gamefont.ttf";

  std::optional<SystemFacts> facts{};  ///< of another machine; absent asks the real one
  std::string documentsFolder{};       ///< where the player's documents lie; empty is the system's place for them
  std::string resourceFolder{};        ///< empty is "resources" beside the program
  /// A fake world, for scripts and tests: time moves only by `step`, the wall clock starts at a fixed date, there
  /// is no network, no sound device and no browser, and pictures are drawn only when asked for.
  bool isFake = false;
};

/// Everything that lives as long as the program belongs to the one application object. Tests make one after the other
/// in the same process; `app()` is the one that runs.
class Application {
  struct Services;
  std::unique_ptr<Services> services;

 public:
  Application(const ApplicationSettings& settings, Ref<Window> window);
  ~Application();
  Application(const Application&) = delete;

  const ApplicationSettings settings;
  SystemFacts facts;
  EventSource events;  ///< the events of the whole program: "frame", "system", "key", "resize", "unhandledError" ...

  Console& console;
  Clock& clock;
  Random& random;
  Files& files;
  Modules& modules;
  Timers& timers;
  Transitions& transitions;
  Window& window;
  Screen& screen;
  Textures& textures;
  Fonts& fonts;
  Stage& stage;
  Touches& touches;
  Keys& keys;
  Scenes& scenes;
  Audio& audio;
  Http& http;
  NativeInterface& native;
  PlugIns& plugIns;
  LocalNotifier& notifier;
  EventAnalytics& analytics;
  Physics& physics;

  /// Runs the program's start-up to its end, then sends the system event "start".
  void start(const std::function<void()>& program);
  /// One frame after `milliseconds` more: input, timers, transitions and sprites, listeners of the frame, scenes.
  /// `input` hands on what the system reports.
  void step(double milliseconds, const std::function<void()>& input = {});
  /// Runs frames until so many milliseconds have passed, or the program asks to end; the last one is shorter if need
  /// be.
  void advance(double milliseconds, double frame = 1000.0 / 60);
  /// Calls the function when the program has done all else in this step, before anything of it is drawn. A step is all
  /// that the program is called for at one time: its start, a frame, a suspension, the return from it, the end. Between
  /// steps the function is called at once.
  void afterStep(std::function<void()> function);
  /// Draws what is on the stage now.
  void draw();
  void suspend();
  void resume();
  bool isSuspended() const { return suspended; }
  /// Ends the program after the current callback; the system event "exit" is still sent.
  void requestExit() { exitRequested = true; }
  bool isExitRequested() const { return exitRequested; }
  /// Sends "exit" and ends all modules. The destructor does it when nobody has.
  void end();

  /// Every entry from the engine into the program passes here: an error that leaves the function becomes the event
  /// "unhandledError", and the program goes on. Answers whether there was none.
  template <class F>
  bool guard(F&& function) {
    try {
      function();
      return true;
    } catch (...) {
      reportCurrentError();
      return false;
    }
  }

  /// Whether the screen may dim while nobody touches it.
  void setIdleTimer(bool isOn);

 private:
  class Step;
  void finishStep();
  void reportCurrentError();

  int steps = 0;  ///< under way: the program may be suspended in the middle of a frame
  std::deque<std::function<void()>> putOff;
  bool suspended = false;
  bool exitRequested = false;
  bool ended = false;
  bool isReportingError = false;
};

/// The running application.
Application& app();

/// Of type "start", "suspend", "resume", "exit" or "open" (with the address that the program was opened with).
struct SystemEvent : Event {
  explicit SystemEvent(std::string type, std::string address = {})
      : Event("system"), type(std::move(type)), url(std::move(address)) {}
  std::string type;
  std::string url;
};

/// Sent once in every frame; `time` is the clock's.
struct FrameEvent : Event {
  explicit FrameEvent(double now) : Event("frame"), time(now) {}
  double time;
};

/// An error that nobody caught. A listener that answers true has dealt with it; otherwise the console shows it.
struct UnhandledErrorEvent : Event {
  UnhandledErrorEvent(std::string message, std::string trace)
      : Event("unhandledError"), errorMessage(std::move(message)), stackTrace(std::move(trace)) {}
  std::string errorMessage;
  std::string stackTrace;
  bool safeCall = false;  ///< it was caught by the program's own protected call
};
