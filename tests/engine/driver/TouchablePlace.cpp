#include "TouchablePlace.h"

#include "Shapes.h"
#include "TestApplication.h"
#include "Text.h"
#include "Touches.h"

namespace {

struct TouchablePlaceTest : TestApplication {
  /// 100 x 40 units that take touches, and show a word.
  static Ref<Group> insertButton(Group& group, const char* word, double x, double y) {
    const auto button = group.insert(make<Group>());
    button->translate(x, y);
    button->insert(make<Rect>(0, 0, 100, 40));
    button->insert(make<Text>(Text::Params{.text = word, .width = 100, .height = 40, .fontSize = 10}));
    button->addListener("touch", [] { return true; });
    return button;
  }
  static void expectPlace(const char* name, double x, double y) {
    const Point place = placeToTouch(name);
    EXPECT_NEAR(place.x, x, 4) << name;
    EXPECT_NEAR(place.y, y, 4) << name;
  }
  static std::string whyNot(const char* name) {
    try {
      placeToTouch(name);
      return "";
    } catch (const Error& error) {
      return error.what();
    }
  }
  Stage& stage = app().stage;
};

TEST_F(TouchablePlaceTest, LiesInTheMiddleOfWhatCanBeReached) {
  insertButton(stage, "free", 160, 100);
  expectPlace("free", 160, 100);
  insertButton(stage, "half", 320, 200);  // the rest lies beside the screen
  expectPlace("half", 295, 200);

  insertButton(stage, "under", 160, 300);
  stage.insert(make<Rect>(150, 300, 80, 60));  // only to be looked at
  expectPlace("under", 160, 300);
  insertButton(stage, "cover", 120, 300);
  expectPlace("under", 190, 300);

  const auto list = stage.insert(make<Container>(200, 50));
  list->translate(160, 400);
  list->addListener("touch", [] { return true; });
  insertButton(*list, "scrolled", 0, 25);
  expectPlace("scrolled", 160, 415);
}

TEST_F(TouchablePlaceTest, IsThatOfTheTopmost) {
  insertButton(stage, "twice", 160, 100);
  const auto upper = insertButton(stage, "twice", 160, 300);
  expectPlace("twice", 160, 300);
  expectPlace("twice#1", 160, 100);
  expectPlace("twice#2", 160, 300);
  upper->isVisible = false;
  expectPlace("twice", 160, 100);
}

TEST_F(TouchablePlaceTest, IsMissingForAReason) {
  EXPECT_EQ(whyNot("btPlay"), "there is no btPlay on the stage");
  insertButton(stage, "covered", 160, 100);
  insertButton(stage, "cover", 160, 100);
  insertButton(stage, "gone", 160, 300)->alpha = 0;
  insertButton(stage, "beside", 500, 300);
  for (const char* name : {"covered", "gone", "beside"}) {
    EXPECT_EQ(whyNot(name), std::string(name) + " is hidden, covered or beside the screen");
  }
}

}  // namespace
