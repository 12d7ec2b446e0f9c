#include "ImageSheets.h"

#include "LibraryModules.h"
#include "QVRequire.h"
#include "QVScreenDimensions.h"
#include "TestApplication.h"

class Sheets : public TestApplication {
 protected:
  Sheets() {
    addLibraryModules();
    QVRequire->require("qvenginelibrary.QVUtil");
  }

  static constexpr const char* kPath = "assets/General/General-sheet.png";
  static constexpr const char* kName = "assets.General.General-sheet";
};

TEST_F(Sheets, AreFoundByNameAndSharedWhileHeld) {
  const Ref<ImageSheet> sheet = newImageSheet(kPath, kName);
  EXPECT_EQ(newImageSheet(kPath, sheet->info), sheet);
  EXPECT_EQ(scaledImageSheet(kName), sheet->info);
  EXPECT_EQ(scaledImageSheet("assets.General.Missing-sheet"), nullptr);
  EXPECT_THROW(newImageSheet("missing.png", kName), Error);
  EXPECT_THROW(newImageSheet(kPath, "missing"), Error);
}

TEST_F(Sheets, GiveImagesOfTheirFrames) {
  const Ref<ImageSheet> sheet = newImageSheet(kPath, kName);
  const Ref<Image> image = imageFromImageSheet(sheet, "bt_play_notpressed");
  ASSERT_TRUE(image);
  const ImageSize size = imageFromImageSheetSize(kName, "bt_play_notpressed");
  EXPECT_EQ(image->width(), size.width);
  EXPECT_EQ(image->height(), size.height);
  EXPECT_TRUE(imageFromImageSheet(sheet, 1));
  EXPECT_FALSE(imageFromImageSheet(sheet, "no such frame"));
  EXPECT_THROW(imageFromImageSheet({}, 1), Error);

  const Ref<Image> background = bgImageFromImageSheet(sheet, "bt_play_notpressed");
  EXPECT_EQ(background->xScale, std::max(screenWidth / size.width, screenHeight / size.height));
  EXPECT_EQ(fitProportion(320, 480, 512, 384), 0.625);
  EXPECT_EQ(fillProportion(320, 480, 512, 384), 1.25);
}

TEST_F(Sheets, NumberedFramesAndSpritesThatRemoveThemselves) {
  EXPECT_EQ(numberedImageNames("coin%02d", 9, 10), (std::vector<std::string>{"coin09", "coin10"}));
  EXPECT_EQ(numberedImageNames("%d", 3, 1, -2), (std::vector<std::string>{"3", "1"}));
  const Ref<ImageSheet> sheet = newImageSheet(kPath, kName);
  const std::vector<int> frames =
      frameIndexesFromImageSheetByName(*sheet->info, {"bt_menu_pressed", "no such frame", "bt_back_pressed"});
  ASSERT_EQ(frames.size(), 2U);

  const Ref<Sprite> sprite = app().stage.insert(newSprite(sheet, {{.name = "turn", .frames = frames, .time = 100}}));
  int phases = 0;
  addSelfRemoveToSprite(*sprite, [&] { ++phases; });
  sprite->play();
  advance(90, 10);
  EXPECT_FALSE(sprite->isDestroyed());
  advance(30, 10);
  EXPECT_TRUE(sprite->isDestroyed());
  EXPECT_GE(phases, 2);
}
