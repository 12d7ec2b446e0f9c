// Two hundred texts, of which twenty say something new in each frame, as scores and clocks do; beside a loop that knows
// the places of all letters, fills their vertices and hands them over.
#include "Text.h"

#include <SDL.h>
#include <benchmark/benchmark.h>

#include <string>
#include <vector>

#include "BareLoop.h"
#include "Canvas.h"
#include "Fonts.h"

namespace {

constexpr int kTexts = 200, kChanging = 20, kColumns = 5;
constexpr double kLineHeight = 12, kSize = 10;

// The number always has five digits, from 10000 to 10999, so a text changes its signs but not how
// many it has: 1234 gives "Score 10234".
std::string textOf(int number) { return "Score " + std::to_string(10000 + number % 1000); }

struct Scene final : BenchApplication {
  using BenchApplication::application;

  Scene() {
    for (int i = 0; i < kTexts; ++i) {
      // Text 7 stands in column 2 and row 1, at x = 32 + 128 = 160 and y = 6 + 12 = 18.
      const double x = 32 + 64 * (i % kColumns), y = 6 + kLineHeight * (i / kColumns);
      texts.push_back(application->stage.insert(make<Text>({.text = textOf(i), .x = x, .y = y, .fontSize = kSize})));
    }
  }
  void draw() {
    // Every tenth text gets the next number, and shown grows by 20 in a frame. A text thus never
    // gets the words that it already has, which setText might otherwise pass over cheaply.
    for (int i = 0; i < kTexts; i += kTexts / kChanging) texts[static_cast<std::size_t>(i)]->setText(textOf(++shown));
    application->draw();
  }

  std::vector<Ref<Text>> texts;
  int shown = 0;
};

// Lays out the letters once, from the texts as they are when it is made, and then draws that same
// picture again and again. Later changes in the scene don't reach it; it only stands for the same
// amount of vertices.
class BareLetters {
 public:
  explicit BareLetters(const Scene& scene) : renderer(scene.application->window.renderer()) {
    Font& font = app().fonts.find("");
    for (const Ref<Text>& text : scene.texts) {
      double left = text->contentBounds().xMin;
      for (const char sign : text->text()) {
        const auto& [sheet, part, place] = font.picture(static_cast<char32_t>(sign), kSize);
        // A sign without a sheet gets no rectangle but still moves the next one on by its advance.
        if (sheet) {
          // The last sheet found serves for all letters, since draw() hands them over in one call.
          // This holds as long as they share a sheet.
          texture = sheet->handle;
          letters.push_back({part, {left, text->y + 4 + place.yMin, left + place.width(), text->y + 4 + place.yMax}});
        }
        // The advance is that of a font of size 1, hence the factor.
        left += font.advance(static_cast<char32_t>(sign)) * kSize;
      }
    }
    // Has to wait until all letters are collected: draw() writes four vertices for each without
    // looking at the end.
    vertices.resize(4 * letters.size());
    for (int i = 0; i < static_cast<int>(letters.size()); ++i) {
      for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(4 * i + corner);
    }
  }

  void draw() {
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    SDL_RenderClear(renderer);
    SDL_Vertex* vertex = vertices.data();
    for (const auto& [part, place] : letters) {
      auto add = [&](double x, double y, double u, double v) {
        *vertex++ = {{static_cast<float>(x), static_cast<float>(y)},
                     {255, 255, 255, 255},
                     {static_cast<float>(u), static_cast<float>(v)}};
      };
      add(place.xMin, place.yMin, part.xMin, part.yMin);
      add(place.xMax, place.yMin, part.xMax, part.yMin);
      add(place.xMax, place.yMax, part.xMax, part.yMax);
      add(place.xMin, place.yMax, part.xMin, part.yMax);
    }
    SDL_RenderGeometry(renderer, texture, vertices.data(), static_cast<int>(vertices.size()), indices.data(),
                       static_cast<int>(indices.size()));
    SDL_RenderPresent(renderer);
  }

 private:
  struct Letter {
    Bounds part, place;
  };
  SDL_Renderer* renderer;
  SDL_Texture* texture = nullptr;
  std::vector<Letter> letters;
  std::vector<SDL_Vertex> vertices;
  std::vector<int> indices;
};

void drawTexts(benchmark::State& state) {
  Scene scene;
  // Made after the scene, whose renderer and texts it reads in its constructor.
  BareLetters bare(scene);
  besideBareLoop(
      state, [&] { scene.draw(); }, [&] { bare.draw(); });
  state.counters["calls"] = scene.application->window.canvas().drawCalls();
}

void setText(benchmark::State& state) {
  Scene scene;
  int number = 0;
  // Changes the text without drawing it. As the number grows, each call brings other words than
  // the one before.
  for (auto _ : state) scene.texts[0]->setText(textOf(++number));
}

BENCHMARK(drawTexts)->Unit(benchmark::kMicrosecond)->UseManualTime();
BENCHMARK(setText);

}  // namespace
