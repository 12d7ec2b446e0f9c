#include "PopupOutOfMoves.h"

#include <algorithm>

#include "CoinsHolder.h"
#include "Constants.h"
#include "GameNotifications.h"
#include "PopupCoinsOffer.h"
#include "PopupCoinsShop.h"
#include "PopupReports.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVCredits.h"
#include "Sheets.h"

namespace {

constexpr int kMovesToAdd = 7;
constexpr int kPrice[] = {1500, 2000, 2500};  // the first time, the second, and from then on

constexpr double kPictureY = -120, kTitleY = -60, kContinueY = 10;
constexpr double kGap = 10;  // between the buttons

}  // namespace

PopupOutOfMoves::PopupOutOfMoves(ContentStack& host, const Params& params)
    : Popup(host), price(kPrice[std::clamp(params.continueCount, 1, static_cast<int>(std::size(kPrice))) - 1]) {
  insertShade();
  insertBox("", {.width = 280, .height = 240});
  insert(QVStyle->newImage({.name = "icon_outofmoves", .imageSheet = kPopupSheet, .y = kPictureY}));
  insert(QVStyle->newImage({.name = "outofmoves_text", .imageSheet = kPopupSheet, .y = kTitleY}));
  insertInPlace(make<CoinsHolder>([this] { stack.push<PopupCoinsShop>(); }));
  const auto more = insert(QVStyle->newButton(
      "outOfMovesContinue",
      {.label = std::to_string(price), .y = kContinueY, .id = "btContinue", .onRelease = [this] { buyMoves(); }}));
  insert(QVStyle->newButton("outOfMovesGiveUp", {.label = "GIVE UP",
                                                 .y = kContinueY + more->height() + kGap,
                                                 .id = "btGiveUp",
                                                 .onRelease = [this] { giveUp(); }}));
}

void PopupOutOfMoves::buyMoves() {
  if (QVCredits->getCredits(kCreditCoins) < price) {
    stack.push<PopupCoinsOffer>();
    return;
  }
  QVAudio->playSound(kSFXButtonBuy);
  QVCredits->removeCredits(kCreditCoins, price);
  QVNotification->notify(kUpdateCoinsAmount);
  QVNotification->notify(kMoreMovesNotification, kMovesToAdd);
  finish();
  reportOfLevel("boughtExtraMoves");
}

void PopupOutOfMoves::giveUp() {
  QVAudio->playSound(kSFXButtonOut);
  finish([] { QVNotification->notify(kGiveUpNotification); });
}
