#pragma once

#include <SDL.h>
#include <benchmark/benchmark.h>

#include <chrono>

#include "TestApplication.h"

/// An application in a fake world, for the time of a benchmark.
class BenchApplication : public TestApplication {
  void TestBody() override {}
};

/// Waits until the picture is there, or the next one would pay for it.
inline void finishPicture() {
  std::uint32_t pixel = 0;
  const SDL_Rect corner{0, 0, 1, 1};
  SDL_RenderReadPixels(app().window.renderer(), &corner, SDL_PIXELFORMAT_ARGB8888, &pixel, sizeof pixel);
}

/// Times the work, and says under "ratio" how many times as long it takes as the bare loop, which does only the
/// unavoidable part of it. To be registered with `UseManualTime`; each of the two should last some microseconds.
template <class Work, class BareLoop>
void besideBareLoop(benchmark::State& state, Work work, BareLoop bareLoop) {
  using Watch = std::chrono::steady_clock;
  std::chrono::duration<double> worked{}, looped{};
  for (auto _ : state) {
    const auto start = Watch::now();
    work();
    const auto middle = Watch::now();
    bareLoop();
    const auto end = Watch::now();
    worked += middle - start;
    looped += end - middle;
    state.SetIterationTime(std::chrono::duration<double>(middle - start).count());
  }
  state.counters["ratio"] = worked / looped;
}
