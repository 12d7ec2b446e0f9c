// How many whole plays of a level a bot makes in a second, on one core and without pictures. The levels are measured
// with thousands of them: there should be 20 at least.
#include "LevelInGame.h"

#include <benchmark/benchmark.h>

#include "Bots.h"
#include "StartedGame.h"

namespace {

struct Table : StartedGame {
  void TestBody() override {}
};

void playLevel(benchmark::State& state) {
  const Table table;
  Random random;
  double boardTime = 0, chains = 0;
  for (auto _ : state) {
    const auto play = make<LevelInGame>(static_cast<int>(state.range(0)), random);
    for (; !play->hasEnded(); ++chains) play->link(chooseChain(Bot::kGreedy, play->board(), random));
    boardTime += play->time();
  }
  state.counters["plays"] = benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
  state.counters["chains"] = benchmark::Counter(chains, benchmark::Counter::kAvgIterations);
  state.counters["seconds"] = benchmark::Counter(boardTime / 1000, benchmark::Counter::kAvgIterations);
}
BENCHMARK(playLevel)->ArgName("level")->Arg(4)->Arg(20)->Arg(40)->Arg(60)->Unit(benchmark::kMillisecond);

}  // namespace
