#include "QVContentBlockedVersion.h"

#include "ContentTest.h"
#include "FakeTags.h"
#include "NativeInterface.h"
#include "Places.h"
#include "StartedGame.h"

using testing::ElementsAre;

namespace {

struct QVContentBlockedVersionTest : ContentTest {
  QVContentBlockedVersionTest() {
    app().native.fakeAppStorePopup = [this](const AppStorePopup&) {
      told.push_back("store");
      return true;
    };
  }
  void open(QVContentBlockedVersionParams params) {
    params.callback = [this](const std::string& button) { told.push_back(button); };
    stack->pushContentAndStart<QVContentBlockedVersion>(params);
    advance(kAppearTime);
  }
  std::vector<std::string> told;
};

TEST_F(QVContentBlockedVersionTest, ClosesByEachButtonAndTheBackKey) {
  for (const auto& close : std::vector<std::function<void()>>{[] { tap("btLater"); }, [this] { pressBack(); }}) {
    open({.canClose = true});
    close();
    EXPECT_THAT(told, ElementsAre());
    advance(kAppearTime);
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("later"));
    EXPECT_TRUE(stack->isEmpty());
  }
  open({.canClose = true, .finishStack = true});
  tap("btConfirm");
  pressBack();  // too late
  advance(kAppearTime);
  EXPECT_THAT(told, ElementsAre("store", "update"));
  EXPECT_TRUE(stack->isDestroyed());
}

TEST_F(QVContentBlockedVersionTest, StaysWhereNothingElseIsLeft) {
  open({});
  EXPECT_FALSE(isShown("btLater"));
  for (int i = 0; i < 2; ++i) {
    tap("btConfirm");
    pressBack();
    advance(kAppearTime);
  }
  EXPECT_THAT(told, ElementsAre("store", "store"));
  EXPECT_EQ(stack->getAmountContents(), 1u);
}

/// The game as somebody finds it whose version the maker doesn't support any more.
struct OutdatedGame : StartedGame {
  void startWith(const Record& tags) {
    ApplicationSettings settings = testSettings();
    settings.facts = SystemFacts::ofMachine("iphone");  // with a loading screen
    restart(settings);
    fakeTags(tags);
    start();
  }
  static bool isInFront() {
    const auto* const front = dynamic_cast<QVContentStack*>(app().stage.child(app().stage.numChildren()));
    return front && !front->isEmpty();
  }
};

TEST_F(OutdatedGame, IsBlockedFromTheStartUntilLater) {
  startWith({{"MinimumVersionCode", 1'000'000}});
  advance(1000);
  EXPECT_TRUE(isInFront());
  EXPECT_EQ(screen(), "");
  advance(6000);
  EXPECT_EQ(screen(), homeScreenScriptFile);
  EXPECT_TRUE(isInFront());
  EXPECT_THROW(placeToTouch("btPlay"), Error);
  app().stage.insert(make<Group>());
  advance(200);
  EXPECT_TRUE(isInFront());
  play("tap btLater\nwait 1000\ntap btPlay\nwait 2000\n");
  EXPECT_EQ(screen(), gameScreenScriptFile);  // a new player begins with the first level
}

TEST_F(OutdatedGame, NothingGetsPastABlockThatStays) {
  startWith({{"MinimumVersionCode", 1'000'000}, {"VersionBlockerPopupDoesntClose", true}});
  advance(7000);
  play("key back\nwait 1000\ntap btConfirm\nwait 1000\ntap 160 300\nwait 1000\n");
  EXPECT_EQ(screen(), homeScreenScriptFile);
  EXPECT_EQ(app().native.alert(), nullptr);
  EXPECT_TRUE(isInFront());
}

}  // namespace
