#include "QVRadioButtons.h"

#include "LibraryModules.h"
#include "TestApplication.h"

class RadioButtons : public TestApplication {
 protected:
  RadioButtons() { addLibraryModules(); }

  /// Three of them, 40 units wide, from (50, 50) on.
  Ref<QVRadioButtons> add(std::size_t initialIndex) {
    const ButtonStyle look{.width = 40, .height = 40, .shape = ButtonShape::kRectangle, .fillColor = {Colour()}};
    const QVRadioButtons::Looks looks{.selected = {.style = look, .onRelease = [this] { log += "(selected) "; }},
                                      .unselected = {.style = look, .onRelease = [this] { log += "(unselected) "; }}};
    const auto logs = [this](char sign) {
      return [this, sign](StateButton& button, std::size_t number) {
        EXPECT_EQ(group->getButtons()[number - 1].get(), &button);
        log += sign + std::to_string(number) + " ";
      };
    };
    group = app().stage.insert(make<QVRadioButtons>({.buttonsParams = {looks, looks, looks},
                                                     .initialIndex = initialIndex,
                                                     .onSelectButton = logs('+'),
                                                     .onDeselectButton = logs('-')}));
    group->x = group->y = 50;
    return group;
  }
  std::string tapping(std::size_t number) {
    const Point place{100 * static_cast<double>(number) - 50, 50};
    app().touches.feed(TouchPhase::kBegan, place);
    app().touches.feed(TouchPhase::kEnded, place);
    return std::exchange(log, {});
  }

  std::string log;
  Ref<QVRadioButtons> group;
};

TEST_F(RadioButtons, SelectTheOneThatIsPressed) {
  add(2);
  EXPECT_EQ(log, "");
  EXPECT_EQ(tapping(3), "-2 +3 (unselected) ");
  EXPECT_EQ(tapping(3), "(selected) ");
  EXPECT_EQ(tapping(1), "-3 +1 (unselected) ");
  EXPECT_EQ(group->selectedButtonsCount(), 1U);

  add(9);
  EXPECT_EQ(group->selectedButtonsCount(), 0U);
  EXPECT_EQ(tapping(1), "+1 (unselected) ");
}

TEST_F(RadioButtons, CanBeSetByTheProgram) {
  add(1);
  const struct {
    std::function<void()> act;
    const char* calls;
  } kSteps[] = {
      {[&] { group->deselectButton(1); }, ""},           // the only one
      {[&] { group->deselectButton(1, true); }, "-1 "},  // even so
      {[&] { group->deselectButton(1, true); }, ""},
      {[&] { group->selectButton(2); }, "+2 "},
      {[&] { group->selectButton(*group->getButtons()[2]); }, "-2 +3 "},
      {[&] { group->deselectButton(*group->getButtons()[2], true); }, "-3 "},
      {[&] { group->selectButton(2); }, "+2 "},
      {[&] { group->selectButton(4); }, ""},
      {[&] { group->selectButton(0); }, ""},
      {[&] { group->deselectAllButtons(); }, "-2 "},
  };
  for (const auto& [act, calls] : kSteps) {
    act();
    EXPECT_EQ(std::exchange(log, {}), calls);
  }
}
