#pragma once

#include <cstddef>
#include <optional>
#include <string>

#include "Callback.h"
#include "Group.h"
#include "Shapes.h"
#include "TextInput.h"
#include "Touches.h"

/// What text fields and text boxes have in common. At rest they show their text; a tap opens an input of the system in
/// its place. Until the editing ends they take all touches, so that a tap anywhere on the screen ends it.
///
/// What was typed so far stays, however it ends. A text that leaves the display ends it without a word.
class EditableText {
 public:
  const std::string& text() const { return content; }
  void setText(const std::string& text);
  /// From the tap that starts it until it ends.
  bool isEditing() const { return editing; }
  bool isInputOpen() const { return input != nullptr; }

  /// Shows the text as it is now.
  void updateText();
  /// Opens the input, and the keyboard.
  virtual void addEditableTextField();
  /// Takes what the input reports.
  virtual void handlerFunction(const UserInputEvent& event);
  void endEditing();
  /// Ends it and tells nobody.
  void quitEditing();

 protected:
  /// The input gets its text and its place when it opens. Its width and font size are also those of the area that takes
  /// touches.
  EditableText(TextInput::Params inputParams, std::size_t maxLength, Callback<const std::string&> onEdit);
  virtual ~EditableText();

  /// Puts the area that takes touches into the group, and the text above it.
  void addParts(Group& group, Point place);
  void removeParts();
  bool hasParts() const { return touchArea != nullptr; }

  /// What shows the text at rest, at its place in the group.
  virtual Ref<DisplayObject> newTextArea(const std::string& shown) = 0;
  /// Answers whether the program opens the input itself, later on.
  virtual bool announceStart() = 0;
  virtual void announceEnd() = 0;
  /// Lets go of the input and of all touches.
  virtual void closeInput();

 private:
  /// Not on Windows phones, where no tap starts the editing.
  void takeTouchesOf(DisplayObject& part);
  bool onTouch(const TouchEvent& event);
  void startEditing();
  void watchDisplay();

  std::string content;
  const TextInput::Params inputParams;
  const std::size_t maxLength;
  const Callback<const std::string&> onEdit;
  bool editing = false;
  std::optional<TouchId> endingFinger;  ///< whose tap ends it just now
  Ref<Rect> touchArea;
  Ref<DisplayObject> textArea;
  Ref<TextInput> input;
  ListenerId watch = ListenerId::kNone;
};
