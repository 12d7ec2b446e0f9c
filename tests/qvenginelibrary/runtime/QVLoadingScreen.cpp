#include "QVLoadingScreen.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "QVScreenDimensions.h"
#include "Scenes.h"
#include "TestApplication.h"

namespace {

constexpr char kHome[] = "Screens.Home";

struct HomeScene : Scene {
  void enter(const Value& given) override { params = given; }
  Value params;
};

class QVLoadingScreenTest : public TestApplication {
 protected:
  void restartAs(const char* machine) {
    ApplicationSettings settings = testSettings();
    if (machine) settings.facts = SystemFacts::ofMachine(machine);
    restart(std::move(settings));
    addLibraryModules();
    app().modules.add(kHome, [] { return Value(make<HomeScene>()); });
  }
  bool isShown() const { return app().stage.numChildren() > 1; }
  bool hasEntered() const { return app().scenes.currentName() == kHome; }
};

TEST_F(QVLoadingScreenTest, EntersTheSceneWhenTheBarIsFull) {
  restartAs("iphone");
  QVLoadingScreen->gotoSceneWithLoading(kHome, {.loadTime = 2000, .sceneParams = "hello"});
  EXPECT_TRUE(app().modules.isLoaded(kHome));
  advance(1900);
  EXPECT_TRUE(isShown());
  EXPECT_FALSE(hasEntered());
  advance(200);
  EXPECT_FALSE(isShown());
  EXPECT_TRUE(hasEntered());
  EXPECT_EQ(static_cast<HomeScene&>(*app().scenes.current()).params, Value("hello"));
}

TEST_F(QVLoadingScreenTest, CoversTheScreen) {
  for (const char* machine : {"iphone", "ipad", "android", "android-tablet", "windowsphone"}) {
    restartAs(machine);
    QVLoadingScreen->showLoadingScreen({});
    const Bounds shown = app().stage.child(2)->contentBounds();
    EXPECT_LE(shown.xMin, screenLeft + 1e-9) << machine;
    EXPECT_LE(shown.yMin, screenTop + 1e-9) << machine;
    EXPECT_GE(shown.xMax, screenRight - 1e-9) << machine;
    EXPECT_GE(shown.yMax, screenBottom - 1e-9) << machine;
  }
}

TEST_F(QVLoadingScreenTest, IsNotShownOnADesktop) {
  restartAs(nullptr);
  QVLoadingScreen->gotoSceneWithLoading(kHome);
  EXPECT_FALSE(isShown());
  advance(20);
  EXPECT_TRUE(hasEntered());
}

TEST_F(QVLoadingScreenTest, ASceneThatIsMissingStopsNobody) {
  for (const char* machine : {"iphone", static_cast<const char*>(nullptr)}) {
    restartAs(machine);
    EXPECT_NO_THROW(QVLoadingScreen->gotoSceneWithLoading("Screens.None"));
    advance(6000);
    EXPECT_FALSE(isShown());
    EXPECT_THAT(takePrinted(), testing::HasSubstr("Screens.None"));
  }
}

TEST_F(QVLoadingScreenTest, HidingCancelsTheChange) {
  restartAs("android");
  QVLoadingScreen->hideLoadingScreen();
  QVLoadingScreen->gotoSceneWithLoading(kHome);
  advance(1000);
  QVLoadingScreen->hideLoadingScreen();
  advance(6000);
  EXPECT_FALSE(isShown());
  EXPECT_FALSE(hasEntered());
}

TEST_F(QVLoadingScreenTest, ASecondOneTakesThePlaceOfTheFirst) {
  restartAs("iphone");
  QVLoadingScreen->gotoSceneWithLoading(kHome, {.loadTime = 1000});
  QVLoadingScreen->showLoadingScreen({.loadTime = 500});
  EXPECT_EQ(app().stage.numChildren(), 2u);
  advance(5000);
  EXPECT_TRUE(isShown());  // it leads nowhere and stays until it is hidden
  QVLoadingScreen->hideLoadingScreen();
  EXPECT_FALSE(isShown());
}

TEST_F(QVLoadingScreenTest, OneThatCannotBeBuiltLeavesNothing) {
  restartAs("android");
  const auto fade = app().transitions.to.replace(
      [](DisplayObject&, const TransitionParams&) -> Ref<Transition> { throw Error("no transitions today"); });
  EXPECT_THROW(QVLoadingScreen->gotoSceneWithLoading(kHome), Error);
  EXPECT_FALSE(isShown());
  app().transitions.to.replace(fade);
  QVLoadingScreen->hideLoadingScreen();
  QVLoadingScreen->gotoSceneWithLoading(kHome, {.loadTime = 100});
  advance(200);
  EXPECT_TRUE(hasEntered());
}

}  // namespace
