// Five thousand particles of which each lives for a second, so that many are born and die in every frame; beside a loop
// that moves the same numbers in plain memory.
#include "QVParticles.h"

#include <cmath>
#include <vector>

#include "BareLoop.h"
#include "Clock.h"
#include "ImageSheets.h"
#include "LibraryModules.h"

namespace {

constexpr int kParticles = 5000;
constexpr double kFrame = 1000.0 / 60;

struct Spark {
  double x, y, xSpeed, ySpeed, rotation, alpha, scale, end;
};

void updateParticles(benchmark::State& state) {
  BenchApplication application;
  addLibraryModules();
  const bool isRenewed = state.range(0) != 0;
  QVParticles->CreateParticleType("spark", {{"ImageSheet", newImageSheet("assets/General/General-sheet.png")},
                                            {"frames", Record::list({1})},
                                            {"velocityStart", 20},
                                            {"velocityVariation", 20},
                                            {"directionVariation", 360},
                                            {"rotationChange", 100},
                                            {"fadeOutSpeed", -0.5},
                                            {"lifeTime", isRenewed ? 1000 : 1e9},
                                            {"alphaMin", 0.1},
                                            {"scaleInSpeed", 0.1}});
  QVParticles->CreateEmitter("fire", 160, 240, 0, false, isRenewed);
  QVParticles->AttachParticleType("fire", "spark", kParticles, 1e9);
  QVParticles->StartEmitter("fire", !isRenewed);
  const auto update = [] {
    app().clock.beginFrame(kFrame);
    QVParticles->Update();
  };
  for (int i = 0; i < 120; ++i) update();

  std::vector<Spark> sparks(kParticles, Spark{160, 240, 0.01, 0.02, 0, 1, 1, 1e18});
  besideBareLoop(state, update, [&] {
    const double now = app().clock.now();
    for (Spark& spark : sparks) {
      spark.x += spark.xSpeed * kFrame;
      spark.y += spark.ySpeed * kFrame;
      spark.rotation += 0.1 * kFrame;
      spark.alpha = std::max(0.1, spark.alpha - 0.0005 * kFrame);
      spark.scale += 0.0001 * kFrame;
      if (spark.end < now || spark.x < 0 || spark.x > 320 || spark.y < 0 || spark.y > 480) spark.x = spark.y = 200;
    }
    benchmark::DoNotOptimize(sparks.data());
  });
  state.counters["particles"] = static_cast<double>(QVParticles->CountParticles());
}
BENCHMARK(updateParticles)->ArgName("renewed")->Arg(1)->Unit(benchmark::kMicrosecond)->UseManualTime();

}  // namespace
