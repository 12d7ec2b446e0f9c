#pragma once

#include <optional>

#include "BoxedDialogue.h"
#include "ButtonOld.h"

struct QVContentParentalGateParams {
  std::optional<ContentStylesheet> stylesheet{};  ///< absent is `QVContentParentalGateStylesheet`
  /// One of them comes when it has gone; none if it was left by the back key.
  Callback<> onRightAnswerEvent{}, onWrongAnswerEvent{}, onCloseEvent{};
};

/// Keeps small children from what is meant for their parents: it asks for a sum, and takes one answer.
class QVContentParentalGate : public BoxedDialogue {
 public:
  using Params = QVContentParentalGateParams;
  QVContentParentalGate(QVContentStack& host, const Params& params = {});

  /// Leaves with what the text is as an answer: right or wrong.
  void checkAnswer(const std::string& answer);

 private:
  void insertQuestion();
  void insertKeypad();
  void insertKey(ButtonBaseOld::Params key, const std::string& style, Callback<> onRelease);
  void insertEraseKey(ButtonBaseOld::Params key);
  void type(char digit);
  void erase();

  const Params params;
  const int correctAnswer;
  Ref<TextObject> answerText;
};

/// Shared, as `QVContentFeedbackStylesheet` is.
inline constexpr Handle<ContentStylesheet> QVContentParentalGateStylesheet{
    "qvenginelibrary.QVContents.QVContentParentalGate.QVContentParentalGateStylesheet"};
ContentStylesheet parentalGateStylesheet();
