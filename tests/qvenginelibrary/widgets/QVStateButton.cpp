#include "QVStateButton.h"

#include "LibraryModules.h"
#include "StateImage.h"
#include "TestApplication.h"

class StateButtons : public TestApplication {
 protected:
  StateButtons() { addLibraryModules(); }

  static Ref<WidgetButton> named(StateKey name) {
    const auto button = make<WidgetButton>(ButtonStyle{.textOnly = true}, {.label = name.toText()});
    button->state = std::move(name);
    return button;
  }
  /// The labels of the buttons that can be seen.
  static std::string shown(const StateButton& button) {
    std::string labels;
    for (const auto& one : button.buttons) labels += one->isVisible ? one->getLabel() : "";
    return labels;
  }
};

TEST_F(StateButtons, ShowTheStateThatIsNamed) {
  const auto button = make<StateButton>(std::vector{named(true), named("true"), named(false)}, false);
  EXPECT_EQ(shown(*button), "false");
  EXPECT_EQ(button->currentState(), false);
  EXPECT_EQ(button->currentStateIndex(), 3U);
  const struct {
    StateKey wanted;
    std::size_t index;
  } kCases[] = {{true, 1}, {"true", 2}, {3, 3}, {1, 1}, {4, 1}, {0, 1}, {-1, 1}, {1.5, 1}, {"absent", 1}, {{}, 1}};
  for (const auto& [wanted, index] : kCases) {
    button->setState(wanted);
    EXPECT_EQ(button->currentStateIndex(), index) << wanted.toText();
    EXPECT_EQ(button->currentStateButton(), button->buttons[index - 1].get());
  }
  EXPECT_EQ(button->getButtonForState("absent"), nullptr);
}

TEST_F(StateButtons, GoRoundTheStates) {
  const auto button = make<StateButton>(std::vector{named({}), named({}), named({})}, "none of them");
  EXPECT_EQ(shown(*button), "");
  EXPECT_EQ(button->currentState(), StateKey());
  for (const std::size_t index : {1U, 2U, 3U, 1U}) {
    button->goToNextState();
    EXPECT_EQ(button->currentStateIndex(), index);
  }
  button->goToPreviousState();
  EXPECT_EQ(button->currentStateIndex(), 3U);

  const auto empty = make<StateButton>(std::vector<Ref<WidgetButton>>());
  empty->goToNextState();
  empty->goToPreviousState();
  EXPECT_EQ(empty->currentStateButton(), nullptr);
}

TEST_F(StateButtons, MayChangeWhileTheyAreReleased) {
  const auto style =
      ButtonStyle{.imageSheet = "assets/General/General-sheet.png", .defaultImage = "star_off", .overImage = "star_on"};
  const auto toggle = [](ButtonEvent& event) { event.button.stateButton->goToNextState(); };
  const auto on = make<WidgetButton>(style, {.onRelease = toggle});
  const auto off = make<WidgetButton>(style, {.onRelease = toggle});
  const auto button = app().stage.insert(make<StateButton>(std::vector{on, off}));
  button->x = button->y = 100;
  for (const std::size_t index : {2U, 1U}) {
    app().touches.feed(TouchPhase::kBegan, {100, 100});
    app().touches.feed(TouchPhase::kEnded, {100, 100});
    EXPECT_EQ(button->currentStateIndex(), index);
    EXPECT_FALSE(on->isPressed() || off->isPressed());
  }
  button->removeTouchListeners();
  app().touches.feed(TouchPhase::kBegan, {100, 100});
  app().touches.feed(TouchPhase::kEnded, {100, 100});
  EXPECT_EQ(button->currentStateIndex(), 1U);
}

TEST_F(StateButtons, MayChangeWhileTheyArePressed) {
  const ButtonStyle style{.width = 100, .height = 60, .shape = ButtonShape::kRectangle};
  int released = 0;
  const auto on =
      make<WidgetButton>(style, {.onPress = [](ButtonEvent& event) { event.button.stateButton->goToNextState(); },
                                 .onRelease = [&] { ++released; }});
  const auto button = app().stage.insert(make<StateButton>(std::vector{on, make<WidgetButton>(style)}));
  button->x = button->y = 100;
  for (const Point end : {Point{100, 100}, Point{300, 300}}) {
    button->setState(1);
    app().touches.feed(TouchPhase::kBegan, {100, 100});
    EXPECT_EQ(button->currentStateIndex(), 2U);
    app().touches.feed(TouchPhase::kEnded, end);
    EXPECT_EQ(released, 1);
  }
}

TEST_F(StateButtons, HaveAPictureForTheirLikes) {
  const auto sheet = newImageSheet("assets/General/General-sheet.png");
  const auto star = make<StateImage>(
      sheet,
      std::vector<std::pair<StateKey, std::string>>{{true, "star_on"}, {"true", "hud_star_fill"}, {false, "star_off"}},
      false);
  EXPECT_EQ(star->label(), "star_off");
  star->setImageState(true);
  EXPECT_EQ(star->label(), "star_on");
  star->setImageState("absent");
  EXPECT_EQ(star->label(), "star_on");
  EXPECT_EQ(star->imageState(), true);

  const auto nothing = make<StateImage>(sheet, std::vector<std::pair<StateKey, std::string>>());
  EXPECT_EQ(nothing->label(), "");
  EXPECT_EQ(nothing->width(), 0);
}
