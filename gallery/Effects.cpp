#include <array>
#include <cmath>

#include "Application.h"
#include "Colors.h"
#include "Pages.h"
#include "QVAnimatedLabel.h"
#include "QVColorTransition.h"
#include "QVGraphicsUtils.h"
#include "QVMovingBackground.h"
#include "QVTransitionImproved.h"
#include "Shapes.h"
#include "Sheets.h"

namespace {

Ref<Image> newFace(const std::string& name, double x, double y, double size = 1) {
  Ref<Image> face = QVStyle->newImage({.name = name + "_00", .imageSheet = kBlocksSheet, .x = x, .y = y});
  face->xScale = face->yScale = size;
  return face;
}

}  // namespace

// --- rising labels --------------------------------------------------------------------------------------------------

Ref<LivingGroup> risingLabelPage() {
  auto page = make<LivingGroup>();
  page->insert(newFace("green", centerX, 200, 2));
  auto points = page->insert(make<QVAnimatedLabel>(
      {.label = "+100", .y = 130, .defaultStyle = "settingsOptions", .shadowStyle = "BoxTextTitle"}));
  page->insert(
      galleryButton("Play", centerX - 60, 320, [points = points.get()] { points->play([] { tell("It has gone"); }); }));
  page->insert(galleryButton("Pause", centerX + 60, 320, [points = points.get()] { points->pause(); }));
  page->insert(galleryButton("Resume", centerX - 60, 370, [points = points.get()] { points->resume(); }));
  page->insert(galleryButton("Stop", centerX + 60, 370, [points = points.get()] { points->stop(); }));
  return page;
}

// --- colours --------------------------------------------------------------------------------------------------------

namespace {

constexpr double kSwatchesY = 110, kSwatch = 64, kPictureY = 250;

class ColoursPage : public LivingGroup {
 public:
  ColoursPage() {
    for (std::size_t i = 0; i < swatches.size(); ++i) {
      const double x = centerX + (static_cast<double>(i) - 1) * 100;
      swatches[i] = insert(make<Rect>(x, kSwatchesY, kSwatch, kSwatch, 12));
      insert(QVStyle->newText("GameGoalText2", {.label = kCaptions[i], .x = x, .y = kSwatchesY + 46}));
    }
    insert(galleryButton("Blend", centerX, 190, [this] { blend(); }));

    picture->insert(newFace("blue", centerX - 70, kPictureY, 1.5));
    picture->insert(newFace("orange", centerX + 70, kPictureY, 1.5));
    picture->insert(QVStyle->newText("settingsOptions", {.label = "TEXT", .x = centerX, .y = kPictureY}));
    const Colour green = rgb(120, 255, 120);
    insert(galleryButton("Tint all", centerX - 75, 320, [this, green] { setGroupFillColor(*picture, green); }));
    insert(galleryButton("Tint faces", centerX + 65, 320, [this, green] { setGroupFillColorNoText(*picture, green); }));
    insert(galleryButton("Glow", centerX - 75, 365, [this] { setGroupBlendMode(*picture, BlendMode::kAdd); }));
    insert(galleryButton("Plain", centerX + 65, 365, [this] {
      setGroupFillColor(*picture, Colour());
      setGroupBlendMode(*picture, BlendMode::kNormal);
    }));
  }

 private:
  static constexpr const char* kCaptions[] = {"all of it", "parts apart", "a bounce"};

  void blend() {
    cancelAllTransitions();
    const Colour gold = rgb(255, 200, 0), sea = rgb(0, 90, 200);
    startTransition(colorTransition(
        *swatches[0], {.colorFrom = gold, .colorTo = sea, .onComplete = [] { tell("The first one has arrived"); }}));
    swatches[1]->fill = Colour(1);
    startTransition(colorTransition(*swatches[1], {.colorFrom = {1, {}, {}}, .colorTo = {0, 0, 0}, .time = 600}));
    startTransition(colorTransition(*swatches[1], {.colorFrom = {{}, {}, 1}, .colorTo = {0, 0, 0}, .delay = 900}));
    startTransition(colorTransition(
        *swatches[2], {.colorFrom = sea, .colorTo = gold, .time = 2000, .transition = Easing::kOutBounce}));
  }

  std::array<Ref<Rect>, 3> swatches;
  const Ref<Group> picture = insert(make<Group>());
};

}  // namespace

Ref<LivingGroup> coloursPage() { return make<ColoursPage>(); }

// --- endless strips -------------------------------------------------------------------------------------------------

namespace {

constexpr double kLevelStripY = -110, kUprightStripX = 120;  // from the middle of the screen

GridImage face(const char* name, double gap, double aside) {
  return {.image = gridPicture({.name = std::string(name) + "_00", .imageSheet = kBlocksSheet}),
          .offsetX = gap,
          .offsetY = aside};
}

class StripsPage : public LivingGroup {
 public:
  StripsPage() {
    level->y = kLevelStripY;
    upright->x = kUprightStripX;
    upright->isVisible = false;
    insert(galleryButton("Faster", 75, 270, [this] { setVelocity(velocity + 1); }));
    insert(galleryButton("Slower", 170, 270, [this] { setVelocity(velocity - 1); }));
    insert(galleryButton("Turn", 75, 320, [this] { setVelocity(-velocity); }));
    insert(galleryButton("Stop", 170, 320, [this] { setVelocity(0); }));
    insert(galleryButton("Other way up", 122, 370, [this] { std::swap(level->isVisible, upright->isVisible); }));
  }

 protected:
  void onStart() override { app().events.addListener("frame", *this, &StripsPage::move); }
  void onStop() override { app().events.removeListener("frame", *this, &StripsPage::move); }

 private:
  void setVelocity(double wanted) {
    velocity = wanted;
    tell("velocity = " + numberText(velocity));
  }
  void move() {
    level->moveBackground(velocity);
    upright->moveBackground(velocity);
  }

  double velocity = 1;
  const Ref<QVMovingBackground> level = insert(make<QVMovingBackground>(
      {.images = {face("blue", 20, -12), face("red", 20, 12), face("green", 60, 0)}, .sense = {1, 0}}));
  const Ref<QVMovingBackground> upright =
      insert(make<QVMovingBackground>({.images = {face("purple", 0, 4), face("aqua", 0, 4)}, .sense = {0, 1}}));
};

}  // namespace

Ref<LivingGroup> stripsPage() { return make<StripsPage>(); }
