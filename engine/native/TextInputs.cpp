#include "TextInputs.h"

#include <SDL.h>

#include "Application.h"
#include "Canvas.h"
#include "Screen.h"
#include "TextInput.h"
#include "Window.h"

namespace {

/// Where the system must not put its keyboard, nor the words that it proposes.
SDL_Rect placeInWindow(const TextInput& input) {
  const Window& window = app().window;
  int width = 1;
  SDL_GetWindowSize(window.handle(), &width, nullptr);  // in points, as the system counts
  const double pointsPerPixel = 1.0 * width / window.width();
  const Bounds box = app().screen.toPixels(window).apply(input.bounds());
  const auto inPoints = [&](double pixels) { return static_cast<int>(pixels * pointsPerPixel); };
  return {inPoints(box.xMin), inPoints(box.yMin), inPoints(box.width()), inPoints(box.height())};
}

}  // namespace

TextInputs::TextInputs(bool isFake) : isFake(isFake) {}
TextInputs::~TextInputs() {
  if (isOpen) SDL_StopTextInput();
}

void TextInputs::add(TextInput& input) { inputs.emplace_back(&input); }

void TextInputs::giveKeyboard(TextInput* next) {
  const Ref<TextInput> before = holder.lock();
  if (before.get() == next) return;
  holder = Weak<TextInput>(next);
  if (before) {
    before->compose({});
    before->tellLater(InputPhase::kEnded);
  }
  if (next) next->tellLater(InputPhase::kBegan);
}

/// Between two frames, so that a keyboard that goes from one input to the next stays open.
void TextInputs::update() {
  std::erase_if(inputs, [](const Weak<TextInput>& input) { return !input; });
  if (isFake) return;
  if (isOpen && !SDL_IsTextInputActive()) giveKeyboard(nullptr);  // the player has put it away
  const Ref<TextInput> input = holder.lock();
  if (isOpen && !input) SDL_StopTextInput();
  if (input && served != input.get()) {
    const SDL_Rect place = placeInWindow(*input);
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
  }
  isOpen = input != nullptr;
  served = input;
}

void TextInputs::draw(Canvas& canvas) {
  for (const Weak<TextInput>& input : inputs) {
    if (const Ref<TextInput> shown = input.lock()) shown->draw(canvas);
  }
}
