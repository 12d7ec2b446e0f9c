#include "CoverWatch.h"

#include "TestApplication.h"
#include "Touches.h"

class CoverWatchTest : public TestApplication {
 protected:
  void touch() {
    app().touches.feed(TouchPhase::kBegan, {10, 10});
    app().touches.feed(TouchPhase::kEnded, {10, 10});
  }

  const Ref<CoverWatch> watch = make<CoverWatch>();
  int gone = 0;
};

TEST_F(CoverWatchTest, ATouchLongAfterwardsTellsThatTheCoverHasGone) {
  watch->start([this] { ++gone; });
  advance(CoverWatch::kPatience - 100);
  touch();
  EXPECT_EQ(gone, 0);
  advance(200);
  touch();
  touch();
  EXPECT_EQ(gone, 1);
}

TEST_F(CoverWatchTest, WhoComesBackFromAnotherProgramIsGivenAMoment) {
  watch->start([this] { ++gone; });
  app().suspend();
  advance(2 * CoverWatch::kPatience);
  app().resume();
  touch();
  EXPECT_EQ(gone, 0) << "the answer comes after the return";
  advance(CoverWatch::kMomentAfterReturn);
  touch();
  EXPECT_EQ(gone, 1);
}
