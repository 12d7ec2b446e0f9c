#include "QVTimedButton.h"

#include "LibraryModules.h"
#include "TestApplication.h"

namespace {
constexpr char kCross[] = "qvenginelibrary/QVAssets/QVClose_button.png";
}

class TimedButtons : public TestApplication {
 protected:
  TimedButtons() { addLibraryModules(); }

  static QVTimedButton::Params params() {
    const ButtonStyle look{.width = 40, .height = 20, .defaultFile = kCross};
    return {.enabledButtonParams = {.style = look},
            .disabledButtonParams = {.style = look},
            .fillImage = {.name = kCross, .width = 30, .height = 10}};
  }
  static bool isEnabled(const QVTimedButton& button) {
    const bool isIt = button.state() == TimedButtonState::kStateEnabled;
    EXPECT_EQ(button.button->currentStateIndex(), isIt ? 1U : 2U);
    EXPECT_EQ(button.fillGroup->isVisible, !isIt);
    return isIt;
  }
};

TEST_F(TimedButtons, SweepInTheirDirection) {
  const struct {
    QVTimedButton::SweepDirection orientation;
    double x, y;
  } kCases[] = {{{}, 0, -40}, {{0, 0}, 0, -50}, {{1, 0}, -30, -50}, {{-7, 0.1}, 30, -60}};
  for (const auto& [orientation, x, y] : kCases) {
    auto wanted = params();
    wanted.orientation = orientation;
    const auto button = app().stage.insert(make<QVTimedButton>(wanted));
    button->delay();
    EXPECT_EQ((Point{button->fillImage->x, button->fillImage->y}), (Point{x, y}));
    advance(990);
    EXPECT_FALSE(isEnabled(*button));
    EXPECT_NEAR(button->fillImage->x, 0, 1);
    EXPECT_NEAR(button->fillImage->y, -50, 1);
    advance(30);
    EXPECT_TRUE(isEnabled(*button));
  }
}

TEST_F(TimedButtons, CanBeHeldAndCutShort) {
  const auto button = app().stage.insert(make<QVTimedButton>(params()));
  button->restore();
  EXPECT_TRUE(isEnabled(*button));
  button->delay();
  advance(600);
  button->delay();  // goes on
  button->pause();
  const double held = button->fillImage->y;
  advance(2000);
  EXPECT_EQ(button->fillImage->y, held);
  button->resume();
  advance(350);
  EXPECT_FALSE(isEnabled(*button));
  button->restore();
  EXPECT_TRUE(isEnabled(*button));

  button->delay();  // a sweep of its own, which that of before does not end
  advance(900);
  EXPECT_FALSE(isEnabled(*button));
  button->stop();
  advance(2000);
  EXPECT_FALSE(isEnabled(*button));
  button->restore();
  EXPECT_TRUE(isEnabled(*button));
}

TEST_F(TimedButtons, AreEnabledInTimeWhateverElseSweeps) {
  const auto button = app().stage.insert(make<QVTimedButton>(params()));
  int sweeps = 0;
  button->delay();
  advance(500);
  button->makeDelayAnimation([&] { ++sweeps; });
  advance(520);
  EXPECT_TRUE(isEnabled(*button));
  advance(500);
  EXPECT_EQ(sweeps, 1);
}

TEST_F(TimedButtons, LiveWithTheirScreen) {
  const auto screen = app().stage.insert(make<LivingGroup>());
  const auto button = screen->insert(make<QVTimedButton>(params()));
  screen->gameObject_start();
  button->delay();
  advance(500);
  screen->gameObject_pause();
  advance(2000);
  EXPECT_FALSE(isEnabled(*button));
  screen->gameObject_resume();
  advance(520);
  EXPECT_TRUE(isEnabled(*button));

  button->delay();
  screen->gameObject_stop();
  screen->gameObject_start();
  EXPECT_TRUE(isEnabled(*button));
}
