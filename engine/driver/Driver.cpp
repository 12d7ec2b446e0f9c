#include "Driver.h"

#include <SDL.h>
#include <fcntl.h>
#include <sys/file.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <iostream>

#include "CommandLine.h"
#include "Random.h"
#include "Script.h"
#include "Window.h"
#include "WindowLoop.h"

namespace {

constexpr int kMisused = 2;

constexpr double kLargestScale = 2;     // of a window that opens
constexpr double kShareOfScreen = 0.9;  // the rest is for the window's frame

const SystemFacts kScriptMachine{.platformName = "Desktop", .model = "Desktop", .systemVersion = "1.0"};
constexpr std::uint64_t kScriptSeed = 1;

/// A script is played in a world of its own, which is the same wherever and whenever it runs.
void leaveThisWorld() {
  setenv("SDL_VIDEODRIVER", "offscreen", true);
  setenv("TZ", "UTC", true);
  tzset();
}

/// How large a window of that shape may be to fit well on this screen.
double fittingScale(double width, double height) {
  SDL_Rect usable{};
  // The display stays open for the window that follows.
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0 || SDL_GetDisplayUsableBounds(0, &usable) != 0) return 1;
  return std::min({kLargestScale, kShareOfScreen * usable.w / width, kShareOfScreen * usable.h / height});
}

Ref<Window> openWindow(const ApplicationSettings& settings) {
  SDL_SetHint(SDL_HINT_APP_NAME, settings.name.c_str());
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");        // a finger is no mouse besides
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // also a click that comes with the focus counts
  // The system shows the words that it proposes for what is typed, and tells long ones whole.
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  const double scale = settings.isFake ? 1 : fittingScale(settings.width, settings.height);
  return make<Window>(settings.name, static_cast<int>(settings.facts->windowWidth.value_or(settings.width * scale)),
                      static_cast<int>(settings.facts->windowHeight.value_or(settings.height * scale)),
                      !settings.isFake);
}

/// Nobody reads the events of a window that isn't shown, but the system may want the program to end.
void endWhenAsked() {
  if (SDL_QuitRequested()) app().requestExit();
}

/// Two programs on the same documents would each write over what the other one has saved.
void keepOthersOut(const Files& files) {
  static const int folder = ::open(files.path(".", Directory::kDocuments)->c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  const bool isTaken = ::flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
  check(!isTaken, "another one is running with these documents");
}

/// Answers whether the program has to start anew.
bool runOnce(const ApplicationSettings& settings, std::optional<std::uint64_t> seed, const Player& player,
             const std::function<void()>& program) {
  const Ref<Window> window = openWindow(settings);
  Application application(settings, window);
  keepOthersOut(application.files);
  if (seed) application.random.fix(*seed);
  if (player) application.events.addListener("frame", endWhenAsked);
  application.start(program);
  return player ? player() && !SDL_QuitRequested() : runWindowLoop();
}

void run(const CommandLine& line, ApplicationSettings settings, const std::function<void()>& program, Player player) {
  if (!line.script.empty()) {
    player = [script = Script(line.script)] {
      script.play();
      return false;
    };
  }
  settings.isFake = player != nullptr;
  if (settings.isFake) leaveThisWorld();
  // Who plays in a world of its own never touches the documents of this one.
  if (settings.isFake || !line.data.empty()) settings.documentsFolder = line.data;
  if (line.machine) settings.facts = line.machine;
  if (!settings.facts) settings.facts = settings.isFake ? kScriptMachine : SystemFacts::ofThisMachine();
  if (line.width) settings.facts->windowWidth = line.width;
  if (line.height) settings.facts->windowHeight = line.height;

  const std::optional<std::uint64_t> seed = settings.isFake ? line.seed.value_or(kScriptSeed) : line.seed;
  while (runOnce(settings, seed, player, program)) continue;
}

}  // namespace

int runProgram(int count, char** arguments, ApplicationSettings settings, const std::function<void()>& program,
               Player player) {
  const std::string name = std::filesystem::path(count > 0 ? arguments[0] : "").filename();
  try {
    const CommandLine line = CommandLine::parse(count, arguments);
    if (line.wantsHelp) {
      std::cout << CommandLine::help(name);
    } else {
      run(line, std::move(settings), program, std::move(player));
    }
    return EXIT_SUCCESS;
  } catch (const std::exception& error) {
    std::cerr << name << ": " << error.what() << "\n";
    return kMisused;
  }
}
