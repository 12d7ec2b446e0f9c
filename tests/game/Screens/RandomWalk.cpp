#include <gmock/gmock.h>

#include <numeric>
#include <typeinfo>
#include <utility>

#include "Audio.h"
#include "Clock.h"
#include "Constants.h"
#include "Keys.h"
#include "NativeInterface.h"
#include "PlayedLevel.h"
#include "QVAudio.h"
#include "QVContentScreening.h"
#include "QVCredits.h"
#include "QVRating.h"
#include "QVSettings.h"
#include "QVShop.h"
#include "Random.h"
#include "TouchablePlace.h"
#include "Touches.h"

namespace {

constexpr TouchId kSecondFinger = 2, kLastFinger = 4;
constexpr int kLevels = 12;  // that are open: some sell boosts
constexpr int kBoostPrice = 500, kMovesPrices[] = {1500, 2000, 2500};

/// Somebody who touches all that there is, in any order and at any moment, and keeps the player's books meanwhile.
class RandomWalk : public PlayedLevel {
 protected:
  void begin() {
    // Others: --gtest_random_seed=N, or with --gtest_repeat=100 a hundred from there on
    static auto next = static_cast<std::uint64_t>(GTEST_FLAG_GET(random_seed));
    seed = next++;
    dice.seed(seed);
    app().random.fix(seed);
    listen();
    owed = allCoins();
  }

  void walk(int steps) {
    for (int i = 0; i < steps && !HasFailure(); ++i) {
      const Deed& deed = pick();
      trail.push_back(deed.name);
      (this->*deed.act)();
      startAgainIfLeft();
      advance(dice.whole(0, 3) == 0 ? 50.0 * static_cast<double>(dice.whole(1, 14)) : 17);
      payForBoosts();
    }
  }

  /// When nobody does anything, everything comes to rest: nothing is locked, half gone, or paid for nothing.
  void expectRest() {
    while (app().native.alert()) app().native.answerAlert(0), advance(500);
    startAgainIfLeft();
    app().resume();
    for (TouchId finger = 1; finger <= kLastFinger; ++finger) app().touches.feed(TouchPhase::kCancelled, {}, finger);
    advance(11000, 50);  // the store takes ten seconds to restore purchases
    while (app().native.alert()) app().native.answerAlert(0), advance(500);
    for (int i = 0; i < 5 && isAsked(); ++i) app().keys.press("back"), advance(1500, 50);
    EXPECT_FALSE(isAsked());
    for (int i = 0; i < 60 && !isWinCounted(); ++i) advance(1000, 50);
    advance(9000, 50);  // and its music has been heard
    EXPECT_EQ(countSounds(), QVAudio->getEnableBgm() ? 1 : 0) << "the music of the screen, and nothing else";
    payForBoosts();
    EXPECT_FALSE(app().scenes.isChanging());
    EXPECT_FALSE(app().native.isActivityIndicatorShown());
    EXPECT_THAT(app().stage.describe(), Not(testing::HasSubstr("touch locker")));
    EXPECT_THAT(printed, Not(testing::HasSubstr("rror")));
    EXPECT_TRUE(canGoOn());
    if (const auto* const stack = find<ContentStack>()) expectWhole(*stack);
    EXPECT_EQ(allCoins(), owed);
    EXPECT_GE(QVCredits->getCredits(kCreditGifts), 0);
    if (HasFailure()) {
      std::string deeds;
      for (const std::string& deed : trail) deeds += deed + ", ";
      ADD_FAILURE() << "walk " << seed << ", after " << deeds << "\n" << app().stage.describe();
    }
    printed.clear();
    trail.clear();
  }

 private:
  struct Deed {
    const char* name;
    int chance;
    void (RandomWalk::*act)();
  };
  const Deed& pick() {
    static constexpr Deed kDeeds[] = {
        {"button", 40, &RandomWalk::pressButton},
        {"button twice", 12, &RandomWalk::pressTwice},
        {"place", 10, &RandomWalk::touchPlace},
        {"hold", 6, &RandomWalk::hold},
        {"let go", 6, &RandomWalk::lift},
        {"back key", 5, &RandomWalk::pressBack},
        {"leave and return", 4, &RandomWalk::leaveAndReturn},
        {"answer", 12, &RandomWalk::answer},
        {"chains", 25, &RandomWalk::drawChains},
        {"last move", 2, &RandomWalk::leaveOneMove},
        {"kill", 1, &RandomWalk::kill},
        {"fingers", 15, &RandomWalk::useFingers},
        {"question", 2, &RandomWalk::ask},
        {"clock", 1, &RandomWalk::changeClock},
    };
    constexpr int kAll = std::accumulate(std::begin(kDeeds), std::end(kDeeds), 0,
                                         [](int sum, const Deed& deed) { return sum + deed.chance; });
    const auto* deed = std::begin(kDeeds);
    for (std::int64_t rest = dice.whole(1, kAll) - deed->chance; rest > 0; rest -= deed->chance) ++deed;
    return *deed;
  }

  // --- deeds ---
  Point somePlace() { return {static_cast<double>(dice.whole(0, 320)), static_cast<double>(dice.whole(0, 480))}; }
  /// Of any button, mostly of one that can be pressed.
  Point someButton() {
    const std::vector<std::string> buttons = namesOnStage("bt");
    for (int tries = 0; tries < 5 && !buttons.empty(); ++tries) {
      const std::string& id = buttons[static_cast<std::size_t>(dice.whole(1, std::ssize(buttons)) - 1)];
      try {
        const Point place = placeToTouch(id);
        trail.back() += " " + id;
        return place;
      } catch (const Error&) {  // it is covered
      }
    }
    return somePlace();
  }
  void tap(Point place, TouchId finger = 1) {
    app().touches.feed(TouchPhase::kBegan, place, finger);
    if (dice.whole(0, 3) == 0) advance(50);
    app().touches.feed(TouchPhase::kEnded, place, finger);
  }
  void pressButton() { tap(someButton()); }
  void pressTwice() {
    const Point place = someButton();
    tap(place);
    advance(50.0 * static_cast<double>(dice.whole(0, 12)));
    tap(place);
  }
  void touchPlace() { tap(somePlace()); }
  void hold() { app().touches.feed(TouchPhase::kBegan, heldPlace = someButton(), kSecondFinger); }
  void lift() { app().touches.feed(TouchPhase::kEnded, heldPlace, kSecondFinger); }
  /// All at once, each anywhere.
  void useFingers() {
    constexpr TouchPhase kPhases[] = {TouchPhase::kBegan, TouchPhase::kMoved, TouchPhase::kEnded};
    for (std::int64_t rest = dice.whole(2, 8); rest > 0; --rest) {
      const Point place = dice.whole(0, 1) == 0 ? somePlace() : someButton();
      app().touches.feed(kPhases[dice.whole(0, 2)], place, dice.whole(1, kLastFinger));
    }
  }
  void pressBack() { app().keys.press("back"); }
  void leaveAndReturn() {
    app().suspend();
    advance(1000);
    app().resume();
  }
  void answer() {
    if (app().native.alert()) app().native.answerAlert(static_cast<int>(dice.whole(0, 2)));
  }
  /// What comes from afar does so at any moment.
  void ask() {
    if (!isAsked()) QVRating->contentStack->pushContentAndStart<QVContentScreening>();
  }
  static bool isAsked() { return !QVRating->contentStack->isEmpty(); }
  void changeClock() { app().clock.moveWall(3600.0 * static_cast<double>(dice.whole(-100, 100))); }
  void drawChains() {
    for (std::int64_t rest = dice.whole(1, 12); rest > 0; --rest) {
      Grid* const board = find<Grid>();
      if (!board || !find<ContentStack>()->isEmpty() || find<Game>()->isOver() || board->outOfMoves()) return;
      makeMove();
    }
  }
  void leaveOneMove() {
    if (Grid* const board = find<Grid>(); board && board->movesLeft > 1) board->movesLeft = 1;
  }
  void kill() {
    payForBoosts();
    const bool isWhole = isWinCounted();
    killAndStart();
    app().random.fix(1);
    listen();
    if (!isWhole) owed = allCoins();
  }

  /// Whoever quits the game comes back.
  void startAgainIfLeft() {
    if (!app().isExitRequested()) return;
    payForBoosts();
    const bool isWhole = isWinCounted();
    startAgain();
    app().random.fix(1);
    listen();
    if (!isWhole) owed = allCoins();
  }

  // --- books ---
  static std::int64_t coins() { return QVCredits->getCredits(kCreditCoins); }
  /// With those that come back when the boosts they were paid for are not played.
  static std::int64_t allCoins() { return coins() + QVCredits->getCredits("kCreditPaidForBoosts"); }

  void listen() {
    for (int level = 1; level <= kLevels; ++level) {  // all are soon won
      GameLevelsManager->getLevelForIndex(level)->type = GoalKind::kGoalScore;
      GameLevelsManager->getLevelForIndex(level)->goalParams.score = 1000;
    }
    QVNotification->register_(kNotificationDidBuy, [this](const Ref<Product>& product) {
      owed += product->purchasedCreditsOfType(kCreditCoins) - product->chargedCreditsOfType(kCreditCoins);
    });
    QVNotification->register_(kOutOfMovesNotification, [this](int count) { offers = std::min(count, 3); });
    QVNotification->register_(kMoreMovesNotification, [this](int) { owed -= kMovesPrices[offers - 1]; });
    QVNotification->register_(kGameOverNotification, [this](const GameOver& result) {
      if (result.completed) owed += result.coins.value_or(0);
    });
  }
  void payForBoosts() {
    Game* const game = find<Game>();
    if (!game || knownGame == game) return;
    knownGame = Weak<Game>(game);
    for (const BoostType boost : {BoostType::kBoostType1, BoostType::kBoostType2, BoostType::kBoostType3}) {
      if (grid().params.boosts.has(boost)) owed -= kBoostPrice;
    }
  }
  /// Its coins come one by one while it is counted.
  static bool isWinCounted() {
    const auto* const game = find<Game>();
    return !game || !game->isOver() || !find<ContentStack>()->isEmpty();
  }

  static int countSounds() {
    int count = 0;
    for (int channel = 1; channel <= Audio::kChannels; ++channel) {
      count += app().audio.isPlaying(channel) || app().audio.isPaused(channel);
    }
    return count;
  }

  /// Pages of a tutorial have no buttons: a touch anywhere turns them.
  bool canGoOn() {
    for (int page = 0; page < 10 && !canPressButton(); ++page) {
      tap({160, 240});
      advance(700);
    }
    return canPressButton();
  }
  static bool canPressButton() {
    const std::vector<std::string> buttons = namesOnStage("bt");
    return std::ranges::any_of(buttons, [](const std::string& id) {
      try {
        placeToTouch(id);
        return true;
      } catch (const Error&) {
        return false;
      }
    });
  }
  /// The shop may lie there twice: the level that the mark comes to opens its popup over it.
  static void expectWhole(const ContentStack& stack) {
    std::string above;
    for (int i = 1; const Ref<Popup> popup = stack.peekContent(i); ++i) {
      const Popup& shown = *popup;
      EXPECT_TRUE(shown.isActive() && shown.isVisible && shown.alpha == 1) << typeid(shown).name();
      EXPECT_NE(std::exchange(above, typeid(shown).name()), typeid(shown).name());
    }
  }

  std::uint64_t seed = 0;
  Random dice;
  Point heldPlace;
  std::int64_t owed = 0;
  int offers = 1;  ///< of more moves in the play, as far as the price rises
  Weak<Game> knownGame;
  std::vector<std::string> trail;
};

TEST_F(RandomWalk, LeavesNothingLockedOrLostOrPaidTwice) {
  begin();
  for (int i = 0; i < 12 && !HasFailure(); ++i) {
    walk(60);
    expectRest();
  }
}

}  // namespace
