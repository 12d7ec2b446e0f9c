#include "QVContentRating.h"

#include "ButtonOld.h"
#include "Clock.h"
#include "QVConfiguration.h"
#include "QVContentFeedbackStylesheet.h"
#include "QVI18n.h"
#include "QVInteractionManager.h"
#include "QVRate.h"
#include "QVRatingConfig.h"
#include "QVServiceHooks.h"
#include "QVTagsManager.h"

namespace {

constexpr char kTilesSheet[] = "qvenginelibrary/QVAssets/QVContentRating/QVContentRatingTiles-sheet.png";
constexpr double kTextWidth = 300;
constexpr double kRowY = 28, kGap = 5;

constexpr char kRate[] = "rateButton", kLater[] = "rateLaterButton", kNever[] = "rateCancelButton";
constexpr const char* kUsualOrder[] = {kLater, kNever, kRate};

struct Answer {
  const char* button;
  Notification<bool> notification;
  const char* label;  ///< as it is counted
};
constexpr Answer kAnswers[] = {
    {kRate, kAcceptedRating, "Ok"}, {kLater, kDelayedRating, "Later"}, {kNever, kRefusedRating, "Never"}};

const Answer* answerFor(const std::string& button) {
  const auto found = std::ranges::find(kAnswers, button, &Answer::button);
  return found == std::end(kAnswers) ? nullptr : &*found;
}

/// What the maker has changed from afar.
Record remoteSettings() { return QVTagsManager->getTableWithoutDefault("QVContentRatingConfig").value_or(Record()); }

std::map<std::string, std::string>& textsWith(const std::map<std::string, std::string>& wanted) {
  auto& texts = QVContentRatingTexts->texts;
  texts.insert(wanted.begin(), wanted.end());
  const auto game = gameConfiguration<QVRatingConfig>("QVRatingConfig").value_or(QVRatingConfig());
  texts.insert({{"message", game.message},
                {kRate, game.rateButton},
                {kLater, game.rateLaterButton},
                {kNever, game.rateCancelButton}});
  return texts;
}

/// The buttons that the maker wants and that have a text; the usual "later" where none is left, so that every player
/// gets out of the box.
std::vector<std::string> buttonsFor(const std::map<std::string, std::string>& texts) {
  std::vector<std::string> wanted;
  const auto remote = remoteSettings()["buttonsOrder"].as<Record>();
  if (remote) {
    for (const Value& button : remote->items()) wanted.push_back(button.get(""));
  } else {
    wanted.assign(std::begin(kUsualOrder), std::end(kUsualOrder));
  }
  std::erase_if(wanted, [&](const std::string& button) {
    const auto text = texts.find(button);
    return !answerFor(button) || text == texts.end() || text->second.empty();
  });
  return wanted.empty() ? std::vector<std::string>{kLater} : wanted;
}

}  // namespace

RatingTexts::RatingTexts() {
  for (const auto& [name, text] : remoteSettings()["texts"].get(Record()).entries()) {
    if (!text.get("").empty()) texts[name.toText()] = text.get("");
  }
}

ContentStylesheet ratingStylesheet() {
  const ContentStylesheet feedback = *QVContentFeedbackStylesheet;
  ContentStylesheet sheet;
  sheet.text = {{"Title", {.size = 14, .color = Colour(0)}}};
  ButtonStyle small = feedback.buttons.at("Later");
  small.fontSize = 10;
  sheet.buttons = {{kLater, small}, {kNever, small}, {kRate, feedback.buttons.at("ConfirmEnabled")}};
  const auto tile = [](const char* name) { return ImageParams{.name = name, .imageSheet = kTilesSheet}; };
  const BorderStyle border{.topBorder = BorderPiece{.tiled = TiledImageParams{.image = tile("box_qarvelsimple_center")},
                                                    .insetLeft = 44,
                                                    .insetRight = 44},
                           .topLeftCorner = BorderPiece{.image = tile("box_qarvelsimple_left")},
                           .topRightCorner = BorderPiece{.image = tile("box_qarvelsimple_left"), .xScale = -1}};
  sheet.box = {{"Default", {.color = Colour(0, 0, 0, 0), .inset = {44, 44, 44, 44}, .border = border}}};
  sheet.positions = {{"Title", {0, -23}}};
  sheet.boxDimensions = {320, 112};
  return sheet;
}

void QVContentRatingParams::read(const Record& described) {
  const Record texts = described["rateAlert"].get(Record());
  for (const auto& [name, text] : texts.entries()) rateAlert[name.toText()] = text.get("");
  stylesheet = namedStylesheet(described["stylesheet"]);
}

QVContentRating::QVContentRating(QVContentStack& host, const Params& params)
    : DialogueContent(host, completed(params.stylesheet, ratingStylesheet())),
      backKeyButton(remoteSettings()["backKeyClosure"].get(kLater)) {
  backKeyWaits = true;
  if (!answerFor(backKeyButton)) backKeyButton = kLater;
  const auto& texts = textsWith(params.rateAlert);
  boxGroup->insert(QVStyle->newBox("Default", {.x = 0,
                                               .y = 0,
                                               .width = stylesheet.boxDimensions.width,
                                               .height = stylesheet.boxDimensions.height,
                                               .styleSheet = stylesheet}));
  insertText("Title", QVI18n->t(texts.at("message")), kTextWidth);
  insertButtons(buttonsFor(texts));
}

void QVContentRating::insertButtons(const std::vector<std::string>& order) {
  const auto offset = stylesheet.offsets.find("Buttons");
  const Point gap = offset == stylesheet.offsets.end() ? Point{kGap, 0} : offset->second;
  std::vector<Ref<ButtonOld>> row;
  double width = -gap.x;
  for (const std::string& name : order) {
    const std::string& text = QVContentRatingTexts->texts[name];
    const auto button = boxGroup->insert(make<ButtonOld>({.label = QVI18n->t(text.empty() ? "QVFeedback Later" : text),
                                                          .style = name,
                                                          .styleSheet = stylesheet,
                                                          .id = "bt" + name,
                                                          .onRelease = [this, name] { answer(name); }}));
    if (const auto scale = stylesheet.scales.find(name); scale != stylesheet.scales.end()) {
      button->xScale = scale->second.x;
      button->yScale = scale->second.y;
    }
    row.push_back(button);
    width += button->width() * button->xScale + gap.x;
  }
  double x = -width / 2, y = kRowY - gap.y * static_cast<double>(row.size() - 1) / 2;
  for (const auto& button : row) {
    const double own = button->width() * button->xScale;
    button->x = x + own / 2;
    button->y = y;
    x += own + gap.x;
    y += gap.y;
  }
}

void QVContentRating::onStart() {
  QVInteractionManager->notificationCenter->notify(kDisplayedRateDialogue, app().clock.wall());
}

void QVContentRating::answer(const std::string& button) {
  const Ref<Counted> alive(this);  // who hears of it may leave the screen
  playButtonSound();
  const Answer chosen = *answerFor(button);
  const bool counts = chosen.button != std::string_view(kRate) || QVRate->rate();
  const auto sendHit = [&] {
    QVServiceHooks->sendEventHit({.category = "QV-General", .action = "Rating", .label = chosen.label});
  };
  const bool isPutOff = chosen.button == std::string_view(kLater);  // the one answer that is counted before it is told
  if (isPutOff) sendHit();
  if (counts) QVInteractionManager->notificationCenter->notify(chosen.notification, true);
  if (!isPutOff) sendHit();
  finish();
}
