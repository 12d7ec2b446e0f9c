// How long a level and its popups keep the player waiting, with their sheets loaded: a level may take 50 ms, a popup 5.
#include <benchmark/benchmark.h>

#include "Constants.h"
#include "ContentStack.h"
#include "Places.h"
#include "PlayedLevel.h"
#include "PopupBoosts.h"
#include "PopupCoinsOffer.h"
#include "PopupCoinsShop.h"
#include "PopupConfirmation.h"
#include "PopupGameOverFail.h"
#include "PopupGameOverWin.h"
#include "PopupHeartsOffer.h"
#include "PopupHeartsShop.h"
#include "PopupOutOfMoves.h"
#include "PopupPause.h"
#include "PopupTutorial.h"

namespace {

// The fixture is used here outside a test. The empty TestBody is there only so that objects of it
// can be made.
struct Visit : PlayedLevel {
  void TestBody() override {}
  static ContentStack* popups() { return find<ContentStack>(); }
  void changeTo(const char* screen) {
    // Time 0 leaves out any transition, so the single step after it is enough for the change, and
    // opening the screen falls into the measured time.
    app().scenes.gotoScene(screen, {.time = 0});
    application->step(1);
  }
};

void openLevel(benchmark::State& state) {
  Visit visit;
  // The first opening is not measured, as it may still have to load sheets.
  visit.changeTo(gameScreenScriptFile);
  for (auto _ : state) {
    state.PauseTiming();
    // Going home is needed to open the level anew, but is not part of what the player waits for.
    visit.changeTo(homeScreenScriptFile);
    state.ResumeTiming();
    visit.changeTo(gameScreenScriptFile);
  }
}
BENCHMARK(openLevel)->Unit(benchmark::kMillisecond);

template <class T>
void openPopup(benchmark::State& state) {
  Visit visit;
  visit.changeTo(gameScreenScriptFile);
  const Ref<ContentStack> stack(visit.popups());
  // Pushed once unmeasured, which also gives the first pass a popup to take away.
  stack->push<T>({});
  for (auto _ : state) {
    state.PauseTiming();
    stack->popAllContents();
    state.ResumeTiming();
    stack->push<T>({});
    // The first frame belongs to the wait, with whatever the popup puts off until then.
    app().step(1000.0 / 60);
  }
}
// A popup listed here has to do with empty parameters, since push gets {}.
BENCHMARK(openPopup<PopupPause>)->Unit(benchmark::kMillisecond);
BENCHMARK(openPopup<PopupTutorial>)->Unit(benchmark::kMillisecond);
BENCHMARK(openPopup<PopupConfirmation>)->Unit(benchmark::kMillisecond);
BENCHMARK(openPopup<PopupOutOfMoves>)->Unit(benchmark::kMillisecond);
BENCHMARK(openPopup<PopupGameOverWin>)->Unit(benchmark::kMillisecond);
BENCHMARK(openPopup<PopupGameOverFail>)->Unit(benchmark::kMillisecond);
BENCHMARK(openPopup<PopupCoinsShop>)->Unit(benchmark::kMillisecond);
BENCHMARK(openPopup<PopupCoinsOffer>)->Unit(benchmark::kMillisecond);
BENCHMARK(openPopup<PopupHeartsShop>)->Unit(benchmark::kMillisecond);
BENCHMARK(openPopup<PopupHeartsOffer>)->Unit(benchmark::kMillisecond);

}  // namespace
