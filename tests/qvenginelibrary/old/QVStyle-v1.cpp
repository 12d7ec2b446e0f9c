#include "QVStyle-v1.h"

#include "LibraryModules.h"
#include "PictureComparison.h"
#include "QVRequire.h"
#include "ScrollListItems.h"
#include "TestApplication.h"

namespace {

constexpr char kSheet[] = "assets/General/Popup-sheet.png";

struct StyleFactoryV1Test : TestApplication {
  StyleFactoryV1Test() {
    addLibraryModules();
    StyleSheet sheet;
    sheet.text = {{1, {.size = 16, .color = Colour(1, 1, 0)}}};
    sheet.background = {{"red", {.color = Colour(1, 0, 0)}}, {"nothing", {}}};
    sheet.buttons = {{"short",
                      {.imageSheet = kSheet,
                       .defaultImage = "bt_short_notpressed",
                       .overImage = "bt_short_pressed",
                       .labelReferencePoint = ReferencePoint::kCenterLeft,
                       .fillColor = {Colour(0, 1, 0), Colour(1, 0, 0)}}}};
    configQVStyle.bind(sheet);
  }

  static ImageParams picture(double width, double height) {
    return {.name = "Icon.png", .width = width, .height = height};
  }
  static DisplayObject& label(const Ref<WidgetButton>& button) { return *button->child(2); }
};

TEST_F(StyleFactoryV1Test, LoadsByItsVersionedNameBesideTodays) {
  QVRequire.load();
  const Value loaded = app().modules.require("QVStyle-v1");
  EXPECT_EQ(loaded.peek<StyleFactoryV1>(), &*QVStyle_v1);
  EXPECT_EQ(QVStyle_v1->defaultStyleSheet(), &*configQVStyle);

  StyleSheet own;
  own.text = {{1, {.size = 30}}};
  QVStyle_v1->configureDefaultStyleSheet(own);
  EXPECT_EQ(QVStyle_v1->newText(1)->main->fontSize(), 30);
  EXPECT_EQ(QVStyle->newText(1)->main->fontSize(), 16);
}

TEST_F(StyleFactoryV1Test, TextsGrowAwayFromTheirReferencePoint) {
  struct {
    ReferencePoint point;
    double across, down;
  } const cases[] = {{ReferencePoint::kTopLeft, 0, 0},    {ReferencePoint::kTopCenter, 0.5, 0},
                     {ReferencePoint::kTopRight, 1, 0},   {ReferencePoint::kCenterLeft, 0, 0.5},
                     {ReferencePoint::kCenter, 0.5, 0.5}, {ReferencePoint::kCenterRight, 1, 0.5},
                     {ReferencePoint::kBottomLeft, 0, 1}, {ReferencePoint::kBottomCenter, 0.5, 1},
                     {ReferencePoint::kBottomRight, 1, 1}};
  for (const auto& [point, across, down] : cases) {
    const StyledTextParams params{.label = "A", .x = 100, .y = 50, .referencePoint = point};
    const Ref<TextObject> texts[] = {QVStyle_v1->newText(1, params), QVStyle_v1->newMultilineText(1, params),
                                     QVStyle_v1->newAlignedText(1, params),
                                     QVStyle_v1->newUpdatableText(1, {.x = 100, .y = 50, .referencePoint = point})};
    for (const Ref<TextObject>& text : texts) {
      for (const char* shown : {"A", "A MUCH LONGER TEXT"}) {
        text->setText(shown);
        const Bounds box = text->contentBounds();
        EXPECT_NEAR(std::lerp(box.xMin, box.xMax, across), 100, 1e-9);
        EXPECT_NEAR(std::lerp(box.yMin, box.yMax, down), 50, 1e-9);
      }
    }
  }
}

TEST_F(StyleFactoryV1Test, ColoursBeginAtTheOrigin) {
  const Bounds whole{0, 0, 100, 50};
  EXPECT_EQ(QVStyle_v1->newBackground("red", {.width = 100, .height = 50})->contentBounds(), whole);
  EXPECT_EQ(QVStyle_v1->newGradient(GradientStyle(), {.width = 100, .height = 50})->contentBounds(), whole);
  EXPECT_EQ(QVStyle_v1->newBackground("red"), nullptr);
  EXPECT_EQ(QVStyle_v1->newImage({.name = "Icon.png"}), nullptr);
}

TEST_F(StyleFactoryV1Test, PanelsLieByTheirOwnOrigin) {
  const BoxParams place{.x = 0, .y = 0, .width = 300, .height = 200};
  const BoxStyle inset{.background = "red", .inset = {.left = 10, .top = 20, .right = 30, .bottom = 40}};
  EXPECT_EQ(QVStyle_v1->newBox(inset, place)->background->contentBounds(), (Bounds{-140, -80, 120, 60}));
  for (const BoxStyle& bare : {BoxStyle{.border = BorderStyle()}, {.background = "nothing", .border = BorderStyle()}}) {
    const auto box = QVStyle_v1->newBox(bare, place);
    EXPECT_EQ(box->background, nullptr);
    EXPECT_EQ(box->numChildren(), 1U);
  }

  const HolderStyle plate{.image = picture(60, 20), .anchorX = 1, .xOffset = 40};
  const auto holder = QVStyle_v1->newHolder(plate, {.label = "1", .x = 200, .y = 100});
  for (const char* shown : {"1", "1000000"}) {
    holder->setValue(shown);
    EXPECT_EQ(holder->background->contentBounds(), (Bounds{170, 90, 230, 110}));
    EXPECT_NEAR(holder->label->contentBounds().xMax, 240, 1e-9);
  }
}

TEST_F(StyleFactoryV1Test, FramesLieByTheMiddleOfAllTheirPieces) {
  const BorderStyle frame{.topLeftCorner = BorderPiece{.image = picture(20, 20), .insetLeft = -10, .insetTop = -30}};
  const Bounds whole{-105, -65, 105, 65};
  EXPECT_EQ(QVStyle_v1->newBorder(frame, {.x = 0, .y = 0, .width = 200, .height = 100})->contentBounds(), whole);
  const auto box = QVStyle_v1->newBox(BoxStyle{.border = frame}, {.x = 0, .y = 0, .width = 200, .height = 100});
  EXPECT_EQ(box->border->contentBounds(), whole);
}

TEST_F(StyleFactoryV1Test, LevelBarsTakeTheirFirstFrameAndStayBusyWhenStopped) {
  const auto bar = QVStyle_v1->newLevelBar(LevelBarStyle{.background = picture(100, 20), .fill = picture(100, 20)},
                                           {.initialPercent = 25, .minX = -100});
  EXPECT_TRUE(bar->isBusy);
  bar->setPercentComplete(75);
  bar->setPercentComplete(25);
  advance(20, 10);
  EXPECT_EQ(*bar->currentPercent, 75);
  advance(620, 10);
  EXPECT_EQ(bar->fill->x, -75);
  EXPECT_FALSE(bar->isBusy);

  bar->setPercentComplete(100);
  advance(100, 10);
  bar->stop();
  const double reached = bar->fill->x;
  bar->setPercentComplete(0);
  advance(1000, 10);
  EXPECT_TRUE(bar->isBusy);
  EXPECT_EQ(bar->fill->x, reached);
  EXPECT_EQ(bar->actionBuffer.size(), 1U);
}

TEST_F(StyleFactoryV1Test, ListsHaveTheBordersOfTheirStyle) {
  const auto newItem = [](ListPlace) { return Ref<DisplayObject>(make<Rect>(0, 0, 100, 50)); };
  const auto topOf = [&](std::optional<double> styles, std::optional<double> callers) {
    const TableViewStyle style{.orientation = Axis::kY, .maskX = 10, .disableFocus = true, .topBorder = styles};
    const auto list = app().stage.insert(
        QVStyle_v1->newTableView(style, {.numItems = 20, .itemCallback = newItem, .topBorder = callers}));
    EXPECT_EQ(list->mask.x, 10);
    list->alignWithMinBorder();
    return list->itemsGroup->contentBounds().yMin;
  };
  EXPECT_EQ(topOf(30, 70), topOf(30, {}));
  EXPECT_EQ(topOf({}, 70), topOf({}, {}));
  EXPECT_EQ(QVStyle_v1->newTableView(TableViewStyle(), {}), nullptr);
}

TEST_F(StyleFactoryV1Test, ButtonsTellOfAReleaseBesideThem) {
  std::string told;
  ButtonParamsV1 params{.x = 100,
                        .y = 100,
                        .onPress = [&] { told += "press "; },
                        .onRelease = [&] { told += "release "; },
                        .onReleaseOutside = [&] { told += "outside "; },
                        .onDrag = [&] { told += "drag "; }};
  app().stage.insert(QVStyle_v1->newButton("short", params));
  const auto drag = [&](Point from, Point to) {
    told.clear();
    app().touches.feed(TouchPhase::kBegan, from);
    app().touches.feed(TouchPhase::kMoved, to);
    app().touches.feed(TouchPhase::kEnded, to);
    return told;
  };
  constexpr Point kOn{100, 100}, kBeside{100, 300};
  EXPECT_EQ(drag(kOn, kOn), "press drag release ");
  EXPECT_EQ(drag(kOn, kBeside), "press drag outside ");
  EXPECT_EQ(drag(kBeside, kOn), "");
  EXPECT_EQ(drag(kBeside, kBeside), "");
  app().touches.feed(TouchPhase::kBegan, kOn);
  app().touches.cancelAll();
  EXPECT_EQ(told, "press ");
}

TEST_F(StyleFactoryV1Test, ButtonsTellOfEveryPhaseInPlaceOfAllElse) {
  std::string told;
  const Callback<ButtonEvent&> onPress = [&] { told += "press "; };
  const Callback<ButtonEvent&> onEvent = [&](const ButtonEvent& event) {
    told += std::string(nameOf(event.phase)) + " ";
  };
  const Point places[] = {{100, 100}, {100, 300}};
  app().stage.insert(QVStyle_v1->newButton(
      "short", {.x = places[0].x, .y = places[0].y, .onPress = onPress, .onRelease = onPress, .onEvent = onEvent}));
  app().stage.insert(QVStyle_v1->newStateButton(
      {.x = places[1].x, .y = places[1].y, .states = {{.style = "short", .onPress = onPress, .onEvent = onEvent}}}));
  for (const Point& place : places) {
    app().touches.feed(TouchPhase::kBegan, place);
    app().touches.feed(TouchPhase::kEnded, place);
    EXPECT_EQ(std::exchange(told, {}), "began ended ");
  }
}

TEST_F(StyleFactoryV1Test, ButtonsAreTintedAndHoldTheirLabelByAPoint) {
  const auto button = app().stage.insert(QVStyle_v1->newButton("short", {.label = "GO"}));
  EXPECT_EQ(button->contentBounds().centre(), (Point{centerX, centerY}));
  for (const char* shown : {"GO", "GO ON"}) {
    button->setLabel(shown);
    EXPECT_NEAR(label(button).contentBounds().xMin, centerX, 1e-9);
  }
  const auto isGreen = [](const Colour& seen) { return seen.g > seen.r; };
  const double x = centerX - 20, y = centerY;
  EXPECT_TRUE(isGreen(colourAt(x, y)));
  app().touches.feed(TouchPhase::kBegan, {x, y});
  EXPECT_FALSE(isGreen(colourAt(x, y)));
}

TEST_F(StyleFactoryV1Test, PanelsLookAsTheyDid) {
  const auto show = [](const auto& object) { return app().stage.insert(object); };
  const auto plain = [](Colour colour, double width, double height) {
    const auto build = [=] {
      return QVStyle->newGradient(GradientStyle{colour, colour}, {.width = width, .height = height});
    };
    return ImageParams{.builder = build};
  };
  const Colour kSilver(0.7), kGold(1, 0.7, 0.2), kBlue(0.2, 0.4, 0.8);

  const GradientStyle dusk{.initialColor = {0.5, 0.2, 0.5}, .finalColor = kBlue};
  show(QVStyle_v1->newGradient(dusk));
  show(QVStyle_v1->newHeader(
      HeaderStyle{.tiled = TiledImageParams{.image = plain(Colour(0.2), 30, 40), .tileOffsetX = 2}},
      {.label = "HEADER", .y = 20, .width = 320}));

  const BorderPiece line{.tiled = TiledImageParams{.image = plain(kGold, 8, 4), .tileOffsetX = 4}, .insetLeft = 20};
  const BorderPiece side{.image = plain(kSilver, 4, 10), .scaled = true, .insetTop = 12, .insetBottom = 12};
  const BorderPiece corner{.image = plain(kSilver, 12, 12)};
  const BorderStyle frame{.topBorder = line, .leftBorder = side, .rightBorder = side, .bottomRightCorner = corner};
  show(QVStyle_v1->newBox(BoxStyle{.color = Colour(0, 0.4), .inset = {4, 4, 4, 4}, .border = frame},
                          {.y = 150, .width = 280, .height = 160}));
  show(QVStyle_v1->newHolder(HolderStyle{.image = plain(kBlue, 120, 30), .anchorX = 1, .xOffset = 50},
                             {.label = "1200", .x = 160, .y = 110}));
  const StyleOf<TextStyle> shadowed =
      TextStyle{.size = 24, .shadowStyle = TextStyle{.size = 24, .color = Colour(0)}, .shadowOffset = {{2, 2}}};
  show(QVStyle_v1->newText(shadowed,
                           {.label = "TOP RIGHT", .x = 290, .y = 150, .referencePoint = ReferencePoint::kTopRight}));

  const LevelBarStyle level{.background = plain(kSilver, 200, 24),
                            .fill = plain(kGold, 200, 24),
                            .mask = "assets/General/mask_loading_bar.png"};
  show(QVStyle_v1->newLevelBar(level, {.initialLevel = 7, .initialPercent = 60, .x = 190, .y = 280, .minX = -200}));
  const PageMarkerStyle dots{.defaultImage = plain(kSilver, 6, 6), .overImage = plain(kGold, 8, 8)};
  show(QVStyle_v1->newPageMarker(dots, {.pageNumber = 5, .y = 460}))->setIndex(3);
  show(QVStyle_v1->newButton(ButtonStyle{.width = 120,
                                         .height = 40,
                                         .labelColor = {kGold},
                                         .labelReferencePoint = ReferencePoint::kBottomCenter,
                                         .emboss = true,
                                         .shape = ButtonShape::kRectangle,
                                         .fillColor = {kBlue},
                                         .strokeColor = {kSilver},
                                         .strokeWidth = 2},
                             {.label = "BUTTON", .y = 380}));
  advance(20, 10);
  expectScreen(TEST_DATA_FOLDER "/qvenginelibrary/old/expected/style-v1.png");
}

}  // namespace
