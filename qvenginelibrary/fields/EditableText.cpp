#include "EditableText.h"

#include <algorithm>
#include <utility>

#include "Application.h"
#include "QVDevices.h"
#include "Utf8.h"
#include "WholeObject.h"

namespace {

/// Takes touches where nothing is drawn.
struct TouchArea final : Rect {
  TouchArea(Point place, double width, double height, EditableText& text)
      : Rect(place.x, place.y, width, height), owner(wholeObject(text)), text(text) {
    isVisible = false;
    isHitTestable = true;
  }
  void onDestroy() override {
    if (const Ref<Counted> alive = owner.lock()) text.quitEditing();
  }
  const Weak<Counted> owner;
  EditableText& text;
};

/// A text may come with some, but the player adds none.
auto numLineFeeds(const std::string& text) { return std::ranges::count(text, '\n'); }

}  // namespace

EditableText::EditableText(TextInput::Params params, std::size_t maxLength, Callback<const std::string&> onEdit)
    : content(std::move(params.text)),
      inputParams(std::move(params)),
      maxLength(maxLength),
      onEdit(std::move(onEdit)) {}

EditableText::~EditableText() = default;

// --- at rest ---------------------------------------------------------------------------------------------------------

void EditableText::addParts(Group& group, Point place) {
  touchArea = group.insert(make<TouchArea>(place, inputParams.width, inputParams.fontSize, *this));
  takeTouchesOf(*touchArea);
  updateText();
}

void EditableText::removeParts() {
  quitEditing();
  if (const auto text = std::exchange(textArea, nullptr)) text->destroy();
  if (const auto area = std::exchange(touchArea, nullptr)) area->destroy();
}

void EditableText::setText(const std::string& text) {
  content = text;
  if (input) input->setText(text);
  updateText();
}

void EditableText::updateText() {
  if (!touchArea || !touchArea->parent()) return;
  if (textArea) textArea->destroy();
  Group& group = *touchArea->parent();
  textArea =
      group.insert(group.positionOf(*touchArea) + 1, newTextArea(inputParams.isSecure ? masked(content) : content));
  textArea->isVisible = !input;
  takeTouchesOf(*textArea);
}

void EditableText::takeTouchesOf(DisplayObject& part) {
  if (platform->winphone) return;
  part.addListener("touch", *wholeObject(*this), [this](const TouchEvent& event) { return onTouch(event); });
}

// --- editing ---------------------------------------------------------------------------------------------------------

bool EditableText::onTouch(const TouchEvent& event) {
  if (event.phase != TouchPhase::kBegan) return true;
  if (!editing) {
    startEditing();
  } else if (input) {
    endingFinger = event.id;
    endEditing();
  }
  return true;
}

void EditableText::startEditing() {
  const bool isOpenedLater = announceStart();
  if (!touchArea) return;  // it was removed instead
  editing = true;
  app().touches.setFocus(*touchArea);
  watchDisplay();
  if (!isOpenedLater) addEditableTextField();
}

void EditableText::addEditableTextField() {
  if (!touchArea || input) return;
  const Point centre = touchArea->localToContent({});
  TextInput::Params params = inputParams;
  params.text = content;
  params.x = centre.x;
  params.y = centre.y;
  input = make<TextInput>(std::move(params));
  input->addListener("userInput", *wholeObject(*this), [this](const UserInputEvent& event) { handlerFunction(event); });
  input->takeKeyboard();
  textArea->isVisible = false;
  watchDisplay();
}

void EditableText::handlerFunction(const UserInputEvent& event) {
  if (event.phase == InputPhase::kBegan) return;
  const std::string typed = event.target.text();
  if (event.phase != InputPhase::kEditing || numLineFeeds(typed) > numLineFeeds(content)) return endEditing();
  content = wholeLetters(typed, maxLength);
  if (content != typed) event.target.setText(content);
  updateText();
  onEdit(std::string(content));  // which may change it
}

/// It may be taken off the display without being destroyed, and must not go on holding all touches.
void EditableText::watchDisplay() {
  if (watch != ListenerId::kNone) return;
  watch = app().events.addListener("frame", *wholeObject(*this), [this] {
    if (!touchArea || !touchArea->isOnStage()) quitEditing();
  });
}

void EditableText::endEditing() {
  if (!editing && !input) return;
  quitEditing();
  announceEnd();
}

void EditableText::quitEditing() {
  editing = false;
  closeInput();
}

void EditableText::closeInput() {
  if (watch == ListenerId::kNone) return;  // there is nothing to close
  app().events.removeListener(std::exchange(watch, ListenerId::kNone));
  const std::optional<TouchId> finger = std::exchange(endingFinger, {});
  if (touchArea) app().touches.releaseFocusOf(*touchArea);
  if (touchArea && finger) app().touches.setFocus(*touchArea, finger);  // the rest of its tap is nobody else's either
  input = nullptr;
  if (textArea) textArea->isVisible = true;
}
