#pragma once

#include <string>

#include "EditableText.h"

class QVTextBox;

struct QVTextBoxParams {
  std::string text{};
  double x = 0, y = 0;
  double width = 100;
  double size = 12;  ///< of the font, and the height that takes touches
  std::string font{};
  Alignment align = Alignment::kCentre;
  Colour color{}, backgroundColor{0, 0, 0, 0};
  std::size_t maxLength = std::string::npos;  ///< in bytes; no letter is cut in half
  bool isPasswordField = false;
  Callback<const std::string&> callback{};  ///< after every edit
  Callback<> onStartEditing{};
  Callback<QVTextBox&, const std::string&> onSubmitCallback{};  ///< whenever the editing ends
};

/// A text of several lines that the player can change. A tap on it opens the keyboard; Return and a tap anywhere end
/// the editing.
///
///     box = make<QVTextBox>(*page, {.text = greeting, .x = centerX, .y = 120, .width = 200});
///
/// It stands in the group for as long as somebody holds it.
class QVTextBox : public Counted, public EditableText {
 public:
  using Params = QVTextBoxParams;
  QVTextBox(Group& group, const Params& params);

  /// When the player only puts the keyboard away, the input stays open.
  void handlerFunction(const UserInputEvent& event) override;
  void removeEditableTextField() { endEditing(); }
  void remove() { removeParts(); }

 protected:
  ~QVTextBox() override;

 private:
  Ref<DisplayObject> newTextArea(const std::string& shown) override;
  bool announceStart() override;
  void announceEnd() override;

  const Params params;
};
