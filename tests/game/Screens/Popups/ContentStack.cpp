#include "ContentStack.h"

#include "DefaultContent.h"
#include "PopupConfirmation.h"
#include "PopupOutOfMoves.h"
#include "PopupPause.h"
#include "PopupTest.h"
#include "TouchablePlace.h"
#include "Touches.h"

namespace {

using testing::HasSubstr;

using ContentStackTest = PopupTest;

TEST_F(ContentStackTest, FinishTakesThatPopupAwayOnce) {
  const auto lower = open<PopupPause>();
  const auto upper = open<PopupConfirmation>();
  int completed = 0;
  for (int i = 0; i < 3; ++i) {
    upper->finish([&] { ++completed; });
    advance(50);
  }
  EXPECT_EQ(completed, 0);
  advance(kFade);
  EXPECT_EQ(completed, 1);
  EXPECT_TRUE(isOnTop<PopupPause>());
  upper->finish();  // somebody still holds it
  advance(kFade);
  EXPECT_TRUE(isOnTop<PopupPause>());

  open<PopupConfirmation>();
  lower->finish();  // from beneath
  advance(kFade);
  EXPECT_TRUE(isOnTop<PopupConfirmation>());
  EXPECT_EQ(stack->peekContent(2), nullptr);
}

TEST_F(ContentStackTest, ScreenIsLockedUntilTheLastFadeHasEnded) {
  const auto isLocked = [this] { return !app().touches.objectsAt({5, 5}).empty() && stack->numChildren() > 2; };
  stack->push<PopupPause>();
  EXPECT_TRUE(isLocked());
  advance(300);
  stack->push<PopupConfirmation>();
  advance(300);
  EXPECT_TRUE(isLocked());
  advance(300);
  EXPECT_FALSE(isLocked());

  stack->peekContent()->finish();
  EXPECT_TRUE(isLocked());
  advance(100);
  stack->popAllContents();
  EXPECT_FALSE(isLocked());
  EXPECT_TRUE(stack->isEmpty());

  stack->push<PopupPause>();
  advance(100);
  killAndStart();
  EXPECT_FALSE(isLocked());
}

// A purchase that is answered late takes the popup away from under the finger.
TEST_F(ContentStackTest, FingerThatIsDownPressesNothingOnceAFadeHasBegun) {
  listenTo(kResumeNotification);
  open<PopupPause>();
  const Point button = placeToTouch("btResume");
  app().touches.feed(TouchPhase::kBegan, button);
  stack->push<PopupConfirmation>();
  app().touches.feed(TouchPhase::kEnded, button);
  advance(kFade);
  EXPECT_THAT(heard, testing::IsEmpty());
  EXPECT_TRUE(isOnTop<PopupConfirmation>());
  tap("btClose");
  tap("btResume");
  EXPECT_EQ(heard.size(), 1u);
}

TEST_F(ContentStackTest, WhatIsPushedWhileItIsEmptiedGoesToo) {
  struct Stubborn : Popup {
    struct Params {};
    explicit Stubborn(ContentStack& host, Params = {}) : Popup(host) {}
    void onStop() override { stack.push<PopupPause>(); }
  };
  open<Stubborn>();
  stack->popAllContents();
  EXPECT_TRUE(stack->isEmpty());
  advance(kFade);
  open<PopupPause>();
  stack->gameObject_stop();
  EXPECT_TRUE(stack->isEmpty());
}

TEST_F(ContentStackTest, FindsPopupsByNameAndStandsInForUnknownOnes) {
  stack->push("Screens.Popups.PopupOutOfMoves", Value(PopupOutOfMovesParams{.continueCount = 2}));
  advance(kFade);
  EXPECT_TRUE(isOnTop<PopupOutOfMoves>());
  stack->push("Screens.Popups.PopupOfNothing");
  advance(kFade);
  EXPECT_TRUE(isOnTop<DefaultContent>());
  tap("btGiveUp");  // through it
  EXPECT_TRUE(isOnTop<DefaultContent>());
  stack->popContent();
  EXPECT_TRUE(stack->isEmpty());
  takePrinted();
  stack->popContent();
  EXPECT_THAT(takePrinted(), HasSubstr("attempting to popContent an empty contentStack"));
}

}  // namespace
