#include "BitmapText.h"
#include "ButtonToggle.h"
#include "LibraryModules.h"
#include "QVBitmapText.h"
#include "QVUI.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

constexpr Point kInside{170, 245}, kOutside{10, 10};
constexpr auto kBegan = TouchPhase::kBegan, kMoved = TouchPhase::kMoved, kEnded = TouchPhase::kEnded;

}  // namespace

class PlainButtons : public TestApplication {
 protected:
  PlainButtons() { addLibraryModules(); }

  static Ref<DisplayObject> newPicture() { return make<Rect>(0, 0, 40, 20); }
  /// In the middle of the screen.
  Ref<ButtonTwoImages> add(ButtonTwoImages::Params params) {
    params.x = 160;
    params.y = 240;
    params.defaultSrc = resting = newPicture();
    params.overSrc = over = newPicture();
    return app().stage.insert(QVUI->newButton(std::move(params)));
  }
  std::string looks() const {
    return std::string(resting->isVisible ? "resting" : "") + (over->isVisible ? "over" : "");
  }
  std::string touching(TouchPhase phase, Point place) {
    app().touches.feed(phase, place);
    return std::exchange(log, {}) + looks();
  }
  auto logs(const char* word) {
    return [this, word] { log += std::string(word) + " "; };
  }

  std::string log;
  Ref<DisplayObject> resting, over;
};

TEST_F(PlainButtons, ShowTheOtherPictureUnderAFinger) {
  const auto button = add({.onPress = logs("press"), .onRelease = logs("release")});
  const struct {
    TouchPhase phase;
    Point place;
    const char *calls, *callsWhileSelected;
  } kSteps[] = {
      {kBegan, kInside, "press over", "press resting"},
      {kMoved, kOutside, "resting", "over"},
      {kMoved, kInside, "over", "resting"},
      {kMoved, kInside, "over", "resting"},
      {kEnded, kInside, "release resting", "release over"},
      {kBegan, kInside, "press over", "press resting"},
      {kMoved, kOutside, "resting", "over"},
      {kEnded, kOutside, "resting", "over"},
      {kBegan, kOutside, "resting", "over"},
      {kMoved, kInside, "resting", "over"},
      {kEnded, kInside, "resting", "over"},
  };
  for (const auto& [phase, place, calls, _] : kSteps) EXPECT_EQ(touching(phase, place), calls);
  button->setSelected(true);
  EXPECT_EQ(looks(), "over");
  for (const auto& [phase, place, _, calls] : kSteps) EXPECT_EQ(touching(phase, place), calls);
}

TEST_F(PlainButtons, ForgetTheFingerWhenTheyAreSwitchedOff) {
  const auto button = add({.onRelease = logs("release")});
  touching(kBegan, kInside);
  button->setActive(false);
  EXPECT_EQ(looks(), "resting");
  EXPECT_EQ(touching(kEnded, kInside), "resting");
  EXPECT_EQ(touching(kBegan, kInside), "resting");
  touching(kEnded, kInside);
  button->setActive(true);
  touching(kBegan, kInside);
  EXPECT_EQ(touching(kEnded, kInside), "release resting");
}

TEST_F(PlainButtons, LieByTheirAnchorWhereverTheirPicturesStood) {
  const auto button = app().stage.insert(
      QVUI->newButton({.x = 160, .y = 240, .defaultSrc = make<Rect>(70, -30, 40, 20), .onRelease = logs("release")}));
  EXPECT_EQ(button->contentBounds(), (Bounds{140, 230, 180, 250}));
  app().touches.feed(kBegan, kInside);
  app().touches.feed(kEnded, kInside);
  EXPECT_EQ(log, "release ");
  button->anchorX = 0;
  EXPECT_EQ(button->contentBounds(), (Bounds{160, 230, 200, 250}));
}

TEST_F(PlainButtons, TellWhereTheyWereTouched) {
  add({.onPress = logs("press"), .onRelease = logs("release"), .onEvent = [this](const ButtonTwoImages::Event& event) {
         log += event.phase == ButtonTwoImages::Phase::kPress ? "down " : "up ";
         log += std::to_string(int(event.x)) + " " + std::to_string(int(event.y)) + " ";
       }});
  EXPECT_EQ(touching(kBegan, kInside), "down 30 15 over");
  EXPECT_EQ(touching(kEnded, {140, 230}), "up 0 0 resting");
}

TEST_F(PlainButtons, EmbossTheirLabels) {
  constexpr ByteColour kWhite, kBlack{0, 0, 0};
  const struct {
    ByteColour letters;
    Colour highlight, shadow;
  } kCases[] = {{kWhite, {1, 20.0 / 255}, {0, 128.0 / 255}}, {kBlack, {1, 140.0 / 255}, {0, 20.0 / 255}}};
  for (const auto& [letters, highlight, shadow] : kCases) {
    const auto button = add({.text = "A", .size = 8, .textColor = letters, .offsetX = 3, .emboss = true});
    button->setText("PLAY");
    const auto& label = dynamic_cast<TextObject&>(*dynamic_cast<Group*>(button->child(3))->child(1));
    const struct {
      Colour colour;
      Point place;
    } kLayers[] = {{highlight, {164.5, 241.5}}, {shadow, {162, 239}}, {letters, {163, 240}}};
    for (std::size_t layer = 0; layer < 3; ++layer) {
      const auto& text = dynamic_cast<const Text&>(*label.child(layer + 1));
      EXPECT_EQ(text.text(), "PLAY");
      EXPECT_EQ(text.fill, kLayers[layer].colour);
      EXPECT_EQ(text.localToContent({}), kLayers[layer].place);
    }
    button->destroy();
  }
}

TEST_F(PlainButtons, WriteInBitmapFontsToo) {
  QVBitmapText->loadFont("ZUzurazovadiv", "qvenginelibrary/QVAssets/Fonts/");
  const auto button = add({.text = "42", .font = "ZUzurazovadiv", .isBitmapFont = true, .fontScale = 0.5});
  button->setText("43");
  EXPECT_TRUE(dynamic_cast<BitmapText*>(button->getBitmapText().get()));
  EXPECT_EQ(button->getBitmapText()->text(), "43");
  EXPECT_EQ(button->getBitmapText()->contentBounds().centre(), (Point{160, 240}));
  EXPECT_EQ(button->getBitmapText()->xScale, 0.5);
}

TEST_F(PlainButtons, TakeTheirLabelsAlongWhenThePicturesDifferInSize) {
  const auto button = add({.text = "A", .overScale = 2});
  const DisplayObject& labels = *button->child(3);
  for (int i = 0; i < 2; ++i) {
    button->setPressed(true);
    EXPECT_EQ(labels.xScale, 2);
    button->setPressed(false);
    EXPECT_EQ(labels.xScale, 1);
  }
}

TEST_F(PlainButtons, ComeInTurnInAToggle) {
  const auto toggle =
      app().stage.insert(make<ButtonToggle>({.buttons = {newPicture(), newPicture(), newPicture()},
                                             .buttonsOver = {newPicture()},
                                             .defaultVisible = 2,
                                             .onPressArray = {{}, logs("press 2")},
                                             .onReleaseArray = {logs("release 1"), {}, logs("release 3")}}));
  toggle->x = 160;
  toggle->y = 240;
  const std::pair<std::size_t, const char*> kTaps[] = {
      {2, "press 2 "}, {3, "release 3 "}, {1, "release 1 "}, {2, "press 2 "}};
  for (const auto& [shown, calls] : kTaps) {
    EXPECT_EQ(toggle->currentIndex(), shown);
    app().touches.feed(kBegan, kInside);
    app().touches.feed(kEnded, kInside);
    EXPECT_EQ(std::exchange(log, {}), calls);
  }
  EXPECT_THROW(make<ButtonToggle>({.buttons = {newPicture()}}), Error);
}

// --- texts and pictures ---------------------------------------------------------------------------------------------

TEST_F(PlainButtons, HaveLabelsForTheirLikes) {
  const struct {
    Alignment align;
    double Bounds::*edge;
    double place;
  } kCases[] = {{Alignment::kLeft, &Bounds::xMin, 100}, {Alignment::kRight, &Bounds::xMax, 300}};
  for (const auto& [align, edge, place] : kCases) {
    const auto label = QVUI->newLabel({.text = "A", .bounds = {{100, 50, 200, 20}}, .align = align, .shadow = true});
    for (const char* text : {"A", "much longer"}) {
      label->setText(text);
      EXPECT_DOUBLE_EQ(label->main->contentBounds().*edge, place);
      EXPECT_DOUBLE_EQ(label->textShadows[0]->contentBounds().*edge, place);
      EXPECT_DOUBLE_EQ(label->main->contentBounds().yMin, 50);
      EXPECT_DOUBLE_EQ(label->textShadows[0]->contentBounds().yMin, 51);
    }
  }
  const auto centred = QVUI->newLabel({.text = "A", .bounds = {{.left = 100, .width = 200}}});
  EXPECT_DOUBLE_EQ(centred->main->contentBounds().centre().x, 200);
  EXPECT_EQ(QVUI->newLabel({.text = "A"})->text(), "");
}

TEST_F(PlainButtons, HaveParagraphsForTheirLikes) {
  const struct {
    const char* text;
    std::vector<std::string> lines;
  } kCases[] = {
      {"hello world", {"hello ", "world "}},
      {"a b \n c", {"a b ", "c "}},
      {"a  b", {"a  b "}},
      {" a unbreakable b", {"a ", "unbreakable ", "b "}},
  };
  for (const auto& [text, lines] : kCases) {
    const auto paragraph = QVUI->newParagraph(text, 10, {.size = 10, .lineHeight = 1.5});
    ASSERT_EQ(paragraph->numChildren(), lines.size()) << text;
    std::string all;
    for (std::size_t i = 0; i < lines.size(); ++i) {
      const DisplayObject& line = *paragraph->child(i + 1);
      EXPECT_EQ(line.label(), lines[i]);
      EXPECT_DOUBLE_EQ(line.y, 15.0 * static_cast<double>(i + 1));
      EXPECT_DOUBLE_EQ(line.contentBounds().xMin, 0);
      all += lines[i];
    }
    EXPECT_EQ(paragraph->text, all);
  }
}
