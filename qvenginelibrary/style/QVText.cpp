#include "QVText.h"

#include <cmath>

#include "Format.h"

namespace {
constexpr char kCountTimer[] = "count";
constexpr double kRounding = 1e-6;  // of summed milliseconds, in ticks
}  // namespace

TextObject::TextObject(const Params& params) {
  anchorChildren = true;
  Text::Params letters{.text = params.text,
                       .width = params.width,
                       .height = params.height,
                       .font = params.font,
                       .fontSize = params.fontSize,
                       .align = params.align,
                       .colorForCharacter = params.colorForCharacter};
  main = insert(QVText->newText(letters));

  letters.colorForCharacter.clear();
  if (!params.shadowFont.empty()) letters.font = params.shadowFont;
  letters.fontSize = params.shadowSize.value_or(params.fontSize);
  for (const Point& offset : params.shadowOffset) {
    letters.x = offset.x;
    letters.y = offset.y;
    textShadows.push_back(insert(1, QVText->newText(letters)));
  }
}

void TextObject::setText(const std::string& text) {
  main->setText(text);
  for (const Ref<Text>& shadow : textShadows) shadow->setText(text);
}

void TextObject::setShadowTextColor(const Colour& colour) {
  for (const Ref<Text>& shadow : textShadows) shadow->fill = colour;
}

// --- counting ---

UpdatableText::UpdatableText(double value, std::string format, const Params& look)
    : TextObject(look), stringFormat(std::move(format)) {
  show(value);
}

std::string UpdatableText::getLabel(double value) const { return formatText(stringFormat, value); }

void UpdatableText::show(double value) {
  shown = value;
  setText(getLabel(value));
}

void UpdatableText::setValue(double value, double updateTime, double updateTick, std::function<void()> onComplete) {
  stopAllTimers();
  if (value == shown || isDestroyed()) return;
  const double steps = updateTick >= 1 && updateTime > 0 ? updateTime / updateTick : 1;
  count = {.start = shown, .target = value, .steps = steps, .tick = updateTick, .onComplete = std::move(onComplete)};
  if (steps > 1) {
    startTimer(
        kCountTimer, updateTick, [this](TimerEvent& event) { goOn(event.elapsed); }, 0);
  }
  takeStep(1);
}

/// As many steps as the time asks for: frames may be longer than a tick.
void UpdatableText::goOn(double elapsed) {
  count.time += elapsed;
  takeStep(1 + std::floor(count.time / count.tick + kRounding));
}

void UpdatableText::takeStep(double number) {
  if (number < count.steps) return show(count.start + number * ((count.target - count.start) / count.steps));
  stopTimer(kCountTimer);
  show(count.target);
  if (const auto onComplete = std::exchange(count.onComplete, {})) onComplete();
}
