#include "QVPopUp.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "Shapes.h"
#include "TestApplication.h"
#include "Touches.h"

using testing::HasSubstr;

namespace {

struct QVPopUpTest : TestApplication {
  QVPopUpTest() {
    addLibraryModules();
    app().modules.add("test.Card", [this] {
      return Value(PopUpModule{.make = [this](const Value& params) -> Ref<DisplayObject> {
                                 const auto card = make<Rect>(params.get(160.0), 240, 50, 50);
                                 shown = Weak<DisplayObject>(card.get());
                                 return card;
                               },
                               .clean = [this] { ++cleaned; }});
    });
    app().modules.add("test.Nothing", [] {
      return Value(PopUpModule{.make = [](const Value&) -> Ref<DisplayObject> { return nullptr; }});
    });
    app().events.addListener("touch", [this] { ++touchesBeneath; });
  }
  /// Whether what lies beneath can be touched.
  bool isOpenBeneath() {
    touchesBeneath = 0;
    app().touches.feed(TouchPhase::kBegan, {5, 5});
    app().touches.feed(TouchPhase::kEnded, {5, 5});
    return touchesBeneath > 0;
  }

  Weak<DisplayObject> shown;
  int cleaned = 0, touchesBeneath = 0;
};

TEST_F(QVPopUpTest, CoversTheScreenUntilItIsClosed) {
  EXPECT_TRUE(isOpenBeneath());
  QVPopUp->openPopUp("test.Card", 100);
  EXPECT_TRUE(shown->isOnStage());
  EXPECT_EQ(shown->x, 100);
  EXPECT_FALSE(isOpenBeneath());
  bool hasRun = false;
  QVPopUp->closePopUp([&] { hasRun = cleaned == 1 && shown->isDestroyed(); });
  EXPECT_TRUE(hasRun);
  EXPECT_TRUE(isOpenBeneath());
}

TEST_F(QVPopUpTest, ASecondOneClosesTheFirst) {
  QVPopUp->openPopUp("test.Card");
  const Weak<DisplayObject> first = shown;
  QVPopUp->openPopUp("test.Card");
  EXPECT_FALSE(first);
  EXPECT_EQ(cleaned, 1);
  EXPECT_TRUE(shown->isOnStage());
  QVPopUp->closePopUp();
  EXPECT_TRUE(isOpenBeneath());
}

TEST_F(QVPopUpTest, ThoseThatOpenAnotherAtTheirEndLeaveNoCover) {
  int left = 3;
  app().modules.add("test.Chain", [&left] {
    return Value(PopUpModule{.make = [](const Value&) -> Ref<DisplayObject> { return make<Rect>(160, 240, 50, 50); },
                             .clean =
                                 [&left] {
                                   if (left-- > 0) QVPopUp->openPopUp("test.Chain");
                                 }});
  });
  QVPopUp->openPopUp("test.Chain");
  QVPopUp->openPopUp("test.Card");
  for (int i = 0; i < 5; ++i) QVPopUp->closePopUp();
  EXPECT_TRUE(isOpenBeneath());
}

TEST_F(QVPopUpTest, NothingStaysWhereNoneIsMade) {
  for (const std::string name : {"test.Nothing", "test.Missing"}) {
    QVPopUp->openPopUp(name);
    EXPECT_THAT(takePrinted(), HasSubstr("Module " + name + " must return a table object"));
    EXPECT_TRUE(isOpenBeneath());
  }
}

TEST_F(QVPopUpTest, AFingerOnTheCoverMayBeTakenAwayAtTheEnd) {
  app().modules.add("test.Last", [] {
    return Value(PopUpModule{.make = [](const Value&) -> Ref<DisplayObject> { return make<Rect>(160, 240, 50, 50); },
                             .clean = [] { app().touches.cancelAll(); }});
  });
  QVPopUp->openPopUp("test.Last");
  app().touches.feed(TouchPhase::kBegan, {5, 5});
  QVPopUp->closePopUp();
  EXPECT_TRUE(isOpenBeneath());
}

TEST_F(QVPopUpTest, TheCoverLeavesWithAPopUpThatWasTakenAway) {
  QVPopUp->openPopUp("test.Card");
  shown->destroy();
  isOpenBeneath();
  EXPECT_TRUE(isOpenBeneath());
}

}  // namespace
