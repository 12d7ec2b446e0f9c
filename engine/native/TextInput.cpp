/*
 * Edits one UTF-8 text, with the caret as a byte offset that the keys move by whole letters.
 * Typing and deleting go through `replace`, which tells the listeners; it and the other moves of
 * the caret end in `moveCaret`, which throws the drawn view away so that `view` builds a new one.
 * Text that is still being composed is kept apart from the real text and appears only in that
 * view.
 */
#include "TextInput.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Application.h"
#include "Canvas.h"
#include "Clock.h"
#include "NativeInterface.h"
#include "TextInputView.h"
#include "TextInputs.h"
#include "Utf8.h"

namespace {

constexpr double kBlink = 530;      // milliseconds that the caret shows, and then does not
constexpr double kCaretRoom = 1.5;  // beside the text

/// Whether a letter begins with the byte. None begins with 0xC0, 0xC1 or one above 0xF4.
bool beginsLetter(char byte) {
  const auto value = static_cast<unsigned char>(byte);
  return value < 0x80 || (value >= 0xC2 && value <= 0xF4);
}

}  // namespace

std::string masked(std::string_view text) {
  return std::string(static_cast<std::size_t>(std::ranges::count_if(text, beginsLetter)), '*');
}

// `wanted` has been moved from when the caret is set, so its place is read from `params`, which is
// declared first.
TextInput::TextInput(Params wanted) : params(std::move(wanted)), caret(params.text.size()) {
  app().native.inputs->add(*this);
}

TextInput::~TextInput() = default;

void TextInput::setText(std::string text) {
  params.text = std::move(text);
  // The caret keeps its offset, unless that now lies past the end or inside a letter; then it goes
  // back to a border between letters.
  moveCaret(wholeLetters(params.text, caret).size());
}

// --- the keyboard ----------------------------------------------------------------------------------------------------

void TextInput::takeKeyboard() { app().native.inputs->giveKeyboard(this); }
void TextInput::releaseKeyboard() {
  if (hasKeyboard()) app().native.inputs->giveKeyboard(nullptr);
}
bool TextInput::hasKeyboard() const { return app().native.inputs->keyboardHolder().get() == this; }

void TextInput::tell(InputPhase phase) {
  // The event refers to this input, and a listener may let go of the last hold on it.
  const Ref<TextInput> alive(this);
  UserInputEvent event(phase, *this);
  dispatch(event);
}

void TextInput::tellLater(InputPhase phase) {
  app().native.answerLater([self = Weak<TextInput>(this), phase] {
    if (const Ref<TextInput> alive = self.lock()) alive->tell(phase);
  });
}

// --- editing ---------------------------------------------------------------------------------------------------------

void TextInput::type(std::string_view text) {
  composed.clear();
  replace(caret, caret, text);
}

void TextInput::compose(std::string_view text) {
  composed = text;
  moveCaret(caret);
}

void TextInput::press(const std::string& keyName) {
  if (!composed.empty()) return;  // the system's own keys, as long as it has not made up its mind
  if (keyName == "return" || keyName == "keypad Enter") return params.isBox ? type("\n") : tell(InputPhase::kSubmitted);
  if (keyName == "backspace") return replace(placeBefore(), caret, {});
  if (keyName == "delete") return replace(caret, endOfLetter(params.text, caret), {});
  if (keyName == "left") return moveCaret(placeBefore());
  if (keyName == "right") return moveCaret(endOfLetter(params.text, caret));
  // `composed` is empty here, so places in the view are the same as places in the text.
  if (keyName == "up") return moveCaret(view().placeBelowCaret(-1));
  if (keyName == "down") return moveCaret(view().placeBelowCaret(1));
  if (keyName == "home") return moveCaret(0);
  if (keyName == "end") return moveCaret(params.text.size());
}

void TextInput::replace(std::size_t start, std::size_t end, std::string_view text) {
  // Backspace at the start and delete at the end come here with nothing to do, and no listener
  // hears of an edit.
  if (start == end && text.empty()) return moveCaret(caret);
  params.text.replace(start, end - start, text);
  moveCaret(start + text.size());
  tell(InputPhase::kEditing);
}

void TextInput::moveCaret(std::size_t place) {
  caret = place;
  shown = nullptr;
  lastMove = app().clock.now();
}

// For "aé", three bytes long, a caret at 3 asks for the whole letters within 2 bytes and gets "a",
// so the place is 1.
std::size_t TextInput::placeBefore() const { return caret == 0 ? 0 : wholeLetters(params.text, caret - 1).size(); }

// --- drawing ---------------------------------------------------------------------------------------------------------

TextInputView& TextInput::view() {
  if (!shown) {
    Params whole = params;
    whole.text.insert(caret, composed);
    shown = make<TextInputView>(whole, caret, caret + composed.size());
  }
  return *shown;
}

Bounds TextInput::bounds() const {
  const double right = params.width / 2, bottom = params.height / 2;
  return {params.x - right, params.y - bottom, params.x + right, params.y + bottom};
}

void TextInput::draw(Canvas& canvas) {
  // Each move starts the blinking anew: the caret shows for the first 530 milliseconds, hides
  // until 1060, and so on.
  const double sinceMove = app().clock.now() - lastMove;
  view().showCaret(hasKeyboard() && std::fmod(sinceMove, 2 * kBlink) < kBlink);
  const Bounds box = bounds();
  if (!params.isBox) canvas.pushClip({box.xMin - kCaretRoom, box.yMin, box.xMax + kCaretRoom, box.yMax});
  shown->draw(canvas, shown->transform(), 1);
  if (!params.isBox) canvas.popClip();
}
