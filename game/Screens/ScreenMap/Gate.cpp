#include "Gate.h"

#include "QVStyle.h"
#include "Shapes.h"
#include "Sheets.h"

namespace {

constexpr double kWidth = 164, kHeight = 132;
constexpr double kAntidoteY = -70;

constexpr char kIdle[] = "gateIdleSequence", kUnlocked[] = "gateUnlockedSequence";
constexpr double kIdleTime = 600, kUnlockedTime = 800, kAntidoteTime = 800;

// When things happen, since it was unlocked.
constexpr double kAntidoteComes = 1000;
constexpr double kMonsterGoes = kAntidoteComes + kAntidoteTime + 800;
constexpr double kWayIsFree = kMonsterGoes + kUnlockedTime;
constexpr double kAntidoteFade = 500;

}  // namespace

Gate::Gate(int price) : gatePrice(price) {
  const auto area = insert(make<Rect>(0, 0, kWidth, kHeight));  // the clear corners of the monster too
  area->isVisible = false;
  area->isHitTestable = true;

  std::vector<std::string> cured = numberedImageNames("bigmon_death%02d", 1, 6);
  cured.push_back(cured.back());
  monster = insert(QVStyle->newSprite(
      {.imageSheet = kMapSheet,
       .sequences = {{.name = kIdle, .frames = numberedImageNames("bigmon_idle%02d", 1, 3), .time = kIdleTime},
                     {.name = kUnlocked, .frames = cured, .time = kUnlockedTime, .loopCount = 1}}}));
  antidote = insert(QVStyle->newSprite({.imageSheet = kMapSheet,
                                        .y = kAntidoteY,
                                        .sequences = {{.name = "antidoteSequence",
                                                       .frames = numberedImageNames("antidote%02d", 1, 4),
                                                       .time = kAntidoteTime,
                                                       .loopCount = 1}}}));
  antidote->isVisible = false;
  addListener("touch", *this, &Gate::touch);
}

void Gate::setState(MapStopState newState) {
  state = newState;
  if (state == MapStopState::kComplete) destroy();
}

bool Gate::touch() {
  if (state == MapStopState::kActive && !isUnlocked) QVNotification->notify(kGateTouchedNotification, Ref<Gate>(this));
  return true;
}

void Gate::unlockGate() {
  if (std::exchange(isUnlocked, true)) return;
  monster->pause();
  startTimer(kAntidoteComes, [this] {
    antidote->isVisible = true;
    antidote->play();
  });
  startTimer(kMonsterGoes, [this] { destroyGate(); });
}

void Gate::destroyGate() {
  transitionTo(*antidote, {.alpha = 0, .time = kAntidoteFade});
  monster->setSequence(kUnlocked);
  monster->play();
  startTimer(kWayIsFree - kMonsterGoes, [this] {
    monster->isVisible = false;
    isHitTestable = false;  // the button behind it can be pressed
    QVNotification->notify(kGateDestroyedNotification);
  });
}
