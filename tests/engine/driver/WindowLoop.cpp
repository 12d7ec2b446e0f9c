// The program in a real window, with a real pointer, that is resized, minimised and closed; and what phones tell it.
#include <SDL.h>
#include <gmock/gmock.h>

#include <cmath>
#include <csignal>
#include <cstdlib>
#include <memory>

#include "Driver.h"
#include "Processes.h"
#include "TestApplication.h"
#include "Textures.h"
#include "Touches.h"

namespace {

/// A screen of its own in the memory of a display server, and the garden on it.
class InWindow : public TestApplication {
 protected:
  void SetUp() override {
    if (std::system("command -v Xvfb xdotool >/dev/null") != 0) GTEST_SKIP() << "Xvfb and xdotool are not installed";
    // It writes the number of the display that it took; the other stream tells of those that were taken. Without
    // -noreset it starts anew when its last client has gone, and turns the next one away meanwhile.
    const std::string server = "exec Xvfb -displayfd 1 -noreset -screen 0 800x1100x24 -nolisten tcp 2>/dev/null";
    screen = std::make_unique<Process>(std::vector<std::string>{"sh", "-c", server}, documents + "/display");
    ASSERT_TRUE(screen->waitToHear("\n"));
    display = std::to_string(std::stoi(screen->output()));
    start();
  }

  void start() {
    garden = std::make_unique<Process>(
        std::vector<std::string>{"env", "DISPLAY=:" + display, "SDL_VIDEODRIVER=x11",
                                 "TMPDIR=" + documents,          // what is killed leaves something there
                                 "ASAN_OPTIONS=detect_leaks=0",  // the desktop's own libraries keep a little
                                 ownProgram(), "garden", "--size", "640x960", "--data", documents + "/data"},
        documents + "/garden");
    ASSERT_TRUE(waitToHear("day"));
  }

  bool waitToHear(const std::string& line) { return garden->waitToHear(line + "\n"); }
  void point(const std::string& commands) const {
    const std::string command = "DISPLAY=:" + display + " xdotool search --name garden " + commands;
    EXPECT_EQ(std::system(command.c_str()), 0) << command;
  }

  std::unique_ptr<Process> screen, garden;
  std::string display;
};

}  // namespace

TEST_F(InWindow, FollowsThePointer) {
  point("mousemove --window %1 320 220 mousedown 1 mousemove --window %1 390 340 mouseup 1");
  EXPECT_TRUE(waitToHear("flower\tbegan\t160\t110"));
  EXPECT_TRUE(waitToHear("flower\tended\t195\t170"));
  point("key --window %1 Escape");
  EXPECT_TRUE(waitToHear("key\tback\tdown"));
}

TEST_F(InWindow, SurvivesResizingMinimisingAndClosing) {
  point("windowsize %1 320 700");
  EXPECT_TRUE(waitToHear("resize\t320\t700"));
  point("mousemove --window %1 160 220 click 1");  // the picture stays in the middle: 110 units and a bar of 110 above
  EXPECT_TRUE(waitToHear("flower\tended\t160\t110"));
  point("windowsize %1 1 1");
  point("windowsize %1 640 960");

  point("windowunmap %1");
  EXPECT_TRUE(waitToHear("system\tsuspend"));
  point("windowmap %1");
  EXPECT_TRUE(waitToHear("system\tresume"));

  garden->signal(SIGTERM);
  EXPECT_EQ(garden->wait(), 0);
  EXPECT_TRUE(waitToHear("system\texit"));

  start();
  point("windowunmap %1");
  EXPECT_TRUE(waitToHear("system\tsuspend"));
  garden->signal(SIGTERM);
  EXPECT_EQ(garden->wait(), 0);
  EXPECT_TRUE(waitToHear("system\texit"));
}

/// The program in this process, so that the test can report in the place of a phone.
class OnAPhone : public TestApplication {
 protected:
  void run(const std::function<void()>& program) {
    application.reset();
    std::string name = "phone";
    char* arguments[] = {name.data()};
    const ApplicationSettings settings{
        .name = name, .identifier = name, .documentsFolder = documents, .resourceFolder = RESOURCES_FOLDER};
    EXPECT_EQ(runProgram(1, arguments, settings, program), 0);
  }

  static void report(std::initializer_list<Uint32> types) {
    for (const Uint32 type : types) {
      SDL_Event event{};
      event.type = type;
      SDL_PushEvent(&event);
    }
  }
  static void reportFinger(Uint32 type, SDL_FingerID finger, float across, float down) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.timestamp = SDL_GetTicks();
    event.tfinger.fingerId = finger;
    event.tfinger.x = across;
    event.tfinger.y = down;
    SDL_PushEvent(&event);
  }

  std::vector<std::string> heard;
};

TEST_F(OnAPhone, FollowsTheSystem) {
  std::size_t bytesWhenSuspended = 1;
  run([&] {
    app().events.addListener("system", [&](const SystemEvent& event) {
      heard.push_back(event.type);
      if (event.type == "suspend") bytesWhenSuspended = app().textures.bytesInUse();
    });
    if (!heard.empty()) return report({SDL_APP_TERMINATING});
    EXPECT_TRUE(app().textures.load("assets/General/Tiles-sheet.png"));
    EXPECT_GT(app().textures.bytesInUse(), 0u);
    report({SDL_APP_LOWMEMORY, SDL_APP_WILLENTERBACKGROUND, SDL_APP_DIDENTERFOREGROUND, SDL_RENDER_DEVICE_RESET});
  });
  // Without its pictures it starts anew.
  EXPECT_THAT(heard, testing::ElementsAre("start", "suspend", "resume", "exit", "start", "exit"));
  EXPECT_EQ(bytesWhenSuspended, 0u);
}

TEST_F(OnAPhone, HearsTheAddressThatItIsOpenedWith) {
  run([&] {
    app().events.addListener("system", [&](const SystemEvent& event) { heard.push_back(event.type + event.url); });
    for (const char* const name : {"/home/ann/picture.png", "garden://host/path;data"}) {
      SDL_Event dropped{};
      dropped.type = SDL_DROPFILE;
      dropped.drop.file = SDL_strdup(name);
      SDL_PushEvent(&dropped);
    }
    report({SDL_APP_TERMINATING});
  });
  EXPECT_THAT(heard, testing::ElementsAre("start", "opengarden://host/path;data", "exit"));
}

TEST_F(OnAPhone, FollowsEveryFinger) {
  run([&] {
    app().touches.isMultitouch = true;
    app().events.addListener("touch", [&](const TouchEvent& event) {
      heard.push_back(nameOf(event.phase) + std::string(" ") + std::to_string(std::lround(event.x)) + " " +
                      std::to_string(std::lround(event.y)));
    });
    reportFinger(SDL_FINGERDOWN, 0, 0.25f, 0.5f);
    reportFinger(SDL_FINGERDOWN, 7, 0.75f, 0.25f);
    reportFinger(SDL_FINGERMOTION, 0, 0.5f, 0.5f);
    reportFinger(SDL_FINGERUP, 7, 0.75f, 0.25f);
    report({SDL_APP_WILLENTERBACKGROUND, SDL_APP_TERMINATING});  // which takes the other one away
  });
  EXPECT_THAT(heard, testing::ElementsAre("began 80 240", "began 240 120", "moved 160 240", "ended 240 120",
                                          "cancelled -10000 -10000"));
}
