// What a frame costs while somebody plays the first levels, without drawing: processor time of all threads. In the
// middle it may take 100 microseconds and at worst 5000. A change of the screen takes what it needs, and pictures are
// loaded.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "Person.h"
#include "Sheets.h"
#include "StartedGame.h"
#include "Textures.h"

namespace {

constexpr int kLastLevel = 12;
constexpr const char* kSheets[] = {kBackgroundSheet, kGeneralSheet, kPopupSheet,     kTilesSheet,
                                   kHomeSheet,       kMapSheet,     kMapHudSheet,    kBlocksSheet,
                                   kGameSheet,       kGameHudSheet, kTutorialSheet1, kTutorialSheet2};

double processorMicroseconds() {
  timespec time{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e6 + static_cast<double>(time.tv_nsec) / 1e3;
}

struct MeasuredPlay : StartedGame {
  void TestBody() override {}

  void play() {
    Person person(kLastLevel);
    person.takeFrame = [this](double milliseconds) { takeFrame(milliseconds); };
    for (holdSheets(); person.play(); holdSheets()) {
      sheets.clear();
      startAgain();
    }
  }

  std::vector<double> costs;

 private:
  void holdSheets() {
    for (const char* const sheet : kSheets) sheets.push_back(app().textures.load(sheet));
  }
  void takeFrame(double milliseconds) {
    const bool wasChanging = app().scenes.isChanging();
    const double start = processorMicroseconds();
    app().step(milliseconds);
    const double cost = processorMicroseconds() - start;
    if (!wasChanging && !app().scenes.isChanging()) costs.push_back(cost);
  }

  std::vector<Ref<Texture>> sheets;
};

void playLevels(benchmark::State& state) {
  for (auto _ : state) {
    MeasuredPlay play;
    play.play();
    std::ranges::sort(play.costs);
    const auto costOf = [&](double part) {
      return play.costs[static_cast<std::size_t>(part * static_cast<double>(play.costs.size() - 1))];
    };
    state.counters["median_us"] = costOf(0.5);
    state.counters["99%_us"] = costOf(0.99);
    state.counters["worst_us"] = costOf(1);
  }
}
BENCHMARK(playLevels)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
