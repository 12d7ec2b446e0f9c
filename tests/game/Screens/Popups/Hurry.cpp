#include <typeinfo>

#include "GiftsManager.h"
#include "Keys.h"
#include "Places.h"
#include "PopupBoosts.h"
#include "PopupCoinsOffer.h"
#include "PopupCoinsShop.h"
#include "PopupConfirmation.h"
#include "PopupGameOverFail.h"
#include "PopupGameOverWin.h"
#include "PopupHeartsOffer.h"
#include "PopupHeartsShop.h"
#include "PopupOutOfMoves.h"
#include "PopupPause.h"
#include "PopupTest.h"
#include "QVShop.h"
#include "TouchablePlace.h"
#include "Touches.h"

namespace {

/// A button whose press lets its popup go, or opens another one over it.
struct Press {
  const char* button;
  std::function<void(ContentStack&)> open;
};

template <class T>
std::function<void(ContentStack&)> opening(typename T::Params params = {}) {
  return [params](ContentStack& stack) { stack.push<T>(params); };
}

const Press kPresses[] = {
    {"btResume", opening<PopupPause>()},
    {"btMap", opening<PopupPause>({.hasLostLife = true})},
    {"btTutorial", opening<PopupPause>()},
    {"btClose", opening<PopupConfirmation>()},
    {"btContinue", opening<PopupOutOfMoves>()},
    {"btGiveUp", opening<PopupOutOfMoves>()},
    {"btCoins", opening<PopupOutOfMoves>()},
    {"btNext", opening<PopupGameOverWin>()},
    {"btRetry", opening<PopupGameOverWin>()},
    {"btRetry", opening<PopupGameOverFail>()},
    {"btClose", opening<PopupGameOverFail>()},
    {"btClose", opening<PopupCoinsOffer>()},
    {"btGet", opening<PopupHeartsOffer>()},
    {"btClose", opening<PopupHeartsOffer>()},
    {"btCoins", opening<PopupHeartsShop>()},
    {"btHearts", opening<PopupCoinsShop>()},
    {"btClose", opening<PopupBoosts>({.index = 1})},
    {"btHearts", opening<PopupBoosts>({.index = 1})},
};

struct Hurry : PopupTest {
  Hurry() {
    app().scenes.gotoScene(mapScreenScriptFile, {.time = 0});
    advance(500);
    stack = Ref<ContentStack>(findTopmost<ContentStack>(*app().stage.scenes));
    for (const auto& sent : {kResumeNotification, kGiveUpNotification, kRestartNotification}) listenTo(sent);
    listenTo(kMoreMovesNotification);
    listenTo(kExitGameNotification);
    listenTo(kNextLevelNotification);
  }

  void tapAt(Point place, TouchId finger = 1) {
    app().touches.feed(TouchPhase::kBegan, place, finger);
    app().touches.feed(TouchPhase::kEnded, place, finger);
  }

  /// Presses the button with the hearts shop beneath, and does something else so long after that. Answers all that
  /// came of it.
  std::string outcome(const Press& press, double delay, const std::function<void()>& disturb) {
    QVCredits->setCredits(kCreditCoins, 5000, true);
    QVCredits->setCredits(kCreditGifts, kMaxGifts, true);  // none comes back by itself
    heard.clear();
    stack->push<PopupHeartsShop>();
    advance(kFade, 50);
    below = placeToTouch("btShop");
    press.open(*stack);
    advance(kFade, 50);
    pressed = placeToTouch(press.button);
    tapAt(pressed);
    advance(delay, 50);
    disturb();
    advance(2000, 50);

    std::string told = std::to_string(coins()) + " coins, " + std::to_string(lives()) + " lives";
    for (const std::string& line : heard) told += ", " + line;
    for (int i = 1; const Ref<Popup> popup = stack->peekContent(i); ++i) {
      const Popup& shown = *popup;
      told += std::string(", ") + typeid(shown).name() + (shown.isActive() && shown.alpha == 1 ? "" : " half gone");
    }
    if (stack->numChildren() > 2) told += ", locked";
    stack->popAllContents();
    return told;
  }

  Point pressed, below;
};

// While popups come and go, nothing that the player does changes what comes of it.
TEST_F(Hurry, FadesLetNothingThrough) {
  const std::pair<const char*, std::function<void()>> kDisturbances[] = {
      {"again", [this] { tapAt(pressed); }},
      {"another finger", [this] { tapAt(pressed, 2); }},
      {"button below", [this] { tapAt(below); }},
      {"back key", [] { app().keys.press("back"); }},
      {"left and returned",
       [this] {
         app().suspend();
         advance(5000);
         app().resume();
       }},
  };
  for (const Press& press : kPresses) {
    const std::string expected = outcome(press, 0, [] {});
    for (double delay = 0; delay < 500; delay += 50) {
      for (const auto& [name, disturb] : kDisturbances) {
        EXPECT_EQ(outcome(press, delay, disturb), expected) << press.button << ", " << name << " after " << delay;
      }
    }
  }
}

// The store answers when it likes: also while what it was asked from is leaving.
TEST_F(Hurry, LatePurchaseChangesNoFade) {
  const Ref<Product> pack = QVProducts->getProduct(kProductCoinsPack1);
  for (const Press& press : kPresses) {
    if (press.button != std::string("btClose")) continue;
    const std::string expected = outcome(press, 0, [] {});
    for (double delay = 0; delay < 500; delay += 50) {
      const auto answer = [&] { QVNotification->notify(kNotificationDidBuy, pack); };
      EXPECT_EQ(outcome(press, delay, answer), expected) << delay;
    }
  }
}

// The popup would give the coins back, and the level begin with its boosts all the same.
TEST_F(Hurry, BackKeyIsTooLateOncePlayIsPressed) {
  levelFor(1).unlockedBoosts = {BoostType::kBoostType1};
  setCoins(1000);
  open<PopupBoosts>({.index = 1});
  tap("btBoost1");
  const Point button = placeToTouch("btPlay");
  application->step(0, [&] {
    tapAt(button);
    app().keys.press("back");
  });
  advance(1500);
  EXPECT_EQ(screen(), gameScreenScriptFile);
  EXPECT_EQ(coins(), 500);
}

}  // namespace
