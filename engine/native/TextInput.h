#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "Colour.h"
#include "Events.h"
#include "Ref.h"
#include "Text.h"

class Canvas;
class TextInput;
class TextInputView;

/// What happens to a text input: it gets the keyboard, its text has changed, Return was pressed, the keyboard is gone.
enum class InputPhase { kBegan, kEditing, kSubmitted, kEnded };

/// Heard by the listeners of the input itself, never inside one of its own functions.
struct UserInputEvent : Event {
  UserInputEvent(InputPhase phase, TextInput& target) : Event("userInput"), phase(phase), target(target) {}
  InputPhase phase;
  TextInput& target;
};

/// The keys that a phone's keyboard offers. A real keyboard has them all.
enum class KeyboardKind { kDefault, kNumber, kDecimal, kPhone, kUrl, kEmail };

/// One "*" for each letter.
std::string masked(std::string_view text);

/// A line of text, or a box of several, in which the player types. The system shows it over the program's drawing, for
/// as long as somebody holds it.
///
///     input = make<TextInput>({.text = name, .x = 160, .y = 100, .width = 200, .height = 30});
///     input->addListener("userInput", *this, &Profile::onInput);
///     input->takeKeyboard();
///
/// Touches go through it. Return ends a line of its own in a box, and is `kSubmitted` otherwise; text that is pasted
/// may bring line feeds into either.
class TextInput : public Counted, public EventSource {
 public:
  struct Params {
    std::string text{};
    double x = 0, y = 0;  ///< its middle, in content units
    double width = 100, height = 24;
    bool isBox = false;     ///< of several lines, which go on below its lower edge if need be
    bool isSecure = false;  ///< shows a "*" for each letter
    KeyboardKind inputType = KeyboardKind::kDefault;
    std::string font{};  ///< a file among the resources; empty is the system font
    double fontSize = 16;
    Alignment align = Alignment::kLeft;
    Colour color{};
  };
  explicit TextInput(Params params);

  const std::string& text() const { return params.text; }
  /// Listeners hear nothing of it.
  void setText(std::string text);

  /// One input at a time has it.
  void takeKeyboard();
  void releaseKeyboard();
  bool hasKeyboard() const;

  // --- for the engine ---
  /// Where it lies, in content units.
  Bounds bounds() const;
  /// Puts text where the caret is.
  void type(std::string_view text);
  /// What the system still makes of several keys: shown, but no part of the text yet.
  void compose(std::string_view text);
  /// Keys that move the caret, delete, or end a line.
  void press(const std::string& keyName);
  void tell(InputPhase phase);
  void tellLater(InputPhase phase);
  void draw(Canvas& canvas);

 protected:
  ~TextInput() override;

 private:
  TextInputView& view();
  void replace(std::size_t start, std::size_t end, std::string_view text);
  void moveCaret(std::size_t place);
  std::size_t placeBefore() const;

  Params params;
  std::size_t caret;  ///< counted in bytes
  std::string composed;
  Ref<TextInputView> shown;  ///< made anew after every change
  double lastMove = 0;       ///< of the caret, which then shows for a while
};
