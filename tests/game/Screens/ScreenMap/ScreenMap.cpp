#include "ScreenMap.h"

#include <gmock/gmock.h>

#include "Background.h"
#include "Constants.h"
#include "FakeSocialNetwork.h"
#include "GameLevels.h"
#include "Map.h"
#include "Patterns.h"
#include "PictureComparison.h"
#include "Places.h"
#include "PlayedLevel.h"
#include "PopupBoosts.h"
#include "PopupCoinsShop.h"
#include "PopupGameOverWin.h"
#include "PopupGate.h"
#include "QVAds.h"
#include "QVBackKeyListeners.h"
#include "QVCredits.h"
#include "QVShop.h"
#include "Screen.h"
#include "Touches.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ScreenMapTest : public PlayedLevel {
 protected:
  ScreenMapTest() { QVSettings->write("firstPlay", false); }

  void startOn(double width, double height) {
    ApplicationSettings settings = testSettings();
    settings.facts->windowWidth = width;
    settings.facts->windowHeight = height;
    restart(std::move(settings));
    start();
  }
  void openMap(bool shouldAnimate = false) {
    app().scenes.gotoScene(mapScreenScriptFile,
                           {.time = 0, .params = Value(MapSceneParams{.shouldAnimate = shouldAnimate})});
    advance(100);
  }
  static Point mark() { return find<PlayerMark>()->localToContent({0, 0}); }
  static std::string tree() { return app().stage.describe(); }
  static int currentLevel() { return GameLevelsManager->getLevel()->index; }
  /// Where its level's button lies behind it.
  void touchGate() {
    const Point gate = find<Gate>()->localToContent({0, -20});
    play("tap " + numberText(gate.x) + " " + numberText(gate.y) + "\n");
  }
  /// The network may answer when it likes.
  Ref<FakeNetwork> askToShareForGate() {
    const auto network = make<FakeNetwork>();
    QVFB.bind(network);
    reach(23);
    openMap();
    touchGate();
    play("wait 600\ntap btShop#1\ntap btClose\nwait 600\n");
    return network;
  }
  /// Where a finger may scroll.
  void drag(double fromY, double toY) {
    play("press 3 " + numberText(fromY) + "\nwait 20\nmove 3 " + numberText((fromY + toY) / 2) + "\nwait 20\nmove 3 " +
         numberText(toY) + "\nwait 400\nrelease\n");
  }
};

TEST_F(ScreenMapTest, OpensAtThePlayersLevel) {
  for (const double frame : {0.5, 1000 / 120.0, 1000 / 60.0, 300.0}) {
    for (const int level : {1, 10, 23, 45, 61, 75}) {
      reach(level);
      app().scenes.gotoScene(mapScreenScriptFile, {.time = 0});
      advance(std::max(20.0, 6 * frame), frame);
      const std::string where = "level " + std::to_string(level) + ", frames of " + numberText(frame);
      EXPECT_TRUE((Bounds{20, 40, 300, 460}.contains(mark()))) << where;
      EXPECT_THAT(tree(), testing::HasSubstr("btLevel" + std::to_string(level) + "\"")) << where;
    }
  }
}

TEST_F(ScreenMapTest, AWinLeadsOnToTheNextLevel) {
  QVSettings->write("firstPlay", true);
  play("tap btPlay\nwait 2600\ntap 160 240\nwait 600\n");
  playUntil<PopupGameOverWin>();
  ASSERT_TRUE(isOpen<PopupGameOverWin>());
  play("wait 4000\ntap btNext\nwait 900\n");
  ASSERT_EQ(screen(), mapScreenScriptFile);
  const Point before = mark();
  advance(2300);
  EXPECT_FALSE(isOpen<PopupBoosts>());
  advance(1500);
  EXPECT_NEAR(mark().x - before.x, 75, 0.1);
  EXPECT_NEAR(mark().y - before.y, -39, 0.1);
  ASSERT_TRUE(isOpen<PopupBoosts>());
  EXPECT_EQ(currentLevel(), 2);
}

TEST_F(ScreenMapTest, TheNextLevelOpensOverAShopThatIsOpen) {
  reach(5);
  openMap(true);
  play("tap btCoins\nwait 6000\n");
  EXPECT_TRUE(isOpen<PopupBoosts>());
  EXPECT_EQ(currentLevel(), 5);
  play("tap btClose\nwait 1000\n");
  EXPECT_TRUE(isOpen<PopupCoinsShop>());
}

TEST_F(ScreenMapTest, LevelsOpenWhenTheyAreUnlocked) {
  reach(7);
  openMap();
  play("tap btLevel8\nwait 600\n");
  EXPECT_FALSE(isOpen<PopupBoosts>());
  play("tap btLevel5\nwait 600\n");
  ASSERT_TRUE(isOpen<PopupBoosts>());
  EXPECT_EQ(currentLevel(), 5);
  EXPECT_EQ(QVSettings->read(kCurrentColorTheme, ""), "blue");
}

TEST_F(ScreenMapTest, AFingerThatMovesOnALevelScrolls) {
  reach(15);
  openMap();
  const Point before = mark();
  const auto finger = [&](TouchPhase phase, double distance) {  // from the button that the mark stands on
    advance(20);
    app().touches.feed(phase, {before.x, before.y + distance});
  };
  finger(TouchPhase::kBegan, 0);
  finger(TouchPhase::kMoved, 11);
  EXPECT_EQ(mark(), before);
  finger(TouchPhase::kMoved, 15);
  finger(TouchPhase::kMoved, 75);
  EXPECT_EQ(mark().y, before.y + 60);
  advance(400);
  finger(TouchPhase::kEnded, 75);
  advance(600);
  EXPECT_FALSE(isOpen<PopupBoosts>());
}

TEST_F(ScreenMapTest, AThrownMapIsNeverEmpty) {
  reach(75);
  openMap();
  const Bounds seen = app().screen.visibleBounds();
  const auto isCovered = [&](double y) {
    const Group& grid = *find<MapScreen>()->parent();
    for (std::size_t i = 1; i <= grid.numChildren(); ++i) {
      const double middle = grid.child(i)->localToContent({0, 0}).y;
      if (std::abs(y - middle) <= 252) return true;
    }
    return false;
  };
  const auto isInOrder = [] {
    const Group& grid = *find<MapScreen>()->parent();
    std::size_t i = 2;
    while (i <= grid.numChildren() && grid.child(i - 1)->y < grid.child(i)->y) ++i;
    return i > grid.numChildren();
  };
  for (int i = 0; i < 24; ++i) {
    const bool isUp = i < 12;
    play(isUp ? "press 3 400\nwait 16\nmove 3 300\nwait 16\nmove 3 60\nrelease\n"
              : "press 3 60\nwait 16\nmove 3 150\nwait 16\nmove 3 400\nrelease\n");
    for (int frame = 0; frame < 30; ++frame) {
      advance(1000 / 60.0);
      ASSERT_TRUE(isCovered(seen.yMin) && isCovered(seen.yMax));
      ASSERT_TRUE(isInOrder()) << "a map screen cuts off what grows at the edge of the next one";
      ASSERT_LE(find<MapScreen>()->parent()->numChildren(), 6u);
    }
    if (i == 11) {
      EXPECT_THAT(tree(), testing::HasSubstr("btLevel1\"")) << "the other end";
    }
  }
  EXPECT_THAT(tree(), testing::HasSubstr("btLevel75\""));
}

TEST_F(ScreenMapTest, ReachesFromEdgeToEdgeOnAnUnfoldedPhone) {
  startOn(900, 1080);
  openMap();
  const Bounds land = find<Background>()->contentBounds(), seen = app().screen.visibleBounds();
  EXPECT_LE(land.xMin, seen.xMin);
  EXPECT_GE(land.xMax, seen.xMax);
}

// Wherever a finger leaves them, no row of pixels is brighter or darker than both its neighbours.
TEST_F(ScreenMapTest, LandsMeetWithoutALine) {
  startOn(768, 1024);
  reach(12);
  openMap();
  constexpr double kPixel = 480 / 1024.0, kUpper = 60, kLower = 400;
  std::vector<Point> column;
  for (double y = kUpper; y < kLower; y += kPixel) column.push_back({screenRight - 6, y});
  double finger = 100;
  app().touches.feed(TouchPhase::kBegan, {3, finger});
  for (int i = 0; i < 12; ++i) {
    app().touches.feed(TouchPhase::kMoved, {3, finger += 2.37});
    advance(20);
    const std::vector<Colour> colours = coloursAt(column);
    for (std::size_t row = 1; row + 1 < colours.size(); ++row) {
      const double above = colours[row - 1].g, below = colours[row + 1].g;
      if (std::abs(above - below) > 0.02) continue;
      ASSERT_NEAR(colours[row].g, above, 0.08) << "at " << column[row].y << ", step " << i;
    }
  }
}

// --- gates -----------------------------------------------------------------------------------------------------------

TEST_F(ScreenMapTest, AGateOpensForCoinsAndForAShare) {
  const auto network = make<FakeNetwork>();
  QVFB.bind(network);
  for (const int level : {23, 42}) {
    reach(level);
    QVCredits->setCredits(kCreditCoins, 1000);
    openMap(true);
    advance(3500);
    ASSERT_TRUE(isOpen<PopupGate>()) << "the mark came to the gate";
    advance(600);
    if (level == 23) {
      play("tap btShop#2\n");
    } else {
      play("tap btShop#1\n");
      network->answer(0, true);
    }
    advance(3500);
    EXPECT_TRUE(find<ContentStack>()->isEmpty()) << "the monster goes first";
    advance(2000);
    ASSERT_TRUE(isOpen<PopupBoosts>());
    EXPECT_EQ(currentLevel(), level);
    EXPECT_EQ(find<ContentStack>()->peekContent(2), nullptr);
    play("wait 600\ntap btClose\nwait 600\ntap btLevel" + std::to_string(level) + "\nwait 600\n");
    EXPECT_TRUE(isOpen<PopupBoosts>()) << "nothing hides its button any more";
    openMap();
    EXPECT_EQ(find<Gate>(), nullptr);
  }
}

TEST_F(ScreenMapTest, AGateHidesItsLevelAndCanBeTouchedOnlyWhenThePlayerHasReachedIt) {
  reach(22);
  openMap();
  const Point gate = find<Gate>()->localToContent({0, 0});
  const auto touchCorner = "tap " + numberText(gate.x - 80) + " " + numberText(gate.y - 64) + "\nwait 600\n";
  play(touchCorner);
  EXPECT_TRUE(find<ContentStack>()->isEmpty());
  reach(23);
  openMap();
  const Point reached = find<Gate>()->localToContent({0, 0});
  play("tap " + numberText(reached.x - 80) + " " + numberText(reached.y - 64) + "\nwait 600\n");
  EXPECT_TRUE(isOpen<PopupGate>());
  EXPECT_EQ(find<ContentStack>()->peekContent(2), nullptr);
}

TEST_F(ScreenMapTest, ALevelThatIsChosenWhileTheMonsterGoesStaysChosen) {
  reach(23);
  openMap();
  find<Gate>()->unlockGate();
  play("wait 1000\ntap btLevel22\nwait 6000\n");
  ASSERT_TRUE(isOpen<PopupBoosts>());
  EXPECT_EQ(currentLevel(), 22);
  play("tap btClose\nwait 600\n");
  EXPECT_TRUE(find<ContentStack>()->isEmpty());
}

TEST_F(ScreenMapTest, AFingerLetsGoOfTheMapBeforeTheMarkSetsOff) {
  reach(23);
  openMap();
  find<Gate>()->unlockGate();
  advance(3350);
  const Point before = mark(), level = placeToTouch("btLevel22");
  app().touches.feed(TouchPhase::kBegan, level);
  advance(100);
  for (const double distance : {20, 60}) app().touches.feed(TouchPhase::kMoved, {level.x, level.y + distance});
  EXPECT_EQ(mark(), before);
}

TEST_F(ScreenMapTest, AFingerStaysOnTheButtonsAboveTheMapWhenTheMarkSetsOff) {
  reach(23);
  openMap();
  find<Gate>()->unlockGate();
  advance(3350);
  play("press btCoins\nwait 100\nrelease\nwait 700\n");
  EXPECT_TRUE(isOpen<PopupCoinsShop>());
}

TEST_F(ScreenMapTest, AShareThatIsAnsweredWhenTheGateIsOutOfSightLeavesTheMapUsable) {
  const Ref<FakeNetwork> network = askToShareForGate();
  for (int i = 0; i < 6; ++i) drag(60, 400);
  network->answer(0, true);
  advance(6000);
  for (int i = 0; i < 6; ++i) drag(400, 60);
  play("wait 600\ntap btLevel23\nwait 600\n");
  EXPECT_TRUE(isOpen<PopupBoosts>());
}

TEST_F(ScreenMapTest, AShareThatIsAnsweredOnTheNextMapHasOpenedTheGateThere) {
  const Ref<FakeNetwork> network = askToShareForGate();
  openMap();
  network->answer(0, true);
  touchGate();
  advance(1000);
  touchGate();
  EXPECT_TRUE(find<ContentStack>()->isEmpty()) << "the monster goes first";
  advance(5000);
  EXPECT_TRUE(isOpen<PopupBoosts>());
}

// --- around the map --------------------------------------------------------------------------------------------------

TEST_F(ScreenMapTest, TheBackKeyClosesPopupsBeforeItLeadsHome) {
  reach(5);
  openMap(true);
  play("tap btCoins\nwait 600\nkey back\nwait 600\n");
  EXPECT_EQ(screen(), mapScreenScriptFile);
  EXPECT_FALSE(isOpen<PopupCoinsShop>());
  play("key back\nwait 600\n");
  EXPECT_EQ(screen(), homeScreenScriptFile);
  advance(6000);
  openMap(true);
  play("wait 500\ntap btHome\nwait 6000\n");
  EXPECT_EQ(screen(), homeScreenScriptFile) << "the advance ended with the map";
}

TEST_F(ScreenMapTest, AnAdvertKeepsTheBackKeyWhateverOpensBeneathIt) {
  app().scenes.gotoScene(mapScreenScriptFile, {.time = 800});
  advance(400);
  const auto advert = make<Group>();
  int presses = 0;
  QVBackKeyListeners->insertBackKeyListener(*advert, [&] { ++presses; });
  play("wait 500\nkey back\ntap btCoins\nwait 600\nkey back\nwait 600\n");
  EXPECT_EQ(presses, 2);
  EXPECT_TRUE(isOpen<PopupCoinsShop>());
}

struct FakeAdverts final : Adverts {
  bool showInterstitialIfNoCredits(const std::string& place) override { return shown.push_back(place), true; }
  void ignorePendingInterstitial() override { shown.push_back("ignored"); }
  std::vector<std::string> shown;
};

TEST_F(ScreenMapTest, AnAdvertIsAskedForFromLevelSevenOn) {
  const auto adverts = make<FakeAdverts>();
  openMap();
  QVAds.bind(adverts);
  reach(6);
  openMap(true);
  EXPECT_THAT(adverts->shown, IsEmpty());
  reach(7);
  openMap(true);
  EXPECT_THAT(adverts->shown, ElementsAre("MapScreen"));
  advance(4000);
  EXPECT_THAT(adverts->shown, ElementsAre("MapScreen", "ignored"));
}

TEST_F(ScreenMapTest, WhoeverHasPaidSeesNoButtonAgainstAdverts) {
  openMap();
  EXPECT_THAT(tree(), testing::HasSubstr("btRemoveAds"));
  const Ref<Product> noAds = QVProductManager->getProduct(kProductRemoveAds);
  QVProductManager->buyProduct(*noAds, true);
  QVNotification->notify(kNotificationDidBuy, noAds);
  EXPECT_THAT(tree(), testing::Not(testing::HasSubstr("btRemoveAds")));
  openMap();
  EXPECT_THAT(tree(), testing::Not(testing::HasSubstr("btRemoveAds")));
}

TEST_F(ScreenMapTest, EveryLevelHasItsPlace) {
  int index = Patterns::layerCount() + 1;
  for (const int level : {1, 11, 20, 29, 39, 48, 58, 67}) {
    --index;
    EXPECT_EQ(Patterns::startLevel(index), level);
    EXPECT_EQ(Patterns::getMapScreenByLevel(level), index);
    EXPECT_EQ(Patterns::getMapScreenByLevel(level - 1), level == 1 ? 0 : index + 1);
  }
}

TEST_F(ScreenMapTest, GrowsWithTheLevels) {
  GameLevels->push_back(GameLevels->back());
  GameLevelsManager.bind(make<QVGameLevelsManager<LevelRecord>>(*GameLevels));
  const int last = static_cast<int>(GameLevels->size());
  reach(last);
  openMap(true);
  advance(6000, 50);
  EXPECT_TRUE(isOpen<PopupBoosts>()) << "the mark has come to it";
  EXPECT_EQ(currentLevel(), last);
  openMap(true);  // past a screen without levels
  advance(6000);
  EXPECT_TRUE(isOpen<PopupBoosts>());
}

}  // namespace
