#pragma once

#include <functional>
#include <optional>
#include <string>

#include "EditableText.h"
#include "LivingGroup.h"
#include "StyleSheet.h"

class QVTextField;

struct QVTextFieldParams {
  std::string text{};
  double x = 0, y = 0;
  double width = 100;
  double size = 12;  ///< of the font, and the height that takes touches
  std::string font{};
  std::optional<std::string> textFieldFont{};  ///< while it is edited; absent is `font`
  Alignment align = Alignment::kCentre;
  double xOffset = 0, yOffset = 0;  ///< of the text
  Colour color{}, backgroundColor{1, 1, 1, 0};
  std::optional<ImageParams> backgroundImageParams{};
  Mask maskParams{};                          ///< of the text
  std::size_t maxLength = std::string::npos;  ///< in bytes; no letter is cut in half
  KeyboardKind inputType = KeyboardKind::kDefault;
  bool isPasswordField = false;
  Callback<const std::string&> callback{};              ///< after every edit
  std::function<bool(QVTextField&)> onStartCallback{};  ///< true: the program calls `addEditableTextField` itself
  Callback<QVTextField&, const std::string&> onSubmitCallback{};  ///< whenever the editing ends
};

/// A line of text that the player can change. A tap on it opens the keyboard; Return, a tap anywhere and the back key
/// end the editing.
///
///     page->insert(make<QVTextField>(
///         {.text = name, .x = centerX, .y = 120, .maxLength = 20, .onSubmitCallback = [this] { saveName(); }}));
///
/// It works without being started. A stop takes it apart, and another start brings it back with its text.
class QVTextField : public LivingGroup, public EditableText {
 public:
  using Params = QVTextFieldParams;
  explicit QVTextField(const Params& params);

  void addEditableTextField() override;
  /// Ends the editing, unless the input is yet to open; the back key does it.
  void cancelInputTextClosure();
  /// Ends the editing and tells nobody.
  void removeEditableTextField() { quitEditing(); }
  /// Takes the text and its touches away. The background stays.
  void remove() { removeParts(); }

 protected:
  void onStart() override;
  void onStop() override { remove(); }
  bool announceStart() override;
  void announceEnd() override;
  void closeInput() override;

 private:
  Ref<DisplayObject> newTextArea(const std::string& shown) override;

  const Params params;
  Ref<Group> textGroup;
};
