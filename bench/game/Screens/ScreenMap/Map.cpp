// A map that is thrown: each frame scrolls it on, makes and ends map screens, and draws it.
#include "BarePicture.h"
#include "Constants.h"
#include "Places.h"
#include "QVSettings.h"
#include "Scenes.h"
#include "StartUp.h"
#include "Touches.h"

namespace {

struct ThrownMap : BenchApplication {
  ThrownMap() {
    application->start(startUp);
    advance(1000);
    QVSettings->write(kLastLevelReached, 40);
    app().scenes.gotoScene(mapScreenScriptFile, {.time = 0});
    advance(500);
  }

  /// Thrown anew as soon as it has become slow, and back at the ends.
  void showNextFrame() {
    if (frame++ % 60 == 0) {
      const double step = frame % 960 < 480 ? 60 : -60;
      for (int i = 0; i < 3; ++i) {
        app().touches.feed(i == 0 ? TouchPhase::kBegan : TouchPhase::kMoved, {3, 240 + i * step});
        application->step(1000.0 / 60);
      }
      app().touches.feed(TouchPhase::kEnded, {3, 240 + 2 * step});
    }
    application->step(1000.0 / 60);
    application->draw();
    finishPicture();
  }

  int frame = 0;
};

void throwMap(benchmark::State& state) {
  ThrownMap map;
  for (int i = 0; i < 1000; ++i) map.showNextFrame();  // has every sheet loaded
  BarePicture bare;
  bare.take(app().stage, {}, 1);
  check(bare.size() > 50, "there is nothing to see");
  besideBareLoop(
      state, [&] { map.showNextFrame(); }, [&] { bare.draw(); });
}
BENCHMARK(throwMap)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(2000);

}  // namespace
