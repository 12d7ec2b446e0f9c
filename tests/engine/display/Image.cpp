// Picture files, sheets and what is made of them.
#include "Image.h"

#include <thread>

#include "Canvas.h"
#include "Json.h"
#include "Screen.h"
#include "Sprite.h"
#include "TestApplication.h"
#include "Textures.h"
#include "Timers.h"
#include "Waiting.h"

namespace {

/// Four tiles of 16 units; of the last two, margins have been cut away.
constexpr const char* kTiles = R"({"sheetContentWidth":64,"sheetContentHeight":16,"frames":[
  {"name":"blue","x":32,"y":0,"width":16,"height":16},
  {"name":"green","x":16,"y":0,"width":16,"height":16},
  {"name":"red","x":0,"y":0,"width":16,"height":16,"sourceX":4,"sourceY":2,"sourceWidth":24,"sourceHeight":20},
  {"name":"white","x":48,"y":0,"width":16,"height":16,"sourceX":0,"sourceY":0,"sourceWidth":16,"sourceHeight":15}]})";
// Frames count from 1 in the order of the document, so red is 3 although it lies leftmost in the
// picture.
constexpr int kBlue = 1, kRed = 3;

class Images : public TestApplication {
 protected:
  Images() { open(1); }
  void open(int pixelsPerUnit) {
    ApplicationSettings settings = testSettings();
    settings.resourceFolder = TEST_DATA_FOLDER "/engine/display/data";
    settings.width = 160;
    settings.height = 120;
    settings.facts->windowWidth = 160 * pixelsPerUnit;
    settings.facts->windowHeight = 120 * pixelsPerUnit;
    restart(settings);
  }
  Ref<ImageSheet> tiles() { return ImageSheet::load("tiles.png", SheetInfo::fromDocument(*decodeJson(kTiles))); }
};

std::vector<SpriteSequence> sequences() {
  return {{.name = "still", .frames = {4}},
          {.name = "turn", .frames = {1, 2, 1}, .time = 300, .loopCount = 2},
          {.name = "swing", .frames = {1, 2}, .time = 200, .loopDirection = LoopDirection::kBounce}};
}

}  // namespace

TEST_F(Images, TheFinestFileForTheScreenIsTaken) {
  // At 3 pixels a unit the file of 128 pixels is taken, not the finer one of 256. The width in
  // units stays 64 throughout, so a layout does not depend on the file. Even scales read ahead
  // first, which tries load() with and without it.
  for (const auto& [pixelsPerUnit, pixels] :
       {std::pair(1, 64), std::pair(2, 128), std::pair(3, 128), std::pair(4, 256)}) {
    open(pixelsPerUnit);
    if (pixelsPerUnit % 2 == 0) application->textures.readAhead("tiles.png");
    const auto texture = application->textures.load("tiles.png");
    EXPECT_EQ(texture->pixelWidth, pixels);
    EXPECT_EQ(Image::fromFile("tiles.png")->width(), 64);
    EXPECT_EQ(Image::fromFile("ring.png")->height(), 40) << "it has no finer form";
  }
  application->textures.readAhead("missing.png");
  EXPECT_FALSE(Image::fromFile("missing.png"));
  // The picture does lie at this path, so it is refused for leaving the resource folder, not for
  // being missing.
  EXPECT_FALSE(Image::fromFile("../data/ring.png"));
  EXPECT_EQ(Image::fromFile("ring.png", 10, 20)->width(), 10);
}

TEST_F(Images, WhatIsReadAheadComesByItself) {
  ApplicationSettings settings = application->settings;
  settings.isFake = false;  // such a world reads nothing before it must
  restart(settings);
  auto& textures = application->textures;
  const std::size_t before = textures.bytesInUse(), ring = 40 * 40 * 4;
  textures.readAhead("ring.png");
  const auto canBeDropped = [&] {  // only what has come
    textures.update();
    textures.dropUnused(0);
    return textures.bytesInUse() == before;
  };
  EXPECT_TRUE(waitFor(canBeDropped));

  // The rounds call load() after 0 to 3 updates, with a pause before each update, so the reading
  // is met at different stages. However often it was asked for, the picture must count once, as 40
  // * 40 * 4 = 6400 bytes. dropUnused(0) clears it for the next round.
  for (int updates = 0; updates < 4; ++updates) {
    for (int i = 0; i < 2; ++i) textures.readAhead("ring.png");
    for (int i = 0; i < updates; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      textures.update();
    }
    EXPECT_TRUE(textures.load("ring.png")) << "however far it has come";
    for (int i = 0; i < 3; ++i) textures.update();
    textures.readAhead("ring.png");
    EXPECT_EQ(textures.bytesInUse(), before + ring) << "there is one of it";
    textures.dropUnused(0);
  }
}

TEST_F(Images, UnusedPicturesStayUpToTheBudget) {
  auto& textures = application->textures;
  const std::size_t before = textures.bytesInUse(), ring = 40 * 40 * 4, glow = 32 * 32 * 4;
  auto held = textures.load("ring.png");
  textures.load("glow.png");
  // Asking for ring again makes glow the older one. While ring is held, the 4096 bytes of glow
  // alone are set against the budget of 6400. Once both are free they come to 10496, so glow goes,
  // and ring fits exactly.
  EXPECT_EQ(textures.load("ring.png"), held);
  EXPECT_EQ(textures.bytesInUse(), before + ring + glow);
  textures.setBudget(ring);
  EXPECT_EQ(textures.bytesInUse(), before + ring + glow) << "what is held does not count";
  held = nullptr;
  textures.setBudget(ring);
  EXPECT_EQ(textures.bytesInUse(), before + ring) << "the one that was asked for last stays";
}

TEST_F(Images, ANewScreenLetsGoOfWhatNobodyExpects) {
  auto& textures = application->textures;
  const std::size_t before = textures.bytesInUse(), ring = 40 * 40 * 4, glow = 32 * 32 * 4;
  auto shown = textures.load("tiles.png");
  const std::size_t tiles = shown->bytes();
  textures.load("ring.png");
  textures.load("glow.png");
  const std::string expected[] = {"ring.png"};
  // Nothing is dropped by this call itself; that comes with the frames that advance() runs. Then
  // glow goes, being neither named nor held, while ring stays by its name and the tiles because
  // shown holds them.
  textures.expect(expected);
  EXPECT_EQ(textures.bytesInUse(), before + tiles + ring + glow) << "the old screen is still there";
  advance(20);
  EXPECT_EQ(textures.bytesInUse(), before + tiles + ring);
  shown = nullptr;
  textures.expect({});
  advance(20);
  EXPECT_EQ(textures.bytesInUse(), before);
}

TEST_F(Images, SheetsFindFramesByExactName) {
  const auto sheet = tiles();
  EXPECT_EQ(sheet->info->getFrameIndex("red"), kRed);
  EXPECT_FALSE(sheet->info->getFrameIndex("re"));
  EXPECT_EQ(sheet->info->frame(0), nullptr);
  EXPECT_EQ(sheet->info->frame(5), nullptr);
  EXPECT_FALSE(Image::fromSheet(*sheet, 5));
  EXPECT_FALSE(ImageSheet::load("missing.png", sheet->info));
  EXPECT_FALSE(SheetInfo::fromDocument(*decodeJson("[1, 2]")));
}

TEST_F(Images, TrimmedFramesMeasureAsTheWholePicture) {
  const auto sheet = tiles();
  const auto image = Image::fromSheet(*sheet, kRed);
  auto group = application->stage.insert(make<Group>());
  group->x = 50;
  group->xScale = 3;
  group->insert(image);
  // The middle comes to 50 + 3 * 10 = 80, and the source size of 24 by 20, not the 16 by 16 of the
  // piece, is laid around it: 68 to 92.
  image->x = 10;
  EXPECT_EQ(image->width(), 24);
  EXPECT_EQ(image->trimWidth(), 16);
  EXPECT_EQ(image->contentBounds(), (Bounds{68, -10, 92, 10})) << "its group's scale moves it and leaves its size";
  image->anchorX = 0;
  EXPECT_EQ(image->contentBounds(), (Bounds{80, -10, 104, 10}));
  image->rotation = 90;
  EXPECT_NEAR(image->contentWidth(), 20, 1e-9);

  EXPECT_EQ(takePrinted(), "");
  // On a trimmed frame the new width goes to the piece, from 16 to 8, while width() goes on giving
  // 24. takePrinted() also empties what it returns, so the last check covers just the two images
  // below.
  image->setWidth(8);
  EXPECT_EQ(takePrinted(), "WARNING: Setting width on a trimmed image.\n");
  EXPECT_EQ(image->trimWidth(), 8);
  EXPECT_EQ(image->width(), 24);

  const auto plain = Image::fromSheet(*sheet, kRed, true);
  EXPECT_EQ(plain->width(), 16);
  const auto untrimmed = Image::fromSheet(*sheet, kBlue);
  untrimmed->setWidth(8);
  EXPECT_EQ(untrimmed->width(), 8);
  EXPECT_EQ(takePrinted(), "");
}

TEST_F(Images, SpritesPlayThroughTheirSequence) {
  auto sprite = application->stage.insert(make<Sprite>(tiles(), sequences()));
  std::string heard;
  sprite->addListener("sprite",
                      [&](SpriteEvent& event) { heard += event.phase + std::to_string(event.target.frame()) + " "; });
  EXPECT_EQ(sprite->label(), "white");
  sprite->play();
  advance(500);
  EXPECT_EQ(heard, "") << "a single picture has nothing to play";

  // The three pictures share 300, so each takes 100, and there are two rounds. The first 10 count
  // as well, so 290 more complete a round. The pause of 1000 adds nothing; the next 290 lead to
  // 590, and the last 10 reach the end at 600.
  sprite->setSequence("turn");
  EXPECT_EQ(sprite->label(), "blue");
  sprite->play();
  EXPECT_EQ(heard, "");
  advance(10);
  EXPECT_EQ(heard, "began1 ");
  advance(290, 10);
  EXPECT_EQ(heard, "began1 next2 next3 loop1 ");
  sprite->pause();
  advance(1000);
  sprite->play();
  advance(290, 10);
  EXPECT_EQ(heard, "began1 next2 next3 loop1 next2 next3 ");
  EXPECT_TRUE(sprite->isPlaying());
  advance(10);
  EXPECT_EQ(heard, "began1 next2 next3 loop1 next2 next3 ended3 ");
  EXPECT_FALSE(sprite->isPlaying());
  // This is the place in the sequence, not in the sheet: the third picture here is sheet frame 1.
  EXPECT_EQ(sprite->frame(), 3);

  heard.clear();
  sprite->play();
  sprite->timeScale = 0.5;
  advance(200, 200);
  EXPECT_EQ(heard, "began1 next2 ") << "it starts anew after its end";

  heard.clear();
  sprite->timeScale = 1;
  sprite->setSequence("swing");
  sprite->play();
  // Two steps of 250 with 100 for a picture: the first reports the beginning and what falls on 100
  // and 200, the second what falls on 300, 400 and 500. At each turn the end picture is shown
  // again, hence loop2 and loop1.
  advance(500, 250);
  EXPECT_EQ(heard, "began1 next2 loop2 next1 loop1 next2 ") << "a late frame skips no picture";
}

TEST_F(Images, ASpriteThatEndedOnItsWayBackStartsAnewToo) {
  const auto sprite = application->stage.insert(
      make<Sprite>(tiles(), std::vector<SpriteSequence>{{.name = "once there and back",
                                                         .frames = {1, 2},
                                                         .time = 200,
                                                         .loopCount = 2,
                                                         .loopDirection = LoopDirection::kBounce}}));
  sprite->play();
  // There and back take 400, so the sprite ended long ago on frame 1, which is also where it
  // starts. The frame alone cannot tell an ended sprite from a fresh one.
  advance(1000, 10);
  EXPECT_FALSE(sprite->isPlaying());
  EXPECT_EQ(sprite->frame(), 1);
  sprite->play();
  advance(150, 10);
  EXPECT_EQ(sprite->frame(), 2);
}

TEST_F(Images, ASpriteBeginsInTheNextFrame) {
  auto sprite = application->stage.insert(make<Sprite>(tiles(), sequences()));
  sprite->setSequence("turn");
  bool hasBegun = false;
  sprite->addListener("sprite", [&] { hasBegun = true; });
  // Played from a callback that comes before the sprites of the same frame.
  application->timers.schedule(
      5, [&] { sprite->play(); }, 1);
  // The timer fires at 5, within this frame. The sprite then counts as playing but has reported
  // nothing yet.
  advance(10, 10);
  EXPECT_TRUE(sprite->isPlaying());
  EXPECT_FALSE(hasBegun);
  advance(10, 10);
  EXPECT_TRUE(hasBegun);
}

TEST_F(Images, ASpriteMayEndInItsOwnEvent) {
  const Weak<Sprite> sprite = application->stage.insert(make<Sprite>(tiles(), sequences()));
  sprite->setSequence("swing");
  int events = 0;
  sprite->addListener("sprite", [&](SpriteEvent& event) {
    ++events;
    event.target.destroy();
  });
  sprite->play();
  // A step of 500 makes several events due at once. The first destroys the sprite, so the rest
  // must be dropped, and with the stage's reference gone the Weak one turns empty.
  advance(1000, 500);
  EXPECT_EQ(events, 1);
  EXPECT_FALSE(sprite);
}

TEST_F(Images, ASpriteTakesTheSizeOfItsFrame) {
  auto sprite = make<Sprite>(tiles(), std::vector<SpriteSequence>{{.name = "all", .frames = {1, 3}, .time = 100}});
  EXPECT_EQ(sprite->width(), 16);
  // The 2 is a place in the sequence and leads to sheet frame 3, whose whole picture is 24 wide.
  // Later setSequence() without a name goes back to the first picture, and its 16 replace the 48
  // set by hand.
  sprite->setFrame(2);
  EXPECT_EQ(sprite->width(), 24);
  sprite->setWidth(48);
  EXPECT_EQ(sprite->width(), 48);
  sprite->setSequence();
  EXPECT_EQ(sprite->width(), 16);
}
