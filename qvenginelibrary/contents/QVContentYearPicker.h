#pragma once

#include "BoxedDialogue.h"
#include "YearWheel.h"

struct YearPickerStylesheet : ContentStylesheet {
  YearWheelStyle scrollPicker{};
};

struct QVContentYearPickerParams {
  std::optional<YearPickerStylesheet> stylesheet{};  ///< absent is `QVContentYearPickerStylesheet`
  int targetAge = 15;                                ///< up to 100; the wheel opens just before that year
  Callback<int> onConfirm{};                         ///< hears the year at once, before the question has gone
};

/// Asks in which year the player was born, and does not leave before it knows.
class QVContentYearPicker : public BoxedDialogue {
 public:
  using Params = QVContentYearPickerParams;
  QVContentYearPicker(QVContentStack& host, const Params& params = {});

 private:
  // The key asks whether to leave the game.
  void takeBackKey() override;
  void leaveBackKey() override;
  void insertConfirmButton();
  void insertLegalLinks();
  void confirm();

  const Params params;
  Ref<YearWheel> yearPicker;
};

/// Shared, as `QVContentFeedbackStylesheet` is.
inline constexpr Handle<YearPickerStylesheet> QVContentYearPickerStylesheet{
    "qvenginelibrary.QVContents.QVContentYearPicker.QVContentYearPickerStylesheet"};
YearPickerStylesheet yearPickerStylesheet();
