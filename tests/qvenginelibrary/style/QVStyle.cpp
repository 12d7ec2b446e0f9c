#include "QVStyle.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "TestApplication.h"

namespace {
constexpr char kSheet[] = "assets/General/General-sheet.png";
constexpr char kPlay[] = "bt_play_notpressed";
}  // namespace

class Styles : public TestApplication {
 protected:
  Styles() {
    addLibraryModules();
    StyleSheet sheet;
    sheet.text = {{"plain", {.size = 20, .color = Colour(1, 0, 0)}},
                  {"shadowed", {.shadowStyle = "plain", .shadowOffset = {{4, 4}}}},
                  {"orphan", {.shadowStyle = "nobody"}}};
    sheet.background = {{"red", {.color = Colour(1, 0, 0)}}, {"nothing", {}}};
    sheet.box = {{"card", {.background = "red", .inset = {10, 45, 10, 20}}}, {"empty", {}}};
    sheet.holder = {
        {"plate", {.image = play, .text = "plain", .referencePoint = ReferencePoint::kCenterRight, .xOffset = 5}}};
    sheet.pageMarker = {{"dots", {.defaultImage = play, .overImage = play}}};
    configQVStyle.bind(sheet);
  }

  /// What the error says that the function raises.
  template <class F>
  static std::string errorOf(F&& function) {
    try {
      function();
    } catch (const Error& error) {
      return error.what();
    }
    return "no error";
  }

  const ImageParams play{.name = kPlay, .imageSheet = kSheet};
};

TEST_F(Styles, AreAskedForByIdOrGivenOrMade) {
  const auto sizeOf = [](const StyleOf<TextStyle>& style) { return QVStyle->newText(style)->main->fontSize(); };
  EXPECT_EQ(sizeOf("plain"), 20);
  EXPECT_EQ(sizeOf(TextStyle{.size = 7}), 7);
  EXPECT_EQ(sizeOf([] { return TextStyle{.size = 8}; }), 8);
  EXPECT_EQ(errorOf([] { QVStyle->newText({}); }),
            "ERROR : QVStyle : newText - Style ID 1 gave rise to non-table style nil");

  StyleSheet other;
  other.text = {{"plain", {.size = 9}}};
  EXPECT_EQ(QVStyle->newText("plain", {.styleSheet = other})->main->fontSize(), 9);
  app().modules.bind("Other.Sheet", other);
  EXPECT_EQ(QVStyle->newText("plain", {.styleSheet = "Other.Sheet"})->main->fontSize(), 9);
  EXPECT_THAT(errorOf([] { QVStyle->newText("plain", {.styleSheet = "qvenginelibrary.QVText"}); }),
              testing::HasSubstr("getStyleSheet - module path \"qvenginelibrary.QVText\" returned"));

  QVStyle->configureDefaultStyleSheet("Other.Sheet");
  EXPECT_EQ(sizeOf("plain"), 9);
}

TEST_F(Styles, GiveTextsTheirLookAndPlace) {
  const auto text = QVStyle->newText("plain", {.label = "HELLO", .x = 10, .y = 20, .anchorX = 0, .anchorY = 1});
  EXPECT_EQ(text->main->fill, Colour(1, 0, 0));
  EXPECT_DOUBLE_EQ(text->contentBounds().xMin, 10);
  EXPECT_DOUBLE_EQ(text->contentBounds().yMax, 20);

  const auto shadowed = QVStyle->newText("shadowed", {.label = "A"});
  ASSERT_EQ(shadowed->textShadows.size(), 1U);
  EXPECT_EQ(shadowed->textShadows[0]->fill, Colour(1, 0, 0));
  EXPECT_EQ(shadowed->textShadows[0]->fontSize(), 20);
  const TextStyle big{.font = "gamefont", .size = 30};
  const auto shadowWidth = [&](const TextStyle& shadow) {
    const auto glowing = QVStyle->newText(big, {.label = "GLOWING", .shadowStyle = shadow, .shadowOffset = {{0, 1}}});
    return glowing->textShadows.at(0)->width() / glowing->main->width();
  };
  EXPECT_EQ(shadowWidth({.color = Colour(0)}), 1);
  EXPECT_LT(shadowWidth({.size = 16}), 0.6);
  EXPECT_THAT(errorOf([] { QVStyle->newText("plain", {.shadowStyle = "plain"}); }), testing::HasSubstr("offset"));
  EXPECT_EQ(QVStyle->newUpdatableText("plain", {.shadowStyle = "plain"})->textShadows[0]->y, 0);
  const auto aligned = QVStyle->newAlignedText("shadowed", {.label = "A", .x = 10, .shadowStyle = "nobody"});
  EXPECT_TRUE(aligned->textShadows.empty());
  EXPECT_EQ(aligned->x, 10);

  takePrinted();
  EXPECT_TRUE(QVStyle->newText("orphan")->textShadows.empty());
  EXPECT_THAT(takePrinted(), testing::HasSubstr("WARNING : QVStyle : newText (shadow) - Style Id \"nobody\" gave rise "
                                                "to non-table style nil"));

  const StyledTextParams key{.label = "QV Generic Confirm", .localize = true};
  EXPECT_EQ(QVStyle->newText("plain", key)->text(), "OK");
  EXPECT_EQ(QVStyle->newMultilineText("plain", key)->text(), key.label);
  EXPECT_EQ(QVStyle->newUpdatableText("shadowed", {.value = 3, .stringFormat = "x%02d"})->text(), "x03");
}

TEST_F(Styles, HandTheColoursOfLettersOn) {
  std::map<std::size_t, Colour> asked;
  QVText->newText.replace([&](const Text::Params& params) {
    asked = params.colorForCharacter;
    return make<Text>(params);
  });
  QVStyle->newText("plain", {.label = "AB", .colorForCharacter = {{2, {1, 0, 0}}}});
  EXPECT_EQ(asked, (std::map<std::size_t, Colour>{{2, {1, 0, 0}}}));
}

TEST_F(Styles, StackLinesOfText) {
  const auto text = QVStyle->newLineSpacedText("plain", {.label = "A\r\n\r\nB"});
  ASSERT_EQ(text->lines.size(), 2U);
  EXPECT_EQ(text->lines[1]->text(), "B");
  EXPECT_EQ(text->lines[1]->y, 20);
  text->setText("C");
  EXPECT_EQ(text->lines[0]->text(), "C");
  EXPECT_FALSE(text->lines[1]->isVisible);
}

TEST_F(Styles, MakePictures) {
  ImageParams turned = play;
  turned.rotation = 90;
  turned.color = {0, 1, 0};
  const auto image = QVStyle->newImage(turned);
  EXPECT_EQ(image->rotation, 90);
  EXPECT_EQ(image->fill, Colour(0, 1, 0));
  EXPECT_EQ(QVStyle->getImageSize(play)->width, image->width());
  EXPECT_EQ(errorOf([] { QVStyle->newImage({.name = "nobody", .imageSheet = kSheet}); }),
            "ERROR : QVStyle : newImage - cant find image nobody");
  EXPECT_EQ(QVStyle->newImage({.builder = [&] { return image; }}), image);
  EXPECT_THROW(QVStyle->newImage({.builder = [] { return Ref<Image>(); }}), Error);

  const StyleOf<GradientStyle> fade = GradientStyle{.initialColor = {1, 0, 0}};
  EXPECT_EQ(QVStyle->newGradient(fade, {.width = 40, .height = 30})->width(), 40);
}

TEST_F(Styles, MakeSpritesByTheNamesOfTheirFrames) {
  const auto sprite = app().stage.insert(
      QVStyle->newSprite({.imageSheet = kSheet,
                          .x = 40,
                          .sequences = {{.name = "star", .frames = {"star_on", "star_off"}, .time = 200},
                                        {.name = "play", .frames = {kPlay}}}}));
  EXPECT_EQ(sprite->x, 40);
  EXPECT_EQ(sprite->label(), "star_on");
  sprite->play();
  advance(110, 10);
  EXPECT_EQ(sprite->label(), "star_off");
  sprite->setSequence("play");
  EXPECT_EQ(sprite->label(), kPlay);
  EXPECT_EQ(errorOf([] { QVStyle->newSprite({.imageSheet = kSheet, .sequences = {{.frames = {"star_of"}}}}); }),
            "ERROR : QVStyle : newSprite - cant find image star_of");
}

TEST_F(Styles, CoverAnAreaWithTiles) {
  const double tile = QVStyle->newImage(play)->width();
  const auto cover = [&](TiledImageParams params) {
    params.image = play;
    return QVStyle->newTiledImage(params);
  };
  const auto line = cover({.width = 3.5 * tile, .mirrorHorizontally = true});
  ASSERT_EQ(line->images.size(), 4U);
  EXPECT_EQ(line->images[1]->xScale, -1);
  EXPECT_DOUBLE_EQ(line->contentWidth(), 3.5 * tile);
  EXPECT_DOUBLE_EQ(line->contentBounds().centre().x, 0);
  EXPECT_DOUBLE_EQ(cover({.width = 3.5 * tile, .constrainScale = true})->contentWidth(), 4 * tile);
  EXPECT_EQ(cover({.width = tile, .horizontalTiles = 5})->images.size(), 5U);
  EXPECT_EQ(cover({.horizontalTiles = 2, .verticalTiles = 3})->images.size(), 6U);
  EXPECT_EQ(cover({})->images.size(), 0U);
  EXPECT_THAT(errorOf([&] { cover({.width = 10, .tileOffsetX = -tile}); }),
              testing::HasSubstr("tile width is negative"));
  EXPECT_THAT(errorOf([] { QVStyle->newTiledImage({.image = {.name = "nobody"}, .height = 10}); }),
              testing::StartsWith("ERROR : Style : addNewVerticalLine - invalid tile image\n"));

  const auto strip = QVStyle->newTiledTexturedImage({.image = play, .width = 50, .height = 3 * tile});
  EXPECT_DOUBLE_EQ(strip->contentWidth(), 50);
  EXPECT_DOUBLE_EQ(strip->contentHeight(), 3 * tile);
}

TEST_F(Styles, MakeBackgrounds) {
  EXPECT_EQ(QVStyle->newBackground("red"), nullptr);
  EXPECT_EQ(QVStyle->newBackground("nothing", {.width = 10, .height = 10}), nullptr);
  EXPECT_EQ(QVStyle->newBackground("red", {.width = 10, .height = 10})->contentWidth(), 10);
  const auto picture = QVStyle->newBackground(BackgroundStyle{.image = play});
  EXPECT_GE(picture->contentWidth(), screenWidth - 0.001);
  EXPECT_GE(picture->contentHeight(), screenHeight - 0.001);
  EXPECT_EQ(errorOf([] { QVStyle->newBackground(BackgroundStyle{.image = ImageParams{.name = "nothing.png"}}); }),
            "ERROR : QVStyle : newBackgroundImage - cant find image nothing.png");
}

TEST_F(Styles, FrameARectangle) {
  const ImageSize size = *QVStyle->getImageSize(play);
  BorderPiece edge{.image = play, .scaled = true, .insetLeft = 32, .insetRight = 32};
  edge.textured = TexturedImageParams();  // stretching comes first
  BorderPiece side{.image = play, .scaled = true};
  side.image.rotation = 90;
  const BorderPiece corner{.image = play, .insetRight = 7, .insetBottom = 5, .xScale = -1};
  const auto border =
      QVStyle->newBorder(BorderStyle{.topBorder = edge, .leftBorder = side, .bottomRightCorner = corner},
                         {.x = 0, .y = 0, .width = 460, .height = 300});
  ASSERT_EQ(border->numChildren(), 4U);
  EXPECT_DOUBLE_EQ(border->contentWidth(), 460);
  const Bounds top = border->child(2)->contentBounds();
  EXPECT_NEAR(top.xMin, -198, 1e-9);
  EXPECT_NEAR(top.width(), 396, 1e-9);
  EXPECT_NEAR(top.yMin, -150, 1e-9);
  const Bounds left = border->child(3)->contentBounds();
  EXPECT_NEAR(left.height(), 300, 1e-9);
  EXPECT_NEAR(left.xMin, -230, 1e-9);
  EXPECT_NEAR(left.width(), size.height, 1e-9);
  const Bounds last = border->child(4)->contentBounds();
  EXPECT_NEAR(last.xMax, 230 - 7, 1e-9);
  EXPECT_NEAR(last.yMax, 150 - 5, 1e-9);

  edge.width = 100;
  edge.insetLeft = 0;
  edge.insetRight = 20;
  const auto shortened = QVStyle->newBorder(BorderStyle{.topBorder = edge}, {.x = 0, .width = 300, .height = 90});
  EXPECT_NEAR(shortened->child(2)->x, 80, 1e-9);
  side.insetTop = 90;
  EXPECT_EQ(QVStyle->newBorder(BorderStyle{.leftBorder = side}, {.width = 300, .height = 90})->numChildren(), 1U);
  EXPECT_THAT(errorOf([] { QVStyle->newBorder(BorderStyle{.topBorder = BorderPiece{.image = {.name = "nobody"}}}); }),
              testing::StartsWith("ERROR : QVStyle : newBorder - cant find border image\n"));
}

TEST_F(Styles, MakePanels) {
  const auto box = QVStyle->newBox("card", {.x = 0, .y = 0, .width = 300, .height = 200});
  EXPECT_EQ(box->background->contentBounds(), (Bounds{-140, -55, 140, 80}));
  EXPECT_THAT(errorOf([] { QVStyle->newBox("empty"); }), testing::HasSubstr("newBox"));

  const auto holder = QVStyle->newHolder("plate", {.label = "1", .x = 50, .y = 60});
  const double right = holder->label->contentBounds().xMax;
  EXPECT_DOUBLE_EQ(right, 55);
  holder->setValue("1000");
  EXPECT_DOUBLE_EQ(holder->label->contentBounds().xMax, right);
  EXPECT_DOUBLE_EQ(holder->background->contentBounds().centre().x, 50);

  EXPECT_THAT(errorOf([] { QVStyle->newHeader(HeaderStyle()); }), testing::HasSubstr("header background"));
  const auto header = QVStyle->newHeader(HeaderStyle{.image = play, .text = "plain"}, {.label = "A"});
  header->setText("B");
  EXPECT_EQ(header->label->text(), "B");

  const auto pages = QVStyle->newPageMarker("dots", {.pageNumber = 3});
  EXPECT_EQ(pages->y, screenBottom);
  pages->setIndex(3);
  EXPECT_EQ(pages->currentMarker->x, 20);
  pages->setIndex(4);
  EXPECT_EQ(pages->currentMarker->x, pages->markers[2]->x);
}
