// Two thousand images from two sheets that move, turn and fade in nested groups, beside a loop that only fills the same
// vertices and makes the same calls.
#include "Canvas.h"

#include <SDL.h>
#include <benchmark/benchmark.h>

#include <cmath>
#include <numbers>
#include <vector>

#include "BareLoop.h"
#include "Image.h"
#include "Screen.h"
#include "Textures.h"

namespace {

constexpr int kGroups = 20, kInGroup = 100;
constexpr double kSize = 8, kGroupTurn = 5;

struct Drawing final : BenchApplication {
  using BenchApplication::application;

  Drawing() {
    const std::vector<unsigned char> pixels(64 * 64 * 4, 200);
    SheetInfo::Sheet frames{.frames = {}, .sheetContentWidth = 64, .sheetContentHeight = 64};
    for (int i = 0; i < 64; ++i) {
      // Both divisions stay whole until they meet kSize: frame 10 lies at x = 2 * 8 = 16 and y = 1
      // * 8 = 8. So 64 frames fill the sheet without gaps.
      frames.frames.push_back({.x = i % 8 * kSize, .y = i / 8 * kSize, .width = kSize, .height = kSize});
    }
    const auto info = make<SheetInfo>(frames, std::unordered_map<std::string, int>{});
    // Two textures with the same pixels and frames. Neighbouring groups take different ones, so
    // the texture changes from group to group and their images can't all go out in one call.
    for (Ref<ImageSheet>& sheet : sheets) {
      sheet = make<ImageSheet>("", application->textures.fromPixels(pixels.data(), 64, 64, 64, 64), info);
    }
  }
  Ref<ImageSheet> sheets[2];
};

/// The movement that both show.
struct Movement {
  // The turn is in degrees, 90 for each unit of time, and starts again at 360: time 5 gives 450,
  // hence 90. The alpha swings between 0.1 and 0.9, so no image ever vanishes or becomes opaque.
  explicit Movement(double time) : turn(std::fmod(time * 90, 360)), alpha(0.5 + 0.4 * std::sin(time)) {}
  double turn, alpha;
  // The place follows from the number alone: image 10 has 370 % 300 = 70, plus at most 18 from the
  // turn. Both scenes must therefore count images through all groups and not within one.
  double x(int i) const { return (i * 37 % 300) + turn * 0.05; }
  double y(int i) const { return (i * 61 % 400) + turn * 0.1; }
};

/// The scene as the engine draws it.
class Scene {
 public:
  explicit Scene(Drawing& shown) : drawing(shown) {
    for (int g = 0; g < kGroups; ++g) {
      auto outer = drawing.application->stage.insert(make<Group>());
      auto inner = outer->insert(make<Group>());
      // BareScene::fill repeats this shift by g and the turn of the inner group in its own
      // formulas. Whoever changes the nesting here has to change it there.
      outer->x = g;
      inner->rotation = kGroupTurn;
      for (int i = 0; i < kInGroup; ++i) {
        images.push_back(inner->insert(Image::fromSheet(*drawing.sheets[g % 2], 1 + i % 64)));
      }
    }
  }

  void draw(const Movement& movement) {
    for (int i = 0; i < kGroups * kInGroup; ++i) {
      Image& image = *images[static_cast<std::size_t>(i)];
      image.x = movement.x(i);
      image.y = movement.y(i);
      image.rotation = movement.turn + i;
      image.alpha = movement.alpha;
    }
    drawing.application->draw();
  }

 private:
  Drawing& drawing;
  std::vector<Ref<Image>> images;
};

/// The same vertices and calls without objects.
class BareScene {
 public:
  explicit BareScene(Drawing& shown) : drawing(shown), vertices(4 * kInGroup) {
    for (int i = 0; i < kInGroup; ++i) {
      // Two triangles that share the edge from corner 0 to corner 2. Image 1 gets 4, 5, 6 and 4,
      // 6, 7. The list holds for every group, because each is filled into the same vertices from
      // the start.
      for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(4 * i + corner);
    }
  }

  void draw(const Movement& movement) {
    SDL_Renderer* renderer = drawing.application->window.renderer();
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    SDL_RenderClear(renderer);
    for (int g = 0; g < kGroups; ++g) {
      // The vertices of the previous group are overwritten here, which works because SDL copies
      // them into its queue when the call is made.
      fill(g, movement);
      SDL_Texture* texture = drawing.sheets[g % 2]->texture->handle;
      SDL_RenderGeometry(renderer, texture, vertices.data(), static_cast<int>(vertices.size()), indices.data(),
                         static_cast<int>(indices.size()));
    }
    SDL_RenderPresent(renderer);
  }

 private:
  void fill(int group, const Movement& movement) {
    const double groupTurn = kGroupTurn * std::numbers::pi / 180;
    const double groupCosine = std::cos(groupTurn), groupSine = std::sin(groupTurn);
    const auto shade = static_cast<Uint8>(movement.alpha * 255);
    // White whose colour is already multiplied by its alpha: 0.5 gives 127 in all four parts.
    const SDL_Color colour{shade, shade, shade, shade};
    SDL_Vertex* vertex = vertices.data();
    for (int i = 0; i < kInGroup; ++i) {
      const int number = group * kInGroup + i;
      // The turns of image and group add up, so the corners need a single sine and cosine. The
      // image's centre is turned by the group's angle alone and then shifted by the group's
      // number.
      const double angle = (movement.turn + number) * std::numbers::pi / 180 + groupTurn;
      const double cosine = std::cos(angle) * kSize / 2, sine = std::sin(angle) * kSize / 2;
      const double ownX = movement.x(number), ownY = movement.y(number);
      const double x = group + groupCosine * ownX - groupSine * ownY, y = groupSine * ownX + groupCosine * ownY;
      // The same frame as 1 + i % 64 in Scene, as a share of the sheet: image 74 has frame 10
      // counted from 0, so left is 2 / 8 = 0.25 and top is 1 / 8 = 0.125.
      const auto left = static_cast<float>(i % 64 % 8) / 8, top = static_cast<float>(i % 64 / 8) / 8;
      const float right = left + 0.125f, bottom = top + 0.125f;
      auto add = [&](double dx, double dy, float u, float v) {
        *vertex++ = {{static_cast<float>(x + dx), static_cast<float>(y + dy)}, colour, {u, v}};
      };
      // Corners run from top left over top right and bottom right to bottom left, the order that
      // the indices expect. At angle 0 this one lies at -4, -4 from the centre.
      add(-cosine + sine, -sine - cosine, left, top);
      add(cosine + sine, sine - cosine, right, top);
      add(cosine - sine, sine + cosine, right, bottom);
      add(-cosine - sine, -sine + cosine, left, bottom);
    }
  }

  Drawing& drawing;
  std::vector<SDL_Vertex> vertices;
  std::vector<int> indices;
};

void drawImages(benchmark::State& state) {
  Drawing drawing;
  Scene scene(drawing);
  BareScene bare(drawing);
  double time = 0;
  // Only the first loop moves time on. The second reads it, and so shows the movement that the
  // engine has just drawn.
  besideBareLoop(
      state, [&] { scene.draw(Movement(time += 0.016)); }, [&] { bare.draw(Movement(time)); });
  state.counters["calls"] = drawing.application->window.canvas().drawCalls();
}

BENCHMARK(drawImages)->Unit(benchmark::kMicrosecond)->UseManualTime();

}  // namespace
