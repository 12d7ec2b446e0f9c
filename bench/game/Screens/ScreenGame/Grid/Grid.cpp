// A board in full motion: 63 falling blocks, two exploding blasters, a wiper and 500 particles. It is moved and drawn
// beside a loop that only fills the same vertices and makes as many calls.
#include "Grid.h"

#include <cmath>

#include "BareLoop.h"
#include "Canvas.h"
#include "GameModules.h"
#include "ImageSheets.h"
#include "LibraryModules.h"
#include "Modules.h"
#include "QVAudio.h"
#include "QVParticles.h"
#include "Sheets.h"

namespace {

constexpr double kFrame = 1000.0 / 60;
constexpr int kParticles = 500;
// The grid's y of -320 plus nine rows of 44 above the visible ones: -320 + 396 = 76. It has to
// follow when any of these change.
constexpr double kTop = 76;  // of the visible cells

// They fall a single row, so slowly that it lasts.
constexpr GridLayout kFalling = {"abcdefg", "bcdefga", "cdefgab", "defgabc", "efgabcd",
                                 "fgabcde", "gabcdef", "abcdefg", "_______"};
// In milliseconds: a fall takes 60,000 frames, far more than the 2000 that are measured, so no
// block lands meanwhile.
constexpr double kSlowFall = 1e6;

struct MovingBoard : BenchApplication {
  MovingBoard() {
    addLibraryModules();
    addGameModules();
    app().modules.load("QVStyleConfig");
    // Otherwise the sounds of the explosions would be measured too.
    QVAudio->setEnableSfx(false);
    grid = app().stage.insert(make<Grid>(GridParams{.columns = 7,
                                                    .rows = 9,
                                                    .rowsOffset = 9,
                                                    .blockWidth = 44,
                                                    .blockHeight = 44,
                                                    .initialConfiguration = &kFalling,
                                                    .moveAnimationTime = kSlowFall}));
    grid->x = 7;
    grid->y = -320;
    grid->setBlocks({.blocks = {1, 2, 3, 4}});
    grid->init();
    // Rows are counted from the hidden ones on, so 12 and 15 can be seen. The call comes after
    // init() because give() uses the block in the cell without asking whether there is one.
    give(2, 12, BoostType::kBoostType1);
    give(6, 12, BoostType::kBoostType1);
    give(4, 15, BoostType::kBoostType2);
    explode({100, 500});
    explode({200, 650});
    spray();
    // One second passes before the first picture, so that particles and explosions are already
    // under way.
    for (int i = 0; i < 60; ++i) app().step(kFrame);
  }

  void showNextFrame() {
    app().step(kFrame);
    app().draw();
    finishPicture();
  }

 private:
  void give(int col, int row, BoostType powerUp) const {
    grid->space.at(col, row)->pushPowerUp(make<PowerUp>(powerUp));
  }
  void explode(Point place) {
    // The callback starts the next explosion at the same place, so the board never comes to rest.
    // It holds this, so the board has to outlive the animation.
    grid->makeExplosionAnimation(place, {}, [this, place] { explode(place); });
  }
  static void spray() {
    // The long lifetime keeps particles from dying, so their number doesn't sink during the
    // measurement.
    QVParticles->CreateParticleType("dust", {{"ImageSheet", newImageSheet(kGameSheet)},
                                             {"frames", Record::list({"part_stardust"})},
                                             {"velocityStart", 1},
                                             {"directionVariation", 360},
                                             {"rotationChange", 100},
                                             {"emissionRadius", 120},
                                             {"scaleStart", 0.3},
                                             {"lifeTime", 1e9},
                                             {"blendMode", "add"}});
    QVParticles->CreateEmitter("blast", 160, 280);
    // Joins the two by name, so both the type and the emitter must have been made before.
    QVParticles->AttachParticleType("blast", "dust", kParticles, 1e9);
    QVParticles->StartEmitter("blast", true);
    QVParticles->StartAutoUpdate();
  }

  Ref<Grid> grid;
};

// Copies the boxes of everything visible from the stage once and afterwards needs no display
// objects. Its number of calls comes from the last picture of the engine, so something must have
// been drawn before it is made.
class BareBoard {
 public:
  BareBoard() : texture(newImageSheet(kGameSheet)->texture), calls(app().window.canvas().drawCalls()) {
    take(app().stage, {});
    for (int i = 0; i < static_cast<int>(boxes.size()); ++i) {
      for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(4 * i + corner);
    }
    vertices.resize(4 * boxes.size());
  }

  void draw() {
    SDL_Renderer* const renderer = app().window.renderer();
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    SDL_RenderClear(renderer);
    fill();
    // Rounded up, so that no box is left over and there are never more calls than the engine made:
    // 700 boxes in 12 calls give 59 for each and 51 for the last. Zero calls would divide by zero.
    const int inCall = (size() + calls - 1) / calls;
    for (int first = 0; first < size(); first += inCall) {
      const int count = std::min(inCall, size() - first);
      // The vertices begin at the first box of this call, so the indices can always be read from
      // their start.
      SDL_RenderGeometry(renderer, texture->handle, &vertices[static_cast<std::size_t>(4 * first)], 4 * count,
                         indices.data(), 6 * count);
    }
    SDL_RenderPresent(renderer);
    finishPicture();
  }

  int size() const { return static_cast<int>(boxes.size()); }

 private:
  struct Box {
    Bounds own;
    Transform toContent;
  };

  // Goes down through the groups and multiplies the transforms on the way, so that each box keeps
  // a single one that leads straight to the stage. Groups themselves give no box, only what they
  // hold.
  void take(const Group& group, const Transform& toContent) {
    for (std::size_t i = 1; i <= group.numChildren(); ++i) {
      const DisplayObject& child = *group.child(i);
      const Transform whole = toContent * child.transform();
      const auto* const inner = dynamic_cast<const Group*>(&child);
      // Stands before the descent, so a hidden group takes all its children with it.
      if (!child.isVisible) continue;
      if (inner) {
        // Whatever ends at or above the visible cells is left out, such as blocks in the hidden
        // rows. A box that reaches in by a little counts whole.
        take(*inner, whole);
      } else if (whole.apply(child.localBounds()).yMax > kTop) {
        boxes.push_back({child.localBounds(), whole});
      }
    }
  }

  void fill() {
    // The time shifts all boxes slightly and changes their shade between 150 and 250, so each
    // picture needs new vertices.
    time += 0.001;
    SDL_Vertex* vertex = vertices.data();
    const auto shade = static_cast<Uint8>(200 + 50 * std::sin(time));
    for (const auto& [own, toContent] : boxes) {
      const auto add = [&](double x, double y, float u, float v) {
        const Point place = toContent.apply(Point{x, y});
        *vertex++ = {
            {static_cast<float>(place.x), static_cast<float>(place.y + time)}, {shade, shade, shade, shade}, {u, v}};
      };
      // Every box shows the same tenth of the texture: the amount of work should match the
      // engine's, not the picture.
      add(own.xMin, own.yMin, 0, 0);
      add(own.xMax, own.yMin, 0.1F, 0);
      add(own.xMax, own.yMax, 0.1F, 0.1F);
      add(own.xMin, own.yMax, 0, 0.1F);
    }
  }

  const Ref<Texture> texture;
  const int calls;
  double time = 0;
  std::vector<Box> boxes;
  std::vector<SDL_Vertex> vertices;
  std::vector<int> indices;
};

void moveBoard(benchmark::State& state) {
  MovingBoard board;
  // BareBoard reads the number of calls and the places of all objects, and both need a finished
  // frame.
  board.showNextFrame();
  BareBoard bare;
  besideBareLoop(
      state, [&] { board.showNextFrame(); }, [&] { bare.draw(); });
  state.counters["objects"] = bare.size();
  state.counters["calls"] = app().window.canvas().drawCalls();
}
BENCHMARK(moveBoard)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(2000);

}  // namespace
