#include "Application.h"

#include <SDL.h>

#include "Audio.h"
#include "Clock.h"
#include "Console.h"
#include "Files.h"
#include "Fonts.h"
#include "Group.h"
#include "Http.h"
#include "Keys.h"
#include "LocalNotifier.h"
#include "Modules.h"
#include "NativeInterface.h"
#include "PlugIns.h"
#include "Random.h"
#include "Scenes.h"
#include "Screen.h"
#include "Textures.h"
#include "Timers.h"
#include "Touches.h"
#include "Transitions.h"
#include "Window.h"

namespace {
Application* running = nullptr;
}

Application& app() {
  if (!running) throw Error("there is no running application");
  return *running;
}

/// In the order in which they are made; they end in the reverse order.
struct Application::Services {
  Services(const ApplicationSettings& settings, Ref<Window> opened)
      : window(std::move(opened)),
        clock(settings.isPlayed),
        files(settings.resourceFolder, settings.documentsFolder, settings.maker, settings.identifier, settings.isPlayed),
        screen(settings, *window),
        fonts(settings.systemFont),
        audio(settings.isPlayed),
        http(settings.isPlayed),
        native(settings.isPlayed) {}

  Ref<Window> window;
  Console console;
  Clock clock;
  Random random;
  Files files;
  Screen screen;
  Textures textures;
  Fonts fonts;
  Timers timers;
  Transitions transitions;
  Ref<Stage> stage = make<Stage>();
  Touches touches;
  Keys keys;
  Audio audio;
  Http http;
  NativeInterface native;
  PlugIns plugIns;
  LocalNotifier notifier;
  Scenes scenes;
  Modules modules;
};

Application::Application(ApplicationSettings given, Ref<Window> opened)
    : services((running = this, std::make_unique<Services>(given, std::move(opened)))),
      settings(std::move(given)),
      facts(settings.facts.value_or(SystemFacts::ofThisMachine())),
      console(services->console),
      clock(services->clock),
      random(services->random),
      files(services->files),
      modules(services->modules),
      timers(services->timers),
      transitions(services->transitions),
      window(*services->window),
      screen(services->screen),
      textures(services->textures),
      fonts(services->fonts),
      stage(*services->stage),
      touches(services->touches),
      keys(services->keys),
      scenes(services->scenes),
      audio(services->audio),
      http(services->http),
      native(services->native),
      plugIns(services->plugIns),
      notifier(services->notifier) {}

Application::~Application() {
  end();
  services.reset();
  running = nullptr;
}

void Application::start(const std::function<void()>& program) {
  guard(program);
  SystemEvent started("start");
  events.dispatch(started);
}

void Application::step(double milliseconds) {
  if (settings.isPlayed) clock.moveWall(milliseconds / 1000);
  if (suspended) return;
  clock.beginFrame(milliseconds);
  audio.update(milliseconds);
  http.update();
  native.update();
  notifier.update();
  timers.update();
  transitions.update();
  stage.updateSprites(clock.now());
  FrameEvent frame(clock.now());
  events.dispatch(frame);
  scenes.update();
}

void Application::suspend() {
  if (suspended || ended) return;
  SystemEvent event("suspend");
  events.dispatch(event);
  suspended = true;
  audio.suspend();
}

void Application::resume() {
  if (!suspended || ended) return;
  suspended = false;
  clock.measure();  // the time away does not count
  audio.resumeAll();
  SystemEvent event("resume");
  events.dispatch(event);
}

void Application::end() {
  if (ended) return;
  ended = true;
  SystemEvent event("exit");
  events.dispatch(event);
  stage.empty();
  modules.endAll();
}

void Application::reportCurrentError() {
  std::string message = "unknown error";
  std::string trace;
  try {
    throw;
  } catch (const Error& error) {
    message = error.what();
    trace = error.stackTrace;
  } catch (const std::exception& error) {
    message = error.what();
  } catch (...) {
  }
  if (!isReportingError) {  // an error in a listener for errors only reaches the console
    isReportingError = true;
    UnhandledErrorEvent event(message, trace);
    const bool isClaimed = events.dispatch(event).holds();
    isReportingError = false;
    if (isClaimed) return;
  }
  console.print("Runtime error\n" + message + "\n" + trace);
}

void Application::setIdleTimer(bool isOn) { isOn ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver(); }
