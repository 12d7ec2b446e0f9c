#include "Garden.h"

#include <array>
#include <cmath>

#include "Application.h"
#include "Console.h"
#include "Image.h"
#include "Keys.h"
#include "Modules.h"
#include "Scenes.h"
#include "Shapes.h"
#include "Sprite.h"
#include "Text.h"
#include "Textures.h"
#include "Touches.h"
#include "Transitions.h"
#include "Window.h"

namespace {

constexpr int kPetals = 4, kPetalSize = 32;
constexpr std::array<std::array<double, 3>, kPetals> kPetalColours = {
    {{1, 0.3, 0.3}, {1, 0.8, 0.2}, {0.3, 0.8, 0.4}, {0.4, 0.5, 1}}};
constexpr BlendMode kBlendModes[] = {BlendMode::kNormal, BlendMode::kAdd, BlendMode::kMultiply, BlendMode::kScreen};

/// A sheet of four round petals that are softer towards their edge.
Ref<ImageSheet> newPetals() {
  std::vector<unsigned char> pixels;
  SheetInfo::Sheet frames{.frames = {}, .sheetContentWidth = kPetals * kPetalSize, .sheetContentHeight = kPetalSize};
  for (int row = 0; row < kPetalSize; ++row) {
    for (const auto& colour : kPetalColours) {
      for (int column = 0; column < kPetalSize; ++column) {
        const double distance = std::hypot(column + 0.5 - kPetalSize / 2, row + 0.5 - kPetalSize / 2);
        for (const double part : colour) pixels.push_back(static_cast<unsigned char>(part * 255));
        pixels.push_back(static_cast<unsigned char>(255 * std::clamp(2 - distance / 8, 0.0, 1.0)));
      }
    }
  }
  for (int i = 0; i < kPetals; ++i) {
    frames.frames.push_back({.x = 1.0 * i * kPetalSize, .width = kPetalSize, .height = kPetalSize});
  }
  const auto texture =
      app().textures.fromPixels(pixels.data(), kPetals * kPetalSize, kPetalSize, kPetals * kPetalSize, kPetalSize);
  return make<ImageSheet>("petals", texture, make<SheetInfo>(frames, std::unordered_map<std::string, int>{}));
}

template <class T>
Ref<T> place(Group& group, Ref<T> object, double x, double y) {
  object->x = x;
  object->y = y;
  return group.insert(object);
}

/// By day: a flower of petals that counts the taps on it, a walking sprite, and a gate to the night.
class Day : public Scene {
 public:
  void create(const Value&) override {
    taps = 0;
    petals = newPetals();
    view->insert(make<Rect>(160, 240, 320, 480))->fill = {0.9, 0.95, 0.85};
    place(*view, make<Text>({.text = "Garden by day", .fontSize = 30}), 160, 40)->fill = {0.2, 0.3, 0.2};
    growFlower();
    showBlendModes();
    showWindow();

    const auto walker = place(
        *view, make<Sprite>(petals, std::vector<SpriteSequence>{{.name = "walk", .frames = {1, 2, 3, 4}, .time = 400}}),
        20, 440);
    walker->play();
    app().transitions.to(*walker, {.x = 300, .time = 1000});

    const auto gate = view->insert(make<Rect>(260, 400, 90, 40, 10));
    gate->fill = {0.2, 0.25, 0.5};
    place(*view, make<Text>({.text = "Night", .fontSize = 20}), 260, 400);
    gate->addListener("touch", [](TouchEvent& event) {
      if (event.phase == TouchPhase::kEnded) app().scenes.gotoScene("Night", {.time = 400});
      return true;
    });
  }
  void enter(const Value&) override { app().console.print("day"); }

 private:
  void growFlower() {
    const auto flower = place(*view, make<Group>(), 160, 150);
    for (int i = 0; i < 6; ++i) {
      const auto stalk = flower->insert(make<Group>());
      stalk->rotation = i * 60;
      const auto petal = place(*stalk, Image::fromSheet(*petals, i % kPetals + 1), 0, -40);
      petal->yScale = 1.8;
    }
    const auto count = place(*flower, make<Text>({.text = "0", .fontSize = 28}), 0, 0);
    count->fill = {0.3, 0.1, 0.3};
    flower->addListener("touch", [this, count = count.get()](TouchEvent& event) {
      app().console.print("flower", nameOf(event.phase), std::round(event.x), std::round(event.y));
      if (event.phase == TouchPhase::kEnded) count->setText(std::to_string(++taps));
      return true;
    });
  }

  void showBlendModes() {
    view->insert(make<Rect>(160, 280, 280, 25))->fill = {0.3, 0.5, 0.6};
    double x = 55;
    for (const BlendMode mode : kBlendModes) {
      const auto petal = place(*view, Image::fromSheet(*petals, 2), x, 280);
      petal->blendMode = mode;
      petal->xScale = petal->yScale = 1.5;
      x += 70;
    }
  }

  /// A window onto a part of a larger picture.
  void showWindow() {
    const auto window = place(*view, make<Container>(120, 50), 90, 360);
    window->insert(make<Rect>(0, 0, 200, 200))->fill = {0.6, 0.4, 0.3};
    for (int i = -2; i <= 2; ++i) place(*window, Image::fromSheet(*petals, 1), i * 30, i * 12)->alpha = 0.8;
  }

  Ref<ImageSheet> petals;
  int taps = 0;
};

class Night : public Scene {
 public:
  void create(const Value&) override {
    view->insert(make<Rect>(160, 240, 320, 480))->fill = {0.1, 0.1, 0.25};
    const auto moon = view->insert(make<Circle>(160, 160, 50));
    moon->fill = {1, 1, 0.8};
    place(*view,
          make<Text>(
              {.text = "Good night.\nThe flowers sleep.", .width = 200, .fontSize = 22, .align = Alignment::kCentre}),
          160, 280);
  }
  void enter(const Value&) override { app().console.print("night"); }
};

}  // namespace

void startGarden() {
  app().modules.add("Day", [] { return Value(make<Day>()); });
  app().modules.add("Night", [] { return Value(make<Night>()); });
  app().events.addListener("system", [](SystemEvent& event) { app().console.print("system", event.type); });
  app().events.addListener("key", [](KeyEvent& event) { app().console.print("key", event.keyName, event.phase); });
  app().events.addListener("resize",
                           [] { app().console.print("resize", app().window.width(), app().window.height()); });
  app().scenes.gotoScene("Day");
}
