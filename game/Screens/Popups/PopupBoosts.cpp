#include "PopupBoosts.h"

#include "BoostSlot.h"
#include "CoinsHolder.h"
#include "Constants.h"
#include "Format.h"
#include "GiftsManager.h"
#include "HeartsHolder.h"
#include "PaidBoosts.h"
#include "Places.h"
#include "PopupBoostTutorial.h"
#include "PopupCoinsOffer.h"
#include "PopupCoinsShop.h"
#include "PopupHeartsOffer.h"
#include "PopupHeartsShop.h"
#include "QVAds.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVCredits.h"
#include "SceneParams.h"
#include "Scenes.h"
#include "Sheets.h"

namespace {

constexpr int kBoostPrice = 500;

constexpr double kStarsY = -85, kStarsWidth = 50, kMiddleStarRise = 15, kStarScale = 0.8;
constexpr double kGoalY = -30;
constexpr double kBoostButtonY = 90;
constexpr double kPlayY = 160;

constexpr double kFade = 500;

/// What stands there for each kind of goal.
struct GoalLine {
  const char* picture;
  const char* format;  // of the moves
  double pictureX = -90, textX = 40;
};
GoalLine goalLine(GoalKind kind) {
  switch (kind) {
    case GoalKind::kGoalScore:
      return {"goal_score", "Get the requested\nscore in %d moves!"};
    case GoalKind::kGoalMatch:
      return {"goal_combine", "Make the required matches\nin %d moves!", -100, 32};
    case GoalKind::kGoalCollect:
      return {"goal_nursepill", "Bring all nursepills to\nthe bottom in %d moves!"};
    case GoalKind::kGoalShape:
      return {"goal_shape", "Make the required shapes\nin %d moves!"};
    case GoalKind::kGoalOoze:
      return {"goal_clean", "Clear all the oozes\nin %d moves!"};
  }
  return {};
}

}  // namespace

PopupBoosts::PopupBoosts(ContentStack& host, const Params& params) : Popup(host), level(levelFor(params.index)) {
  constexpr Frame kFrame = {.y = 20, .width = 300, .height = 380, .titleStyle = "BoxTitleHolder2"};
  insertShade();
  insertInPlace(make<CoinsHolder>([this] { stack.push<PopupCoinsShop>(); }));
  insertInPlace(make<HeartsHolder>([this] { stack.push<PopupHeartsShop>(); }));
  insertBox("LEVEL " + std::to_string(params.index), kFrame);
  insertStars(params.stars);
  insertGoal();
  insertBoosts();
  insert(QVStyle->newButton("playButton", {.y = kPlayY, .id = "btPlay", .onRelease = [this] { play(); }}));
  insertCloseButton(kFrame);
}

void PopupBoosts::insertStars(int earned) {
  for (int i = 1; i <= kMostStars; ++i) {
    const auto star = insert(QVStyle->newImage({.name = i <= earned ? "star_on" : "star_off",
                                                .imageSheet = kPopupSheet,
                                                .x = (i - 2) * kStarsWidth,
                                                .y = kStarsY - (i == 2 ? kMiddleStarRise : 0)}));
    star->xScale = star->yScale = kStarScale;
  }
}

void PopupBoosts::insertGoal() {
  const GoalLine goal = goalLine(level.type);
  insert(QVStyle->newImage({.name = goal.picture, .imageSheet = kPopupSheet, .x = goal.pictureX, .y = kGoalY}));
  insert(QVStyle->newLineSpacedText("PopupDescription",
                                    {.label = formatText(goal.format, level.moves), .x = goal.textX, .y = kGoalY}));
}

// --- boosts ----------------------------------------------------------------------------------------------------------

void PopupBoosts::insertBoosts() {
  for (const BoostPlace& boost : kBoostPlaces) {
    if (level.unlockedBoosts.contains(boost.type)) {
      boostsStates[boost.type] = false;
      insert(newBoostSlot(boost));
      insertBoostButton(boost);
    } else {
      insert(QVStyle->newImage({.name = "back_boost_locked", .imageSheet = kPopupSheet, .x = boost.x, .y = kBoostsY}));
    }
  }
}

/// A price, or a check mark once it is bought.
void PopupBoosts::insertBoostButton(const BoostPlace& boost) {
  const std::string id = std::string("btBoost") + std::to_string(1 + static_cast<int>(boost.type));
  const auto press = [this, type = boost.type] { toggle(type); };
  const auto button = insert(
      QVStyle->newStateButton({.x = boost.x,
                               .y = kBoostButtonY,
                               .states = {{.state = false,
                                           .style = "boostPriceTag",
                                           .label = std::to_string(kBoostPrice),
                                           .id = id,
                                           .onRelease = press},
                                          {.state = true, .style = "checkboxOn", .id = id, .onRelease = press}}}));
  const WidgetButton& price = *button->getButtonForState(false);
  WidgetButton& mark = *button->getButtonForState(true);
  mark.x = price.x;
  mark.y = price.y;
  boostsButtons[boost.type] = button;
}

void PopupBoosts::toggle(BoostType boost) {
  QVAudio->playSound(kSFXButtonBuy);
  const bool isBought = boostsStates.has(boost);
  if (!isBought && QVCredits->getCredits(kCreditCoins) < kBoostPrice) {
    stack.push<PopupCoinsOffer>();
    QVNotification->notify(kUpdateCoinsAmount);
    return;
  }
  if (isBought) {
    PaidBoosts::giveBack(kBoostPrice);
  } else {
    PaidBoosts::pay(kBoostPrice);
  }
  boostsStates[boost] = !isBought;
  boostsButtons.at(boost)->setState(!isBought);
}

// --- coming and going ------------------------------------------------------------------------------------------------

void PopupBoosts::onStart() {
  if (level.boostTutorial) stack.push<PopupBoostTutorial>(*level.boostTutorial);
}

/// The popup leaves with the map.
void PopupBoosts::play() {
  if (GiftsManager->numberOfGifts() <= 0) {
    stack.push<PopupHeartsOffer>();
    return;
  }
  QVAudio->playSound(kSFXButtonPlay);
  app().scenes.gotoScene(gameScreenScriptFile,
                         {.time = kFade, .params = Value(GameSceneParams{.boosts = boostsStates})});
}

void PopupBoosts::onDeactivate() { PaidBoosts::giveAllBack(); }

void PopupBoosts::onStop() { QVAds->ignorePendingInterstitial(); }
