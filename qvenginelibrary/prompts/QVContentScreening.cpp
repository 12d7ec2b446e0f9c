#include "QVContentScreening.h"

#include "Clock.h"
#include "QVConfiguration.h"
#include "QVContentFeedbackStylesheet.h"
#include "QVContentStack.h"
#include "QVI18n.h"
#include "QVInteractionManager.h"
#include "QVServiceHooks.h"
#include "QVStateButton.h"
#include "QVTagsManager.h"
#include "StateImage.h"
#include "Touches.h"

namespace {

constexpr char kUsualTitle[] = "QVFeedback Default Title";
constexpr char kRatingContent[] = "QVContents.QVContentRating.QVContentRating";
constexpr double kTitleWidth = 200, kTitleMargin = 30;
constexpr ImageSize kUsualBox{320, 220};

/// Completes the parameters, and changes them as the maker wants it from afar.
QVContentScreeningParams completed(QVContentScreeningParams params) {
  if (params.title.empty()) params.title = kUsualTitle;
  if (params.stars.empty()) params.stars = defaultFeedbackStars();
  const Record remote = QVTagsManager->getTableWithoutDefault("QVContentScreeningConfig").value_or(Record());
  if (const std::string title = remote["message"].get(""); !title.empty()) params.title = title;
  const Record remoteStars = remote["starsConfig"].get(Record());
  if (remoteStars.length() > 0) params.stars = readStars(remoteStars, params.stars);
  return params;
}

}  // namespace

void QVContentScreeningParams::read(const Record& described) {
  title = described["title"].get(title);
  stylesheet = namedStylesheet(described["stylesheet"]);
  const Record describedStars = described["stars"].get(Record());
  stars = readStars(describedStars, defaultFeedbackStars());
  for (const Value& star : describedStars.items()) {
    const InteractionAction action = InteractionAction::read(star["action"]);
    const bool leadsToRating = action.config == configQV->libPath + kRatingContent;
    if (leadsToRating && !rateStylesheet) rateStylesheet = namedStylesheet(action.params["stylesheet"]);
  }
}

QVContentScreening::QVContentScreening(QVContentStack& host, const Params& wanted)
    : DialogueContent(host, wanted.stylesheet ? *wanted.stylesheet : *QVContentFeedbackStylesheet),
      params(completed(wanted)) {
  insertBox();
  insertStars();
  starText = insertText("Stars", "", 0);
  starText->x = positionOf("StarsText").x;
  starText->y = positionOf("StarsText").y;
  insertButton("Later", QVI18n->t("QVFeedback Later"), [this] { later(); });
  insertVoteButton();
}

void QVContentScreening::insertBox() {
  const auto picture = stylesheet.images.find("BoxImage");
  double titleWidth = kTitleWidth;
  if (picture != stylesheet.images.end()) {
    boxGroup->insert(QVStyle->newImage(picture->second));
  } else {
    const ImageSize size = stylesheet.boxDimensions.width > 0 ? stylesheet.boxDimensions : kUsualBox;
    titleWidth = size.width - kTitleMargin;
    boxGroup->insert(QVStyle->newBox(
        "Default", {.x = 0, .y = 0, .width = size.width, .height = size.height, .styleSheet = stylesheet}));
  }
  insertText("Title", QVI18n->t(params.title), titleWidth);
}

void QVContentScreening::insertStars() {
  const Point middle = positionOf("Stars");
  const auto offset = stylesheet.offsets.find("Stars");
  const Point step = offset == stylesheet.offsets.end() ? Point{40, 0} : offset->second;
  const ImageParams &on = stylesheet.images.at("StarOn"), &off = stylesheet.images.at("StarOff");
  for (std::size_t i = 0; i < params.stars.size(); ++i) {
    const double place = static_cast<double>(i) - static_cast<double>(params.stars.size() - 1) / 2;
    const auto star = boxGroup->insert(QVStyle->newStateImage({.imageSheet = on.imageSheet,
                                                               .x = middle.x + place * step.x,
                                                               .y = middle.y + place * step.y,
                                                               .states = {{true, on.name}, {false, off.name}},
                                                               .initialState = false}));
    // A finger that slides along the row lights the star beneath it.
    star->addListener("touch", *this, [this, i](TouchEvent&) {
      if (isActive()) selectIndex(i + 1);
      return true;
    });
    stars.push_back(star);
  }
}

void QVContentScreening::insertVoteButton() {
  const std::string label = QVI18n->t("QVFeedback Vote");
  const Point place = positionOf("ConfirmButton");
  confirmButton = boxGroup->insert(QVStyle->newStateButton({.x = place.x,
                                                            .y = place.y,
                                                            .states = {{.state = false,
                                                                        .style = "ConfirmDisabled",
                                                                        .label = label,
                                                                        .id = "btVoteDisabled",
                                                                        .styleSheet = stylesheet},
                                                                       {.state = true,
                                                                        .style = "ConfirmEnabled",
                                                                        .label = label,
                                                                        .id = "btVote",
                                                                        .styleSheet = stylesheet,
                                                                        .onRelease = [this] { vote(); }}},
                                                            .initialState = false}));
}

void QVContentScreening::onStart() {
  selectIndex(0);
  QVInteractionManager->notificationCenter->notify(kDisplayedFeedbackContent, app().clock.wall());
}

void QVContentScreening::selectIndex(std::size_t index) {
  selectedIndex = std::min(index, stars.size());
  for (std::size_t i = 0; i < stars.size(); ++i) stars[i]->setImageState(i < selectedIndex);
  if (selectedIndex > 0) starText->setText(QVI18n->t(params.stars[selectedIndex - 1].label));
  confirmButton->setState(selectedIndex > 0);
}

void QVContentScreening::vote() {
  const Ref<Counted> alive(this);  // who hears of it may leave the screen
  playButtonSound();
  QVInteractionManager->notificationCenter->notify(kAcceptedFeedback);
  QVServiceHooks->sendEventHit({.category = "QV-General",
                                .action = "Feedback",
                                .label = "Confirm",
                                .value = static_cast<double>(selectedIndex)});
  finish([stack = Ref<QVContentStack>(&contentStack), star = params.stars[selectedIndex - 1],
          rateStylesheet = params.rateStylesheet] { runStarAction(star, *stack, rateStylesheet); });
}

void QVContentScreening::later() {
  QVInteractionManager->notificationCenter->notify(kCancelFeedback);
  finish();
  QVServiceHooks->sendEventHit({.category = "QV-General", .action = "Feedback", .label = "Later"});
}

void QVContentScreening::onBackKey() {
  playButtonSound();
  later();
}
