#include "Application.h"

#include <SDL.h>

#include "Audio.h"
#include "Canvas.h"
#include "Capture.h"
#include "Clock.h"
#include "Console.h"
#include "DesktopPlugIns.h"
#include "EventAnalytics.h"
#include "Files.h"
#include "Fonts.h"
#include "Group.h"
#include "Http.h"
#include "Keys.h"
#include "LocalNotifier.h"
#include "Modules.h"
#include "NativeInterface.h"
#include "Physics.h"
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
        clock(settings.isFake),
        files(settings.resourceFolder, settings.documentsFolder, settings.maker, settings.identifier, settings.isFake),
        screen(settings, *window),
        fonts(settings.systemFont),
        audio(settings.isFake),
        http(settings.isFake),
        native(settings.isFake) {}

  Modules modules;  // ended long before, but what ends last may still ask whether they are there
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
  Physics physics;
  Ref<Stage> stage = make<Stage>();
  Touches touches;
  Keys keys;
  Audio audio;
  Http http;
  NativeInterface native;
  PlugIns plugIns;
  LocalNotifier notifier;
  EventAnalytics analytics;
  Scenes scenes;
};

Application::Application(const ApplicationSettings& settings, Ref<Window> opened)
    : services((running = this,  // its parts already ask `app()` while they are made
                std::make_unique<Services>(settings, std::move(opened)))),
      settings(settings),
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
      notifier(services->notifier),
      analytics(services->analytics),
      physics(services->physics) {
  addDesktopPlugIns(plugIns);
}

Application::~Application() {
  end();
  services.reset();
  running = nullptr;
}

/// A call into the program. However it ends, what was put off in it is carried out.
class Application::Step {
 public:
  explicit Step(Application& called) : application(called) { ++application.steps; }
  ~Step() {
    application.finishStep();
    --application.steps;
  }
  Step(const Step&) = delete;

 private:
  Application& application;
};

void Application::afterStep(std::function<void()> function) {
  putOff.push_back(std::move(function));
  if (steps == 0) Step{*this};
}

void Application::finishStep() {
  while (!putOff.empty()) {
    const std::function<void()> function = std::move(putOff.front());
    putOff.pop_front();
    guard(function);
  }
}

void Application::start(const std::function<void()>& program) {
  const Step step(*this);
  guard(program);
  SystemEvent started("start");
  events.dispatch(started);
}

void Application::step(double milliseconds, const std::function<void()>& input) {
  if (settings.isFake) clock.moveWall(milliseconds / 1000);
  if (suspended) return;
  const Step step(*this);
  clock.beginFrame(milliseconds);
  if (input) input();
  if (suspended) return;
  audio.update(milliseconds);
  http.update();
  native.update();
  notifier.update();
  fonts.update();
  textures.update();
  timers.update();
  transitions.update();
  physics.update(milliseconds);
  stage.updateSprites(clock.now());
  FrameEvent frame(clock.now());
  events.dispatch(frame);
  scenes.update();
}

void Application::advance(double milliseconds, double frame) {
  constexpr double kRounding = 1e-6;  // the last frame makes up for it: what is due at the end must not wait for more
  const double end = clock.now() + milliseconds;
  for (double rest = milliseconds; rest > kRounding && !exitRequested; rest = end - clock.now()) {
    if (suspended) return step(rest);  // only the wall clock goes on
    step(rest < frame + kRounding ? rest : frame);
  }
}

void Application::draw() {
  Canvas& canvas = window.canvas();
  canvas.begin(screen.toPixels(window));
  guard([&] { drawScreen(canvas); });
  canvas.end();
}

void Application::suspend() {
  if (suspended || ended) return;
  {
    const Step step(*this);  // ends here, also in a frame: the program may never come back
    touches.cancelAll();
    SystemEvent event("suspend");
    events.dispatch(event);
  }
  suspended = true;
  audio.suspendDevice();
}

void Application::resume() {
  if (!suspended || ended) return;
  const Step step(*this);
  suspended = false;
  clock.measure();  // the time away does not count
  notifier.forgetMissed();
  audio.resumeDevice();
  SystemEvent event("resume");
  events.dispatch(event);
}

void Application::end() {
  if (ended) return;
  ended = true;
  {
    const Step step(*this);
    SystemEvent event("exit");
    events.dispatch(event);
    scenes.endAll();
    stage.empty();
  }
  // What still runs may hold objects of the program, whose end needs the modules.
  transitions.endAll();
  timers.endAll();
  audio.endAll();
  http.endAll();
  native.endAll();
  events.removeAllListeners();
  modules.endAll();
}

void Application::reportCurrentError() {
  const auto [message, trace] = caughtError();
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
