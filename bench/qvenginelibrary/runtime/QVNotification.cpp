#include "QVNotification.h"

#include "BareLoop.h"
#include "LibraryModules.h"

namespace {

constexpr char kScore[] = "kScoreChangedNotification";
constexpr int kListeners = 10, kTimes = 1000;

struct Hud : Counted {
  int score = 0;
  void showScore(int given) { score += given; }
};

/// Ten objects are told of a score. The time is that of a thousand notifications. The bare loop calls their methods by
/// pointer.
void notification(benchmark::State& state) {
  BenchApplication application;
  addLibraryModules();
  std::vector<Ref<Hud>> huds;
  void (Hud::*method)(int) = &Hud::showScore;
  benchmark::DoNotOptimize(method);
  for (int i = 0; i < kListeners; ++i) {
    huds.push_back(make<Hud>());
    QVNotification->register_(kScore, *huds.back(), method);
  }
  besideBareLoop(
      state,
      [&] {
        for (int i = 0; i < kTimes; ++i) QVNotification->notify(kScore, i);
      },
      [&] {
        for (int i = 0; i < kTimes; ++i) {
          for (const Ref<Hud>& hud : huds) ((*hud).*method)(i);
          benchmark::ClobberMemory();
        }
      });
}
BENCHMARK(notification)->UseManualTime();

}  // namespace
