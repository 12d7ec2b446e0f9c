// Phones get warm, and empty, from painting what nobody sees.
#include "Canvas.h"
#include "Places.h"
#include "PlayedLevel.h"

namespace {

constexpr double kMostTimes = 5.25;  // that each pixel is painted, on average

struct Machine {
  const char* name;
  int width, height;
};
constexpr Machine kMachines[] = {{"phone", 320, 568}, {"tablet", 768, 1024}};

class Painting : public PlayedLevel {
 protected:
  void startOn(const Machine& machine) {
    ApplicationSettings settings = testSettings();
    settings.facts->windowWidth = machine.width;
    settings.facts->windowHeight = machine.height;
    restart(settings);
    start();
  }
  /// The second picture: what stands still is painted into textures for the first.
  double timesPainted() {
    for (int i = 0; i < 2; ++i) {
      advance(50);
      application->draw();
    }
    return application->window.canvas().timesPainted();
  }
  void expectFewOn(const char* screen) {
    app().scenes.gotoScene(screen, {.time = 0});
    advance(2500);
    EXPECT_LT(timesPainted(), kMostTimes) << screen;
  }
};

}  // namespace

TEST_F(Painting, IsDoneFewTimesOver) {
  for (const Machine& machine : kMachines) {
    SCOPED_TRACE(machine.name);
    startOn(machine);
    expectFewOn(homeScreenScriptFile);
    reach(12);
    expectFewOn(mapScreenScriptFile);
    for (const int level : {1, 12}) {  // the first one explains itself
      GameLevelsManager->setLevel(level);
      expectFewOn(gameScreenScriptFile);
      app().scenes.gotoScene(mapScreenScriptFile, {.time = 0});
      advance(100);
    }
  }
}
