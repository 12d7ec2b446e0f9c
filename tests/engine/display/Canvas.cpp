// What is drawn, looked at: small scenes beside pictures of how they should look.
#include "Canvas.h"

#include "Allocations.h"
#include "Capture.h"
#include "Image.h"
#include "Physics.h"
#include "PictureComparison.h"
#include "Screen.h"
#include "Shapes.h"
#include "Sheet.h"
#include "StillGroup.h"
#include "TestApplication.h"
#include "Textures.h"

namespace {

constexpr double kWidth = 160, kHeight = 120;
const std::string kRoom = TEST_DATA_FOLDER "/engine/display";

class Pictures : public TestApplication {
 protected:
  Pictures() { open(kWidth, kHeight); }
  void open(double windowWidth, double windowHeight) {
    ApplicationSettings settings = testSettings();
    settings.resourceFolder = kRoom + "/data";
    settings.width = kWidth;
    settings.height = kHeight;
    settings.facts->windowWidth = windowWidth;
    settings.facts->windowHeight = windowHeight;
    restart(settings);
  }

  template <class T>
  Ref<T> show(Ref<T> object, double x, double y) {
    object->x = x;
    object->y = y;
    return application->stage.insert(object);
  }
  Ref<Rect> backdrop(Colour colour) {
    auto rect = application->stage.insert(make<Rect>(kWidth / 2, kHeight / 2, kWidth, kHeight));
    rect->fill = colour;
    return rect;
  }
  /// One of the four tiles of 16 x 16, which lie side by side without a gap.
  Ref<Image> tile(int number) {
    SheetInfo::Sheet frames{.frames = {}, .sheetContentWidth = 64, .sheetContentHeight = 16};
    for (int i = 0; i < 4; ++i) frames.frames.push_back({.x = 16.0 * i, .y = 0, .width = 16, .height = 16});
    const auto info = make<SheetInfo>(frames, std::unordered_map<std::string, int>{});
    return Image::fromSheet(*ImageSheet::load("tiles.png", info), number);
  }
};

void expectColour(const Colour& seen, const Colour& expected, double tolerance = 0.02) {
  EXPECT_NEAR(seen.r, expected.r, tolerance);
  EXPECT_NEAR(seen.g, expected.g, tolerance);
  EXPECT_NEAR(seen.b, expected.b, tolerance);
}

}  // namespace

TEST_F(Pictures, BlendModesWorkOnColoursMultipliedByAlpha) {
  const Colour under(0.4, 0.6, 0.2), over(0.5, 0.25, 1, 0.5);
  struct Case {
    BlendMode mode;
    Colour expected;
  };
  const Case cases[] = {{BlendMode::kNormal, {0.45, 0.425, 0.6}},
                        {BlendMode::kAdd, {0.65, 0.725, 0.7}},
                        {BlendMode::kMultiply, {0.3, 0.375, 0.2}},
                        {BlendMode::kScreen, {0.55, 0.65, 0.6}}};
  backdrop(under);
  auto rect = application->stage.insert(make<Rect>(20, 20, 20, 20));
  auto glow = show(Image::fromFile("glow.png"), 100, 60);
  rect->fill = over;
  for (const auto& [mode, expected] : cases) {
    rect->blendMode = glow->blendMode = mode;
    expectColour(colourAt(20, 20), expected);
    expectColour(colourAt(85, 45), under, 0.005);  // transparent texels change nothing
  }
  // Half of the opacity from the object, half from its group.
  auto group = application->stage.insert(make<Group>());
  group->insert(rect);
  rect->blendMode = BlendMode::kNormal;
  rect->fill = Colour(1.0);
  rect->alpha = group->alpha = 0.5;
  expectColour(colourAt(20, 20), {0.55, 0.7, 0.4});
}

TEST_F(Pictures, ShapesHaveSmoothEdges) {
  backdrop({0.2, 0.25, 0.4});
  auto plain = application->stage.insert(make<Rect>(25, 20, 30, 20));
  plain->fill = {0.9, 0.3, 0.3};
  plain->stroke = Colour(1.0);
  plain->strokeWidth = 2;
  auto turned = application->stage.insert(make<Rect>(70, 25, 30, 20));
  turned->fill = {0.3, 0.8, 0.4};
  turned->rotation = 30;
  auto round = application->stage.insert(make<Rect>(125, 25, 50, 30, 8));
  round->fill = {1, 0.8, 0.2};
  round->stroke = {0.5, 0.3, 0};
  round->strokeWidth = 3;
  auto circle = application->stage.insert(make<Circle>(30, 80, 22));
  circle->fill = Colour(1.0);
  auto oval = application->stage.insert(make<Circle>(85, 80, 20));
  oval->setHeight(20);
  oval->fill = {0.4, 0.7, 1, 0.5};
  oval->stroke = Colour(1.0);
  oval->strokeWidth = 1;
  auto ring = application->stage.insert(make<Circle>(135, 80, 16));
  ring->fill = {0, 0, 0, 0};
  ring->stroke = {1, 0.5, 0.5};
  ring->strokeWidth = 6;
  expectScreen(kRoom + "/expected/shapes.png");
}

TEST_F(Pictures, GroupsSheetsMasksAndWindows) {
  backdrop({0.25, 0.5, 0.5});
  for (int i = 1; i <= 4; ++i) show(tile(i), 18.0 * i, 14);  // pixel for pixel
  auto group = show(make<Group>(), 120, 24);
  group->rotation = 20;
  group->xScale = -1.5;
  group->yScale = 1.5;
  for (int i = 1; i <= 4; ++i) group->insert(tile(i))->x = 12.0 * i - 30;

  auto masked = show(make<Group>(), 30, 65);
  masked->mask = {.picture = MaskPicture::load("ring.png"), .x = 2, .xScale = 1.2, .yScale = 0.8, .rotation = 30};
  masked->insert(make<Rect>(0, 0, 60, 60))->fill = {1, 0.9, 0.3};
  masked->insert(make<Rect>(0, 0, 60, 10))->fill = {0.8, 0.2, 0.5};

  auto upright = show(make<Container>(30, 20), 80, 65);
  upright->insert(make<Circle>(10, 0, 16));
  auto turned = show(make<Container>(30, 20), 125, 75);
  turned->rotation = 25;
  turned->insert(make<Circle>(10, 0, 16))->fill = {1, 0.6, 0.6};
  auto outside = show(make<Container>(60, 40), 155, 110);  // reaches beyond the edges of the screen
  outside->rotation = 45;
  outside->insert(make<Rect>(0, 0, 60, 40))->fill = {0.5, 0.9, 0.5};
  expectScreen(kRoom + "/expected/groups.png");
}

TEST_F(Pictures, PicturesAreCrispAtEveryScale) {
  for (const int scale : {1, 2, 4}) {
    open(kWidth * scale, kHeight * scale);
    // Odd places, as layouts have them: half a pixel must not blur the picture, nor must a turn onto its side.
    const auto picture = show(tile(1), 20.125, 20.375);
    const Colour red = rgb(220, 40, 40), spot = rgb(255, 240, 120);
    for (const double rotation : {0, 90, 180, -90, 360}) {
      picture->rotation = rotation;
      for (const auto& [texel, colour] : {std::pair(1, red), {2, spot}, {5, spot}, {6, red}}) {
        const double middle = texel + 0.5 - 8;
        const Point place = picture->localToContent({middle, middle});
        expectColour(colourAt(place.x, place.y), colour, 0.005);
      }
    }
  }
}

TEST_F(Pictures, FramesOfStretchedPiecesHaveNoGaps) {
  const Colour behind(0, 0, 0);
  backdrop(behind);
  // The side of a box of odd height: a piece as it is, one that is stretched, one as it is.
  for (const double middle : {60.0, 60.5}) {
    const double half = 20.5;
    auto top = show(tile(1), 40, middle - half - 8), side = show(tile(1), 40, middle);
    side->setHeight(2 * half);
    auto bottom = show(tile(1), 40, middle + half + 8);
    for (double y = middle - half - 4.5; y < middle + half + 4; ++y) {
      EXPECT_GT(colourAt(40.5, y).r, 0.4) << y << " of a frame around " << middle;
    }
    for (const auto& piece : {top, side, bottom}) piece->destroy();
  }
}

TEST_F(Pictures, StretchedPicturesEndWhereShapesDo) {
  const Colour black(0, 0, 0);
  backdrop(black);
  // The shape hides the picture, also when their edges lie in the middle of a pixel.
  const auto picture = show(tile(1), 40.5, 40.5);
  picture->setWidth(40);
  picture->setHeight(40);
  show(make<Rect>(0, 0, 40, 40), 40.5, 40.5)->fill = black;
  for (const double edge : {20.5, 60.5}) {
    expectColour(colourAt(40.5, edge), black);
    expectColour(colourAt(edge, 40.5), black);
  }
}

TEST_F(Pictures, NeighboursInASheetNeverShow) {
  backdrop(Colour(0.0));
  auto blue = show(tile(3), 60, 60);  // between green and white
  blue->xScale = 3.3;
  blue->yScale = 3.3;
  for (const double shift : {0.0, 0.2, 0.4, 0.6, 0.8}) {
    blue->x = 60 + shift;
    for (const double edge : {-8.0 * 3.3, 8.0 * 3.3}) {
      for (const double inwards : {0.1, 0.6, 1.1}) {
        const Colour seen = colourAt(blue->x + edge - std::copysign(inwards, edge), 60);
        EXPECT_GE(seen.b, 2.4 * seen.g) << "both shades of the tile are 2.55 times as blue as green";
      }
    }
  }
}

TEST_F(Pictures, MasksClipTouches) {
  auto group = show(make<Group>(), 50, 50);
  group->mask = {.picture = MaskPicture::load("ring.png"), .xScale = 2, .yScale = 2};
  group->insert(make<Rect>(0, 0, 200, 200));
  auto isFound = [&](Point place) {
    std::vector<DisplayObject*> found;
    application->stage.findAt(place, found);
    return !found.empty();
  };
  EXPECT_FALSE(isFound({50, 50}));
  EXPECT_TRUE(isFound({76, 50}));
  EXPECT_FALSE(isFound({95, 50}));
  group->mask.x = 30;
  EXPECT_TRUE(isFound({50, 50}));
  group->mask.picture = nullptr;
  EXPECT_TRUE(isFound({5, 5}));
  EXPECT_FALSE(MaskPicture::load("missing.png"));
}

TEST_F(Pictures, TheScreenReachesBesideTheContentArea) {
  open(200, 120);
  const Screen& screen = application->screen;
  EXPECT_EQ(screen.visibleBounds(), (Bounds{-20, 0, 180, 120}));
  EXPECT_EQ(screen.pixelsPerUnit, 1);
  auto wide = application->stage.insert(make<Rect>(80, 60, 1000, 1000));
  expectColour(colourAt(-19, 60), Colour(1.0));

  // Another shape later shows the same, with bars.
  application->window.resize(200, 200);
  EXPECT_EQ(screen.visibleBounds(), (Bounds{-20, 0, 180, 120}));
  expectColour(colourAt(-19, 1), Colour(1.0));
  expectColour(colourAt(80, -10), Colour(0.0));
  application->window.resize(400, 240);
  expectColour(colourAt(179, 119), Colour(1.0));
}

TEST_F(Pictures, ACapturedPictureLiesWhereItWasTaken) {
  for (const double scale : {1.0, 2.0}) {
    open(kWidth * scale, kHeight * scale);
    backdrop({0.2, 0.2, 0.6});
    show(tile(1), 50, 50);
    auto group = show(make<Group>(), 90, 50);
    group->insert(tile(2))->alpha = 0.5;
    auto whole = captureBounds({40, 40, 100, 60});
    auto alone = captureObject(*group);
    EXPECT_EQ(whole->contentBounds(), (Bounds{40, 40, 100, 60}));
    EXPECT_EQ(alone->contentBounds(), (Bounds{0, 0, kWidth, kHeight}));

    const Colour red = colourAt(50, 55), mixed = colourAt(90, 55);
    application->stage.scenes->toFront();
    application->stage.scenes->insert(whole);
    expectColour(colourAt(50, 55), red, 0.005);
    expectColour(colourAt(90, 55), mixed, 0.005);
    whole->destroy();
    group->destroy();
    application->stage.insert(alone);
    expectColour(colourAt(90, 55), mixed, 0.01);
    expectColour(colourAt(50, 55), red, 0.005);
  }
  saveBounds(documents + "/part.png", {10, 20, 30, 50});
  EXPECT_EQ(readPixels(documents + "/part.png")->h, 60) << "in pixels";
  EXPECT_THROW(saveBounds(documents + "/none/part.png", {10, 20, 30, 50}), Error);
  EXPECT_FALSE(captureBounds({10, 10, 10, 10}));
  EXPECT_FALSE(captureBounds({1000, 0, 2000, 10}));
}

TEST_F(Pictures, WireframesShowOutlinesOnly) {
  application->stage.drawMode = DrawMode::kWireframe;
  show(tile(1), 30, 30)->xScale = 2;
  application->stage.insert(make<Circle>(80, 60, 20))->fill = {1, 0.5, 0};
  show(tile(4), 120, 80)->rotation = 30;
  expectScreen(kRoom + "/expected/wireframe.png");
}

TEST_F(Pictures, NothingShowsBesideAWindow) {
  auto outer = show(make<Container>(20, 20), 30, 30);
  auto inner = outer->insert(make<Container>(20, 20));
  inner->insert(make<Rect>(0, 0, 200, 200));
  inner->insert(tile(1))->xScale = 20;
  inner->x = 10;
  expectColour(colourAt(30.5, 30), rgb(220, 40, 40), 0.01);
  expectColour(colourAt(29, 30), Colour(0.0));
  expectColour(colourAt(41, 30), Colour(0.0));
  inner->x = 20;  // side by side: they have no place in common
  expectColour(colourAt(41, 30), Colour(0.0));
  expectColour(colourAt(100, 100), Colour(0.0));
  inner->x = 0;
  inner->setWidth(0);
  expectColour(colourAt(30, 30), Colour(0.0));
}

TEST_F(Pictures, AnObjectThatCannotBeDrawnEndsNothing) {
  struct Broken : Rect {
    Broken() : Rect(0, 0, 10, 10) {}
    void draw(Canvas&, const Transform&, double) override { throw Error("no picture"); }
  };
  backdrop({0, 0, 0.5});
  const auto masked = show(make<Group>(), 60, 60);
  masked->mask.picture = MaskPicture::load("ring.png");
  masked->insert(make<Broken>());
  application->draw();
  EXPECT_TRUE(takePrinted().starts_with("Runtime error\nno picture"));
  captureObject(*masked);
  EXPECT_TRUE(takePrinted().starts_with("Runtime error\nno picture"));
  masked->destroy();
  expectColour(colourAt(60, 60), {0, 0, 0.5});
}

TEST_F(Pictures, AsManyCallsAsChangesOfPicture) {
  auto& stage = application->stage;
  auto calls = [&] {
    application->draw();
    return application->window.canvas().drawCalls();
  };
  const int before = calls();
  for (int i = 0; i < 50; ++i) {
    auto group = show(make<Group>(), i, i);
    group->insert(tile(1 + i % 4))->rotation = 10 * i;
  }
  EXPECT_EQ(calls(), before + 1);
  for (int i = 0; i < 20; ++i) stage.insert(make<Rect>(i, i, 5, 5, i % 2));
  EXPECT_EQ(calls(), before + 2);
  show(tile(2), 10, 10)->blendMode = BlendMode::kAdd;
  show(tile(2), 10, 10)->blendMode = BlendMode::kAdd;
  EXPECT_EQ(calls(), before + 3);
  show(tile(2), 10, 10)->alpha = 0;
  EXPECT_EQ(calls(), before + 3);
}

TEST_F(Pictures, AFrameThatStartsNothingTakesNoMemory) {
  auto group = show(make<Group>(), 60, 60);
  group->rotation = 10;
  group->mask.picture = MaskPicture::load("ring.png");
  for (int i = 1; i <= 4; ++i) group->insert(tile(i))->x = 10 * i;
  show(make<Container>(30, 20), 50, 50)->insert(make<Circle>(0, 0, 20))->strokeWidth = 2;
  application->stage.insert(make<Rect>(100, 100, 30, 30, 6));
  auto frames = [&](int count) {
    for (int i = 0; i < count; ++i) {
      group->x += 0.5;
      advance(16);
      application->draw();
    }
  };
  frames(3);
  const std::size_t before = allocationCount();
  frames(20);
  EXPECT_EQ(allocationCount(), before);
}

TEST_F(Pictures, BodiesShowOverTheStage) {
  auto box = application->stage.insert(make<Rect>(80, 60, 40, 40));
  box->fill = {0, 0, 0.5};
  application->physics.addBody(*box);
  application->stage.drawMode = DrawMode::kHybrid;
  EXPECT_GT(colourAt(60, 60).g, 0.4);
  expectColour(colourAt(80, 60), {0, 0, 0.5});
  application->stage.drawMode = DrawMode::kDefault;
  expectColour(colourAt(60, 60), {0, 0, 0.5});
}

TEST_F(Pictures, WhatStandsStillLooksTheSameInOnePicture) {
  const auto under = backdrop({0.7, 0.5, 0.2});
  const auto fill = [&](Group& group) {
    constexpr BlendMode kModes[] = {BlendMode::kNormal, BlendMode::kMultiply, BlendMode::kAdd, BlendMode::kScreen};
    for (int i = 0; i < 4; ++i) {
      auto box = group.insert(make<Rect>(40 * i - 60, 0, 36, 80, 5 * (i % 2)));
      box->fill = {0.4, 0.2, 0.3, 0.7};
      box->blendMode = kModes[i];
      auto glow = group.insert(Image::fromFile("glow.png"));
      glow->x = 40 * i - 50;
      glow->y = 20 * i - 30;
      glow->blendMode = kModes[i % 2];
    }
    auto masked = group.insert(make<Group>());
    masked->mask.picture = MaskPicture::load("ring.png");
    masked->insert(make<Rect>(0, 0, 60, 60));
  };
  const auto plain = show(make<Group>(), 80, 60);
  const auto still = show(make<StillGroup>(), 80, 60);
  fill(*plain);
  fill(*still);
  const auto expectSame = [&](const std::string& what) {
    for (const bool isStill : {false, true}) {
      plain->isVisible = !isStill;
      still->isVisible = isStill;
      saveScreen(documents + (isStill ? "/still.png" : "/plain.png"));
    }
    SCOPED_TRACE(what);
    expectPicture(documents + "/still.png", documents + "/plain.png");
  };
  expectSame("at first");
  under->fill = {0.1, 0.7, 0.5};
  plain->x = still->x = 50;
  expectSame("moved, over something else");
  application->window.canvas().loseTextures();
  application->window.resize(320, 240);
  expectSame("at another size");

  plain->child(1)->x = still->child(1)->x = 0;
  still->refresh();
  expectSame("changed");

  for (Group* const group : {plain.get(), static_cast<Group*>(still.get())}) {
    group->insert(1, make<Rect>(0, 0, 40, 50))->fill = {0.3, 0.3, 0.8};
  }
  still->refresh();
  still->opaquePart = {-20, -25, 20, 25};
  expectSame("with a part that lets nothing through");
}

TEST_F(Pictures, TellHowOftenTheyPaintEachPixel) {
  const auto expectPainted = [&](double times) {
    application->draw();
    EXPECT_NEAR(application->window.canvas().timesPainted(), times, 0.01);
  };
  expectPainted(0);
  const auto whole = backdrop({1, 1, 1});
  expectPainted(1);
  const double width = whole->width(), height = whole->height();
  application->stage.insert(make<Rect>(0, height / 2, width, height));
  expectPainted(1.5);
  const auto view = application->stage.insert(make<Container>(width / 2, height / 2));
  view->x = width / 2;
  view->y = height / 2;
  view->insert(make<Rect>(0, 0, width, height));
  expectPainted(1.75);
}

TEST_F(Pictures, WhatTheWindowShowsIsNotDrawnAgain) {
  Canvas& canvas = application->window.canvas();
  auto box = application->stage.insert(make<Rect>(60, 60, 20, 20));
  auto masked = show(make<Group>(), 60, 60);
  masked->mask.picture = MaskPicture::load("ring.png");
  masked->insert(tile(1));
  const auto shows = [&] {
    const int before = canvas.numShown();
    application->draw();
    return canvas.numShown() > before;
  };
  EXPECT_TRUE(shows());
  EXPECT_FALSE(shows());
  box->x = 61;
  EXPECT_TRUE(shows());
  box->fill = {1, 0, 0};
  EXPECT_TRUE(shows());
  masked->child(1)->blendMode = BlendMode::kAdd;
  EXPECT_TRUE(shows());
  masked->mask.x = 1;
  EXPECT_TRUE(shows());
  EXPECT_FALSE(shows());
  colourAt(10, 10);
  EXPECT_TRUE(shows()) << "a texture that was drawn into may be part of it";
  canvas.forgetShown();
  EXPECT_TRUE(shows()) << "the window may have lost it";
  application->window.resize(320, 240);
  EXPECT_TRUE(shows());
  EXPECT_FALSE(shows());
}
