#include "QVTimer.h"

#include "BareLoop.h"
#include "LibraryModules.h"

namespace {

constexpr int kTimers = 10000;
constexpr double kFrame = 1000.0 / 60;

/// From a tenth of a second to ten seconds.
double intervalOf(int timer) { return 100 + timer * 0.99; }

/// A frame with many timers pending, of which some are due. The bare loop looks at every due time.
void timersPending(benchmark::State& state) {
  BenchApplication application;
  addLibraryModules();

  struct Due {
    double time, interval;
  };
  std::vector<Due> all;
  int calls = 0, bareCalls = 0;
  for (int i = 0; i < kTimers; ++i) {
    delayedCall(
        intervalOf(i), [&calls] { ++calls; }, 0);
    all.push_back({intervalOf(i), intervalOf(i)});
  }

  besideBareLoop(
      state,
      [&] {
        app().clock.beginFrame(kFrame);
        app().timers.update();
      },
      [&] {
        const double now = app().clock.now();
        for (Due& due : all) {
          if (due.time > now) continue;
          due.time += due.interval;
          ++bareCalls;
        }
        benchmark::DoNotOptimize(bareCalls);
      });
  state.counters["calls"] = benchmark::Counter(calls, benchmark::Counter::kAvgIterations);
}
BENCHMARK(timersPending)->UseManualTime();

}  // namespace
