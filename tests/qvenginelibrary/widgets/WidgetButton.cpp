#include "WidgetButton.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "Shapes.h"
#include "Sprite.h"
#include "TestApplication.h"

namespace {
constexpr const char* kSheet = "assets/General/Popup-sheet.png";
constexpr Point kInside{110, 110}, kOutside{10, 10}, kCorner{100, 100};
}  // namespace

class WidgetButtons : public TestApplication {
 protected:
  WidgetButtons() {
    addLibraryModules();
    beneath->addListener("touch",
                         [this](TouchEvent& touch) { log += std::string("beneath ") + nameOf(touch.phase) + " "; });
  }

  /// 36 units wide and high, around (118, 118).
  Ref<WidgetButton> add(WidgetButton::Params content, ButtonStyle style = kCheck) {
    const auto button = app().stage.insert(make<WidgetButton>(style, std::move(content)));
    button->x = button->y = 118;
    return button;
  }
  Callback<ButtonEvent&> logs(const std::string& name) {
    return [this, name](ButtonEvent& event) {
      EXPECT_EQ(event.target, &event.button);
      log += name + " " + nameOf(event.phase) + (event.withinBounds ? " " : " outside ");
    };
  }
  /// The finger goes from place to place; the last one is where it is lifted.
  std::string touching(std::initializer_list<Point> places) {
    log.clear();
    app().touches.feed(TouchPhase::kBegan, *places.begin());
    for (auto place = places.begin() + 1; place + 1 < places.end(); ++place)
      app().touches.feed(TouchPhase::kMoved, *place);
    app().touches.feed(TouchPhase::kEnded, *(places.end() - 1));
    return std::exchange(log, {});
  }
  static std::string picture(const WidgetButton& button) { return button.child(1)->label(); }

  static const ButtonStyle kCheck;
  std::string log;
  Ref<Rect> beneath = app().stage.insert(make<Rect>(160, 240, 320, 480));
};

const ButtonStyle WidgetButtons::kCheck{
    .imageSheet = kSheet, .defaultImage = "checked_notpressed", .overImage = "checked_pressed"};

TEST_F(WidgetButtons, TellOfTheTouchThatBeganOnThem) {
  const auto button = add({.onPress = logs("press"), .onRelease = logs("release"), .onDrag = logs("drag")});
  const struct {
    std::initializer_list<Point> touch;
    const char* heard;
  } kCases[] = {
      {{kInside, kInside}, "press began release ended "},
      {{kInside, kCorner}, "press began release ended "},
      {{kInside, kOutside}, "press began "},
      {{kInside, kOutside, kInside, kInside}, "press began drag moved outside drag moved release ended "},
      {{kOutside, kInside, kInside}, "beneath began "},
  };
  for (const auto& [touch, heard] : kCases) {
    EXPECT_EQ(touching(touch), heard);
    EXPECT_FALSE(button->isPressed());
  }
}

TEST_F(WidgetButtons, TellOfEachPhaseWhereThatIsAllThatIsAsked) {
  auto button = add({.onDrag = logs("drag"), .onEvent = logs("event")});
  EXPECT_EQ(touching({kInside, kOutside, kOutside}), "event began event moved outside event cancelled outside ");
  EXPECT_EQ(touching({kOutside, kInside}), "beneath began event ended ");
  button->destroy();
  button = add({.onRelease = logs("release"), .onEvent = logs("event")});
  EXPECT_EQ(touching({kInside, kInside}), "");
}

TEST_F(WidgetButtons, LookPressedWhileTheFingerIsOnThem) {
  ButtonStyle style = kCheck;
  style.labelColor = {Colour(1, 0, 0), Colour(0, 1, 0)};
  style.labelScale.over = LabelScale{0.5, 0.5};
  const auto released = make<Group>(), pressed = make<Group>();
  const auto button =
      add({.label = "A", .extraContent = ButtonExtraContent{.default_ = {released, 3, 4}, .over = {{pressed}}}}, style);
  const auto* label = dynamic_cast<TextObject*>(button->child(2));
  const auto look = [&] {
    EXPECT_EQ(label->main->fill == Colour(0, 1, 0), button->isPressed());
    EXPECT_EQ(label->xScale, button->isPressed() ? 0.5 : 1);
    EXPECT_EQ(pressed->isVisible, button->isPressed());
    EXPECT_EQ(released->isVisible, !button->isPressed());
    return picture(*button);
  };
  EXPECT_EQ(look(), "checked_notpressed");
  app().touches.feed(TouchPhase::kBegan, kInside);
  EXPECT_EQ(look(), "checked_pressed");
  app().touches.feed(TouchPhase::kMoved, kOutside);
  EXPECT_EQ(look(), "checked_notpressed");
  app().touches.feed(TouchPhase::kMoved, kInside);
  EXPECT_EQ(look(), "checked_pressed");
  app().suspend();
  EXPECT_EQ(look(), "checked_notpressed");
  EXPECT_EQ(released->localToContent({}), (Point{121, 122}));
}

TEST_F(WidgetButtons, KeepTouchesToThemselvesWhileDisabled) {
  const auto button = add({.onPress = logs("press"), .onRelease = logs("release")});
  button->setEnabled(false);
  EXPECT_EQ(touching({kInside, kInside}), "");
  button->setEnabled(true);

  app().touches.feed(TouchPhase::kBegan, kInside);
  button->setEnabled(false);
  app().touches.feed(TouchPhase::kEnded, kInside);
  EXPECT_EQ(log, "press began ");
  EXPECT_FALSE(button->isPressed());
}

TEST_F(WidgetButtons, SurviveWhatTheirCallbacksDo) {
  auto button = add({});
  button->destroy();
  Weak<WidgetButton> gone = add({.onPress = [](ButtonEvent& event) { event.button.destroy(); }});
  EXPECT_EQ(touching({kInside, kInside}), "beneath ended ");
  EXPECT_FALSE(gone);

  gone = add({.onRelease = [](ButtonEvent& event) { event.button.destroy(); }});
  EXPECT_EQ(touching({kInside, kInside}), "");
  EXPECT_FALSE(gone);

  button = add({.onPress = [](ButtonEvent& event) { event.button.detach(); }});
  touching({kInside, kInside});
  EXPECT_FALSE(button->isPressed());

  button = add({.onPress = [this] {
    log += "press ";
    app().touches.cancelAll();  // as a screen does that opens
  }});
  EXPECT_EQ(touching({kInside, kInside}), "press ");
  EXPECT_FALSE(button->isPressed());
  EXPECT_EQ(touching({kOutside, kOutside}), "beneath began beneath ended ");
  button->destroy();

  button = add({.onRelease = [] { throw Error("no such screen"); }});
  touching({kInside, kInside});
  EXPECT_FALSE(button->isPressed());
  EXPECT_THAT(takePrinted(), testing::HasSubstr("no such screen"));
}

TEST_F(WidgetButtons, GiveTheirTouchUp) {
  const auto button = add({.onRelease = logs("release"), .onDrag = [](ButtonEvent& event) {
                             if (auto* widget = dynamic_cast<Widget*>(event.target)) widget->loseFocus();
                           }});
  EXPECT_EQ(touching({kInside, kCorner, kOutside, kInside}), "beneath moved ");
  EXPECT_FALSE(button->isPressed());
}

// --- looks ----------------------------------------------------------------------------------------------------------

TEST_F(WidgetButtons, AreReleasedWhereTouchesFindThem) {
  const auto button = add({.onRelease = logs("release")});
  button->rotation = 45;
  constexpr Point kMiddle{118, 118}, kTip{118, 96}, kBesideTheEdge{134, 134};
  EXPECT_EQ(touching({kMiddle, kTip}), "release ended ");
  EXPECT_EQ(touching({kMiddle, kBesideTheEdge}), "");
  EXPECT_EQ(touching({kBesideTheEdge, kMiddle}), "beneath began ");
}

class ButtonLooks : public WidgetButtons {
 protected:
  /// Of the label's left edge and middle, from the button's own top left corner.
  static Point labelPlace(const WidgetButton& button) {
    const DisplayObject& label = *button.child(button.numChildren());
    return {label.x - label.width() / 2, label.y};
  }
  static ButtonStyle slicedStyle(double width, double height) {
    ButtonStyle style{.imageSheet = kSheet, .width = width, .height = height};
    for (const auto slice :
         {&ButtonStyle::topLeftImage, &ButtonStyle::topMiddleImage, &ButtonStyle::topRightImage,
          &ButtonStyle::middleLeftImage, &ButtonStyle::middleImage, &ButtonStyle::middleRightImage,
          &ButtonStyle::bottomLeftImage, &ButtonStyle::bottomMiddleImage, &ButtonStyle::bottomRightImage}) {
      style.*slice = "checked_notpressed";
    }
    for (const auto slice :
         {&ButtonStyle::topLeftOverImage, &ButtonStyle::topMiddleOverImage, &ButtonStyle::topRightOverImage,
          &ButtonStyle::middleLeftOverImage, &ButtonStyle::middleOverImage, &ButtonStyle::middleRightOverImage,
          &ButtonStyle::bottomLeftOverImage, &ButtonStyle::bottomMiddleOverImage, &ButtonStyle::bottomRightOverImage}) {
      style.*slice = "star_on";  // of another size
    }
    return style;
  }
};

TEST_F(ButtonLooks, LieByTheMiddleOfTheirPicture) {
  const auto button = add({.label = "much longer than the button is wide"});
  EXPECT_EQ(button->child(1)->contentBounds(), (Bounds{100, 100, 136, 136}));
  button->setLabel("A");
  EXPECT_EQ(button->getLabel(), "A");
  EXPECT_EQ(button->child(1)->contentBounds(), (Bounds{100, 100, 136, 136}));
  button->anchorX = 0;
  EXPECT_EQ(button->child(1)->contentBounds(), (Bounds{118, 100, 154, 136}));
}

TEST_F(ButtonLooks, PlaceTheirLabel) {
  ButtonStyle style = kCheck;
  style.labelYOffset = 2;
  const auto middle = add({.label = "A"}, style);
  EXPECT_EQ(middle->child(2)->x, 18);
  EXPECT_EQ(middle->child(2)->y, 20);

  style.labelAlign = Alignment::kLeft;
  style.labelXOffset = 3;
  const auto left = add({.label = "A"}, style);
  left->setLabel("another");
  EXPECT_DOUBLE_EQ(labelPlace(*left).x, 13);

  style.labelAlign = Alignment::kRight;
  const auto right = add({.label = "A"}, style);
  right->setLabel("another");
  EXPECT_DOUBLE_EQ(labelPlace(*right).x + right->child(2)->width(), 29);
}

TEST_F(ButtonLooks, StretchTheMiddleOfNineSlices) {
  const auto button = add({.label = "A"}, slicedStyle(100, 90));
  const auto tiles = [&] {
    std::vector<Bounds> boxes;
    for (std::size_t i = 1; i <= 9; ++i) {
      if (button->child(i)->isVisible) boxes.push_back(button->child(i)->contentBounds());
    }
    return boxes;
  };
  const Bounds whole{68, 73, 168, 163};
  EXPECT_THAT(tiles(),
              testing::ElementsAre(Bounds{68, 73, 104, 109}, Bounds{68, 109, 104, 127}, Bounds{68, 127, 104, 163},
                                   Bounds{132, 73, 168, 109}, Bounds{132, 109, 168, 127}, Bounds{132, 127, 168, 163},
                                   Bounds{104, 73, 132, 109}, Bounds{104, 109, 132, 127}, Bounds{104, 127, 132, 163}));
  app().touches.feed(TouchPhase::kBegan, {118, 118});
  EXPECT_EQ(button->child(8)->contentBounds(), (Bounds{104, 109, 132, 127}));
  EXPECT_EQ(picture(*button), "star_on");
  EXPECT_EQ(button->localToContent({}), (Point{whole.xMin, whole.yMin}));
}

TEST_F(ButtonLooks, HideSlicesThatHaveNoRoom) {
  const struct {
    double width, height;
    Bounds whole;
    int shown;
  } kCases[] = {{72, 90, {82, 73, 154, 163}, 6}, {100, 20, {68, 82, 168, 154}, 6}, {20, 20, {82, 82, 154, 154}, 4}};
  for (const auto& [width, height, whole, shown] : kCases) {
    const auto button = add({.label = "A"}, slicedStyle(width, height));
    int count = 0;
    for (std::size_t i = 1; i <= 9; ++i) count += button->child(i)->isVisible;
    EXPECT_EQ(count, shown);
    EXPECT_EQ(button->contentBounds(), whole);
    EXPECT_EQ(button->child(10)->y, std::max(height, 30.0) / 2);
    button->destroy();
  }
}

TEST_F(ButtonLooks, TileTheirAreaWhateverTheCornersMeasure) {
  ButtonStyle style = slicedStyle(100, 90);
  style.bottomLeftImage = style.bottomMiddleImage = style.bottomRightImage = "icon_lifelost_number";  // 28 units high
  const auto button = add({}, style);
  for (const std::size_t column : {1, 4, 7}) {
    EXPECT_EQ(button->child(column + 1)->contentBounds().yMax, 135);
    EXPECT_EQ(button->child(column + 2)->contentBounds().yMin, 135);
    EXPECT_EQ(button->child(column + 2)->contentBounds().yMax, 163);
  }
}

TEST_F(ButtonLooks, MayBeSmallerWhilePressed) {
  const ButtonStyle styles[] = {
      {.imageSheet = kSheet, .defaultImage = "bt_play_notpressed", .overImage = "star_on"},
      {.defaultFile = kSheet, .overFile = "Icon.png"},
  };
  for (const ButtonStyle& style : styles) {
    const auto button = add({.onRelease = logs("release"), .onDrag = logs("drag")}, style);
    const Bounds box = button->child(1)->contentBounds();
    const Point nearTheCorner{box.xMax - 2, box.yMax - 2};
    EXPECT_EQ(touching({nearTheCorner, nearTheCorner, nearTheCorner}), "drag moved release ended ");
    button->destroy();
  }
}

TEST_F(ButtonLooks, MayBeDrawnFromFilesShapesOrLetters) {
  const auto fromFiles = add({}, {.width = 40, .height = 20, .defaultFile = kSheet});
  EXPECT_EQ(fromFiles->contentBounds(), (Bounds{98, 108, 138, 128}));
  fromFiles->destroy();

  const ButtonStyle triangle{.shape = ButtonShape::kPolygon, .fillColor = {Colour(1, 0, 0), Colour(0, 1, 0)}};
  const auto shape = add({.onPress = logs("press")}, triangle);
  EXPECT_EQ(shape->contentBounds(), (Bounds{98, 93, 138, 143}));
  touching({kInside, kInside});
  EXPECT_EQ(dynamic_cast<Tinted*>(shape->child(1))->fill, Colour(1, 0, 0));
  shape->destroy();

  const auto letters = add({.label = "A", .onRelease = logs("release")}, {.textOnly = true});
  letters->setLabel("longer");
  EXPECT_EQ(letters->contentBounds().centre(), (Point{118, 118}));
  EXPECT_EQ(touching({{118, 118}, {118, 118}}), "release ended ");
  letters->destroy();

  EXPECT_EQ(add({.label = "A"}, {})->numChildren(), 0U);
}

TEST_F(ButtonLooks, NameWhatIsMissing) {
  ButtonStyle incomplete = slicedStyle(100, 90);
  incomplete.bottomLeftOverImage = "nothing";
  ButtonStyle sheetless = slicedStyle(100, 90);
  sheetless.imageSheet = {};
  const struct {
    ButtonStyle style;
    const char* message;
  } kCases[] = {
      {{.defaultImage = "A"}, "ERROR: newButton: sheet definition expected, got nil"},
      {{.imageSheet = kSheet, .overImage = "A"}, "ERROR: newButton: defaultFrame definition expected, got nil"},
      {{.overFile = kSheet}, "ERROR: newButton: defaultFile definition expected, got nil"},
      {{.imageSheet = kSheet}, "ERROR: newButton: width expected, got nil"},
      {{.imageSheet = kSheet, .width = 1}, "ERROR: newButton: height expected, got nil"},
      {sheetless, "ERROR: newButton: 9 piece frame or default/over frame definition expected, got nil"},
      {incomplete, "ERROR : QVStyle : Cant find button image frame\nnothing"},
  };
  for (const auto& [style, message] : kCases) {
    try {
      add({}, style);
      ADD_FAILURE() << message;
    } catch (const Error& error) {
      EXPECT_STREQ(error.what(), message);
    }
  }
  EXPECT_THROW(add({.extraContent = ButtonExtraContent{.over = {{make<Group>()}}}}), Error);
}
