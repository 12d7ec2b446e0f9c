#include "QVContentParentalGate.h"

#include "Format.h"
#include "QVI18n.h"
#include "Random.h"

namespace {

constexpr char kModule[] = "QVContentParentalGate";
constexpr int kLowestSum = 10, kHighestSum = 99;
constexpr std::size_t kAnswerLength = 2;
constexpr double kCloseInset = 5;  // from the corner of the box

// Of a style sheet that does not settle the keypad.
constexpr Point kUsualStep{80, 70}, kUsualStart{0, -60};

}  // namespace

ContentStylesheet parentalGateStylesheet() {
  ContentStylesheet sheet = boxedStylesheet(kModule);
  sheet.boxDimensions = {220, 300};
  sheet.text["AnswerText"] = {.font = kBoxedFont, .size = 22, .color = Colour(0)};
  sheet.buttons = {{"AnswerNumber", boxedButton(kModule, "bt_number")},
                   {"CloseButton", boxedButton(kModule, "bt_closesimple")}};
  sheet.images["answerBox"] = boxedImage(kModule, "holder_result");
  sheet.images["eraseButton"] = boxedImage(kModule, "calculatorback");
  sheet.positions["Answer"] = {40, -112};
  sheet.positions["AnswerNumbers"] = {0, -50};
  sheet.offsets["AnswerNumbers"] = {55, 55};
  return sheet;
}

QVContentParentalGate::QVContentParentalGate(QVContentStack& host, const Params& params)
    : BoxedDialogue(host, params.stylesheet ? *params.stylesheet : *QVContentParentalGateStylesheet),
      params(params),
      correctAnswer(static_cast<int>(app().random.whole(kLowestSum, kHighestSum))) {
  backKeyWaits = true;
  insertQuestion();
  insertKeypad();
  insertTitle(QVI18n->t("QVContentParentalGate Title"));
  insertKey({.x = stylesheet.boxDimensions.width / 2 - kCloseInset,
             .y = kCloseInset - stylesheet.boxDimensions.height / 2,
             .id = "btClose"},
            "CloseButton", [this] { finish(this->params.onCloseEvent); });
}

void QVContentParentalGate::insertQuestion() {
  const Ref<Image> box = insertImage("answerBox", "Answer");
  const Point holder = positionOf("Answer"), inHolder = positionOf("AnswerText");
  answerText = boxGroup->insert(QVStyle->newText(
      "AnswerText", {.x = holder.x + inHolder.x, .y = holder.y + inHolder.y, .styleSheet = stylesheet}));

  const auto own = stylesheet.positions.find("Question");
  const Point place =
      own == stylesheet.positions.end() ? Point{holder.x - (box ? box->width() / 2 : 0), holder.y} : own->second;
  const int first = static_cast<int>(app().random.whole(1, correctAnswer - 1));
  boxGroup->insert(QVStyle->newText("AnswerText", {.label = formatText("%02d + %02d = ", first, correctAnswer - first),
                                                   .x = place.x,
                                                   .y = place.y,
                                                   .align = Alignment::kRight,
                                                   .anchorX = 1,
                                                   .styleSheet = stylesheet}));
}

// --- the keypad ------------------------------------------------------------------------------------------------------

void QVContentParentalGate::insertKeypad() {
  const auto place = stylesheet.positions.find("AnswerNumbers"), offset = stylesheet.offsets.find("AnswerNumbers");
  const Point start = place == stylesheet.positions.end() ? kUsualStart : place->second;
  const Point step = offset == stylesheet.offsets.end() ? kUsualStep : offset->second;
  const auto placeAt = [&](int column, int row) { return Point{start.x + column * step.x, start.y + row * step.y}; };
  const auto insertDigit = [&](char digit, Point at) {
    const std::string label(1, digit);
    insertKey({.label = label, .x = at.x, .y = at.y, .id = "bt" + label}, "AnswerNumber",
              [this, digit] { type(digit); });
  };
  for (int i = 0; i < 9; ++i) insertDigit(static_cast<char>('9' - i), placeAt(1 - i % 3, i / 3));
  insertDigit('0', placeAt(0, 3));
  insertEraseKey({.x = placeAt(1, 3).x, .y = placeAt(1, 3).y, .id = "btErase"});
}

void QVContentParentalGate::insertKey(ButtonBaseOld::Params key, const std::string& style, Callback<> onRelease) {
  key.style = style;
  key.styleSheet = stylesheet;
  key.onRelease = [this, onRelease] {
    playButtonSound();
    onRelease();
  };
  boxGroup->insert(make<ButtonOld>(key));
}

/// It has a style of its own, or is a key like the others with a picture on it.
void QVContentParentalGate::insertEraseKey(ButtonBaseOld::Params key) {
  const bool hasStyle = stylesheet.buttons.contains("EraseButton");
  const auto picture = stylesheet.images.find("eraseButton");
  if (!hasStyle && picture == stylesheet.images.end()) return;
  if (!hasStyle) {
    const auto sign = make<Group>();
    sign->insert(QVStyle->newImage(picture->second));
    key.extraContent = ButtonExtraContent{.default_ = {.group = sign}};
  }
  insertKey(key, hasStyle ? "EraseButton" : "AnswerNumber", [this] { erase(); });
}

void QVContentParentalGate::type(char digit) {
  answerText->setText(answerText->text() + digit);
  if (answerText->text().size() == kAnswerLength) checkAnswer(answerText->text());
}

void QVContentParentalGate::erase() {
  const std::string typed = answerText->text();
  answerText->setText(typed.substr(0, typed.size() - std::min<std::size_t>(typed.size(), 1)));
}

void QVContentParentalGate::checkAnswer(const std::string& answer) {
  const bool isRight = answer == std::to_string(correctAnswer);
  finish(isRight ? params.onRightAnswerEvent : params.onWrongAnswerEvent);
}
