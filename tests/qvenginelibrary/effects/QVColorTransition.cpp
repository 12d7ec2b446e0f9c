/*
 * Runs colour transitions on a rectangle and checks the fill at set times, then how a transition
 * ends: by running out, by being cancelled or with its object.
 */
#include "QVColorTransition.h"

#include "Shapes.h"
#include "TestApplication.h"

class ColorTransitions : public TestApplication {
 protected:
  Ref<Rect> box = app().stage.insert(make<Rect>(0, 0, 10, 10));
  int completions = 0;

  void expectFill(const Colour& colour) {
    EXPECT_NEAR(box->fill.r, colour.r, 0.001);
    EXPECT_NEAR(box->fill.g, colour.g, 0.001);
    EXPECT_NEAR(box->fill.b, colour.b, 0.001);
    EXPECT_NEAR(box->fill.a, colour.a, 0.001);
  }
};

TEST_F(ColorTransitions, ChangeThePartsThatTheyName) {
  // A part moves only when both ends name it. With a start alone it jumps there and stays, as
  // alpha does at 0.8; with an end alone it keeps what it had, as alpha does at 0.3.
  const struct {
    ColorChannels from, to;
    Colour middle, last;
  } kCases[] = {
      {ColorTransitionParams().colorFrom, ColorTransitionParams().colorTo, {0.5, 0.5, 0.5}, {0, 0, 0}},
      {{0, 1, 0}, {1, 1, 0, 1}, {0.5, 1, 0, 0.3}, {1, 1, 0, 0.3}},
      {{0, 1, 0, 0.8}, {1, 1, 0}, {0.5, 1, 0, 0.8}, {1, 1, 0, 0.8}},
      {{{}, 0, {}}, {1, 1, 1}, {0.1, 0.5, 0.2, 0.3}, {0.1, 1, 0.2, 0.3}},
  };
  for (const auto& [from, to, middle, last] : kCases) {
    box->fill = {0.1, 0.9, 0.2, 0.3};
    colorTransition(*box, {.colorFrom = from, .colorTo = to, .delay = 100, .onComplete = [this] { ++completions; }});
    advance(90, 10);
    EXPECT_EQ(box->fill.b, 0.2) << "it waits";
    // Now 600 ms have passed: 100 of delay and half of the default 1000.
    advance(510, 10);
    expectFill(middle);
    advance(600, 10);
    expectFill(last);
  }
  EXPECT_EQ(completions, 4);
}

TEST_F(ColorTransitions, EndWithTheirObject) {
  const Ref<Transition> cancelled = colorTransition(*box);
  // With no time to run, red is at its end at once.
  colorTransition(*box, {.colorFrom = {0, {}, {}}, .colorTo = {1, 0, 0}, .time = 0});
  expectFill({1, 1, 1});
  advance(500, 10);
  cancelled->cancel();
  advance(1000, 10);
  expectFill({0.5, 0.5, 0.5});

  colorTransition(*box, {.time = 100, .onComplete = [this](Tinted& there) {
                           ++completions;
                           there.destroy();
                         }});
  colorTransition(*box, {.time = 200, .onComplete = [this] { ++completions; }});
  // The stage still holds the rectangle, until the first callback destroys it and the longer
  // transition ends unheard.
  box = nullptr;
  advance(500);
  EXPECT_EQ(completions, 1);
}
