#include "PopupGate.h"

#include "CoinsHolder.h"
#include "Constants.h"
#include "GameConfiguration.h"
#include "GameLevels.h"
#include "PopupCoinsOffer.h"
#include "QVAnalytics.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVCredits.h"
#include "QVFB.h"
#include "Sheets.h"
#include "Tiers.h"

namespace {

constexpr double kBoxY = 25, kBoxHeight = 330;
constexpr double kTop = kBoxY - kBoxHeight / 2;
constexpr double kMessageY = kTop + 100, kShareY = kTop + 175, kCoinsY = kTop + 250;
constexpr char kMessage[] = "Oooops!\nYou need to unlock the\nMonster Gate to Proceed!!";

constexpr double kShareTextX = -60, kShareTextWidth = 140, kShareButtonX = 66;
constexpr double kAntidoteX = -100, kAntidoteScale = 0.6;
constexpr double kCoinsTextX = -20, kCoinsTextWidth = 150, kCoinsButtonX = 80;

/// Answers whether it was closed. It is saved at once: a gate that was paid for never closes again.
bool openGateOf(int index) {
  LevelRecord* level = GameLevelsManager->getLevelForIndex(index);
  if (!level || !level->progress().isBehindGate()) return false;
  level->progress().openGate();
  QVSettings->save();
  return true;
}

void report(const char* event, bool success) {
  QVAnalytics->logEvent(event, {{"coinsTier", getTierForCoins(QVCredits->getCredits(kCreditCoins))},
                                {"playCountTier", getTierForPlayCount(QVSettings->read("playCount", 0))},
                                {"success", success ? "true" : "false"}});
}

}  // namespace

PopupGate::PopupGate(ContentStack& host, Params params)
    : Popup(host), gate(std::move(params)), level(QVSettings->read(kLastLevelReached, 1)) {
  constexpr Frame kFrame = {.y = kBoxY, .width = 300, .height = kBoxHeight};
  insertShade();
  insertBox("", kFrame);
  insert(QVStyle->newImage({.name = "bigmon_idle01", .imageSheet = kMapSheet, .y = kTop}));
  insert(QVStyle->newLineSpacedText("PopupDescription", {.label = kMessage, .y = kMessageY}));
  insertShareRow();
  insertCoinsRow();
  insertCloseButton(kFrame);
}

void PopupGate::insertShareRow() {
  const auto row = insertRow("coinShopButtonBox", kShareY);
  row->insert(QVStyle->newMultilineText("coinsShopText", {.label = "Share on facebook to open!",
                                                          .x = kShareTextX,
                                                          .width = kShareTextWidth,
                                                          .align = Alignment::kCentre}));
  row->insert(QVStyle->newButton("popupGateFacebookButton",
                                 {.x = kShareButtonX, .id = "btShop", .onRelease = [this] { share(); }}));
}

void PopupGate::insertCoinsRow() {
  const auto row = insertRow("coinShopButtonBox", kCoinsY);
  const auto antidote =
      row->insert(QVStyle->newImage({.name = "antidote01", .imageSheet = kMapSheet, .x = kAntidoteX}));
  antidote->rotation = 45;
  antidote->xScale = antidote->yScale = kAntidoteScale;
  row->insert(QVStyle->newMultilineText(
      "coinsShopText",
      {.label = "Open gate with\nantidote!", .x = kCoinsTextX, .width = kCoinsTextWidth, .align = Alignment::kCentre}));
  row->insert(QVStyle->newButton(
      "buyCoinsButton",
      {.label = std::to_string(gate.gatePrice), .x = kCoinsButtonX, .id = "btShop", .onRelease = [this] { buy(); }}));
}

void PopupGate::buy() {
  const bool isEnough = QVCredits->getCredits(kCreditCoins) >= gate.gatePrice;
  QVAudio->playSound(kSFXButtonBuy);
  report("openedGateWithCoins", isEnough);
  if (!isEnough) {
    stack.push<PopupCoinsOffer>();
    return;
  }
  if (openGateOf(level)) {
    QVCredits->removeCredits(kCreditCoins, gate.gatePrice);
    QVNotification->notify(kUpdateCoinsAmount);
    gate.unlockGate();
  }
  finish();
}

/// The answer may come when the popup has gone. It opens the gate all the same.
void PopupGate::share() {
  if (facebookShareLocked) return;
  QVAudio->playSound(kSFXButtonBuy);
  facebookShareLocked = true;
  const auto settle = [popup = Weak<PopupGate>(this), unlockGate = gate.unlockGate,
                       index = level](const SocialEvent& answer) {
    if (popup) popup->facebookShareLocked = false;
    if (answer.isError) return;
    if (openGateOf(index)) unlockGate();
    if (popup) popup->finish();
    report("openedGateWithShare", true);
  };
  QVFB->postToWall({.requestParams = socialNetwork().shareInfo, .callback = settle});
}
