/*
 * Plays a label that rises, grows and fades, and checks its timing, its end callback and the place
 * of its shadow. The callback is the delicate part: it comes once for a play that runs out or is
 * stopped, not for one that is replaced or destroyed with its screen, and it may itself replay or
 * destroy the label.
 */
#include "QVAnimatedLabel.h"

#include "LibraryModules.h"
#include "TestApplication.h"

class AnimatedLabels : public TestApplication {
 protected:
  AnimatedLabels() { addLibraryModules(); }

  Ref<QVAnimatedLabel> newLabel() {
    const TextStyle style{.size = 20};
    return app().stage.insert(make<QVAnimatedLabel>({.label = "+5", .x = 100, .y = 200, .defaultStyle = style}));
  }
  Callback<> note(const char* what) {
    return [this, what] { log += what; };
  }
  /// How high the text has risen.
  static double height(const Group& label) { return -dynamic_cast<const Group&>(label).child(1)->y; }
  std::string log;
};

TEST_F(AnimatedLabels, RiseOnceAndCanBePlayedAgain) {
  const auto label = newLabel();
  for (int i = 0; i < 2; ++i) {
    label->play(note("end "));
    // After 250 ms a quarter of the change is done: 5 of 20 units up, and alpha down from 1 to
    // 0.75. The second round shows that a replay starts from the beginning.
    advance(250, 5);
    EXPECT_NEAR(height(*label), 5, 0.2);
    EXPECT_NEAR(label->child(1)->alpha, 0.75, 0.01);
    label->pause();
    // Longer than the rest of the animation, so a label that ignored the pause would be at its
    // end.
    advance(1000, 5);
    EXPECT_NEAR(height(*label), 5, 0.2);
    label->resume();
    advance(300, 5);
    EXPECT_EQ(height(*label), 20);
    EXPECT_EQ(label->child(1)->xScale, 1.2);
    EXPECT_EQ(label->child(1)->alpha, 0);
  }
  EXPECT_EQ(log, "end end ");
}

TEST_F(AnimatedLabels, TellOfTheirEndOnce) {
  const auto label = newLabel();
  label->play(note("first "));
  advance(100);
  label->play(note("second "));
  label->stop();
  label->stop();
  advance(1000);
  EXPECT_EQ(log, "second ");
  label->play([&] { label->play(note("last ")); });
  label->stop();
  advance(1000);
  EXPECT_EQ(log, "second last ");

  log.clear();
  label->play([&] { label->destroy(); });
  advance(1000);
  EXPECT_TRUE(label->isDestroyed());
  auto held = newLabel();
  // The variable is emptied first, so the test's own reference goes while the label is still
  // calling back.
  held->play([&] { std::exchange(held, nullptr)->destroy(); });
  held->stop();
  const auto screen = app().stage.insert(make<LivingGroup>());
  screen->gameObject_start();
  screen->insert(newLabel())->play(note("never"));
  screen->destroy();
  advance(1000);
  EXPECT_EQ(log + printed, "");
}

TEST_F(AnimatedLabels, HaveTheirShadowBeneath) {
  const TextStyle style{.size = 20};
  const auto label = make<QVAnimatedLabel>({.label = "+5", .defaultStyle = style, .shadowStyle = style});
  EXPECT_EQ(label->x, 160);
  const auto& texts = dynamic_cast<const Group&>(*label->child(1));
  // The shadow is the first child, so that the text is drawn over it.
  ASSERT_EQ(texts.numChildren(), 2U);
  EXPECT_EQ((Point{texts.child(1)->x, texts.child(1)->y}), (Point{-1, 1}));
  EXPECT_EQ((Point{texts.child(2)->x, texts.child(2)->y}), (Point{0, 0}));
}
