#include "LibraryModules.h"
#include "QVStyle.h"
#include "TestApplication.h"

class StyleButtons : public TestApplication {
 protected:
  StyleButtons() {
    addLibraryModules();
    StyleSheet sheet;
    sheet.buttons["plain"] = kPlain;
    sheet.buttons["boxed"] = kPlain;
    sheet.buttons["boxed"].labelWidth = 80;
    sheet.buttons["boxed"].labelAlign = Alignment::kLeft;
    QVStyle->configureDefaultStyleSheet(sheet);
  }
  static const DisplayObject& label(const Ref<WidgetButton>& button) { return *button->child(2); }

  const ButtonStyle kPlain{.imageSheet = "assets/General/Popup-sheet.png",
                           .defaultImage = "bt_short_notpressed",
                           .overImage = "bt_short_pressed",
                           .width = 10};
};

TEST_F(StyleButtons, HaveTheSizeOfTheirFrameUnlessAskedOtherwise) {
  const auto button = QVStyle->newButton("plain", {.label = "OK", .x = 50, .y = 60});
  EXPECT_EQ(button->contentBounds(), (Bounds{7, 41, 93, 79}));
  EXPECT_EQ(button->id, "bt");
  EXPECT_EQ(QVStyle->newButton("plain", {.width = 200})->contentBounds(), (Bounds{-100, -19, 100, 19}));
  EXPECT_EQ(QVStyle->newButton(kPlain)->contentBounds(), (Bounds{-43, -19, 43, 19}));
  EXPECT_THROW(QVStyle->newButton("absent"), Error);
}

TEST_F(StyleButtons, TakeTheirLabelsBoxFromTheCallAndStatesFromTheStyle) {
  const auto button = QVStyle->newButton("boxed", {.label = "OK"});
  EXPECT_EQ(label(button).width(), 80);
  EXPECT_EQ(label(button).x, 43);  // the style's alignment does not count
  EXPECT_EQ(label(QVStyle->newButton("boxed", {.labelWidth = 60})).width(), 60);

  const auto states = QVStyle->newStateButton(
      {.states = {{.state = false, .style = "boxed", .labelWidth = 100, .labelAlign = Alignment::kRight},
                  {.state = true, .style = "plain", .labelWidth = 100}}});
  EXPECT_EQ(label(states->buttons[0]).width(), 80);
  EXPECT_EQ(label(states->buttons[0]).x, 50);
  EXPECT_EQ(label(states->buttons[1]).width(), 100);
}

TEST_F(StyleButtons, StartInTheStateThatIsAskedFor) {
  int released = 0;
  const auto button = app().stage.insert(
      QVStyle->newStateButton({.x = 50,
                               .y = 60,
                               .states = {{.state = true, .style = "plain"},
                                          {.state = false, .style = "plain", .onRelease = [&] { ++released; }}},
                               .initialState = false}));
  EXPECT_EQ(button->currentState(), false);
  EXPECT_EQ(button->contentBounds(), (Bounds{7, 41, 93, 79}));
  app().touches.feed(TouchPhase::kBegan, {50, 60});
  app().touches.feed(TouchPhase::kEnded, {50, 60});
  EXPECT_EQ(released, 1);

  const auto star = QVStyle->newStateImage({.imageSheet = "assets/General/General-sheet.png",
                                            .x = 5,
                                            .states = {{true, "star_on"}, {false, "star_off"}},
                                            .initialState = false});
  EXPECT_EQ(star->label(), "star_off");
  EXPECT_EQ(star->x, 5);
}
