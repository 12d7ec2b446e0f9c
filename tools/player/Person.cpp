#include "Person.h"

#include "Bots.h"
#include "Constants.h"
#include "ContentStack.h"
#include "Game.h"
#include "NativeInterface.h"
#include "QVSettings.h"
#include "TouchablePlace.h"
#include "Touches.h"

namespace {

constexpr double kFrame = 1000.0 / 60;
constexpr double kGlance = 300;            // between two touches
constexpr double kPatience = 10 * 60'000;  // without a win, a loss or a chain
constexpr double kPuzzled = 30'000;        // after this long, any button is tried

// What somebody does who sees these buttons: the first that is there and takes the fancy, in percent.
constexpr struct {
  const char* button;
  int fancy;
} kHabits[] = {
    // popups
    {"btLater", 100},
    {"btContinue", 40},
    {"btGiveUp", 100},
    {"btNext", 95},
    {"btRetry", 80},
    {"btGet", 70},
    {"btShop#1", 20},
    {"btShop#2", 70},
    {"btShop", 100},
    {"btExit", 50},
    {"btResume", 80},
    {"btMap", 100},
    {"btBoost1", 10},
    {"btBoost2", 10},
    {"btPlay", 95},
    {"btClose", 100},
    // the map
    {"btCoins", 3},
    {"btHearts", 3},
    {"btGate", 100},
};
constexpr int kTries = 3;   // of a button that does nothing
constexpr int kPauses = 1;  // in a hundred chains

}  // namespace

bool Person::play() {
  ++starts;
  seen = nullptr;
  wantsToLeave = false;
  sinceProgress = 0;
  QVNotification->register_(kGameOverNotification, [this](const GameOver& end) {
    sinceProgress = 0;
    ++plays;
    if (tell) tell(end);
    wins += end.completed;
    if (end.completed && GameLevelsManager->getLevel()->index >= lastLevel) isDone = true;
    if (dice.whole(1, 10) == 1) wantsToLeave = true;
  });
  while (!isDone && !wantsToLeave && !app().isExitRequested()) {
    act();
    check(sinceProgress < kPatience, "there is no way on:\n" + app().stage.describe());
  }
  look(5000);
  return !isDone;
}

void Person::look(double milliseconds) {
  for (double left = milliseconds; left > kFrame / 2 && !app().isExitRequested(); left -= kFrame) takeFrame(kFrame);
  sinceProgress += milliseconds;
}

void Person::act() {
  look(kGlance);
  if (app().native.alert()) {
    app().native.answerAlert(1);
  } else if (!playBoard() && !pressSomething()) {
    app().touches.feed(TouchPhase::kBegan, {160, 240});  // what explains something goes with a touch
    app().touches.feed(TouchPhase::kEnded, {160, 240});
  }
}

/// Whether there is a board that waits for a chain.
bool Person::playBoard() {
  const auto* const game = findTopmost<Game>(app().stage);
  const auto* const grid = findTopmost<Grid>(app().stage);
  const auto* const popups = findTopmost<ContentStack>(app().stage);
  if (!game || !grid || (popups && !popups->isEmpty())) return false;
  const bool isReady = !game->isOver() && !grid->outOfMoves() && grid->isAtRest();
  if (!isReady || !grid->available.checkIfHasMovesAvailable()) return true;  // it goes on by itself
  if (dice.whole(1, 100) <= kPauses && press("btPause")) return true;
  if (!seen || grid->moves == 0) seen = make<SeenBoard>(game->playedLevel(), dice);
  seen->look(*grid);
  const bool isTricky = plays - wins > wins / 2;
  drawChain(*grid, chooseChain(isTricky ? Bot::kLooking : Bot::kPlayer, seen->board(), dice));
  if (grid->moves > seen->board().moves) sinceProgress = 0;
  return true;
}

bool Person::pressSomething() {
  if (sinceProgress > kPuzzled) return pressAnything();
  for (const auto& [button, fancy] : kHabits) {
    if (dice.whole(1, 100) <= fancy && timesPressed(button) < kTries && press(button)) return true;
  }
  return press("btLevel" + std::to_string(QVSettings->read(kLastLevelReached, 1)));
}

bool Person::pressAnything() {
  const std::vector<std::string> buttons = namesOnStage("bt");
  return !buttons.empty() && press(buttons[static_cast<std::size_t>(dice.whole(0, std::ssize(buttons) - 1))]);
}

/// How often it was pressed since something else was.
int Person::timesPressed(const std::string& button) const { return button == lastPressed ? pressedAgain : 0; }

/// Whether it could be touched.
bool Person::press(const std::string& button) {
  try {
    const Point place = placeToTouch(button);
    app().touches.feed(TouchPhase::kBegan, place);
    look(50);
    app().touches.feed(TouchPhase::kEnded, place);
    pressedAgain = timesPressed(button) + 1;
    lastPressed = button;
    return true;
  } catch (const Error&) {  // it isn't there, or lies under something
    return false;
  }
}
