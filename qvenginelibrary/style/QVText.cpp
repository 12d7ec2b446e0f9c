#include "QVText.h"

#include "Format.h"

TextObject::TextObject(const TextObjectParams& params) {
  anchorChildren = true;
  TextParams letters{.text = params.text,
                     .width = params.width,
                     .height = params.height,
                     .font = params.font,
                     .fontSize = params.fontSize,
                     .align = params.align};
  main = insert(QVText->newText(letters));

  letters.font = params.shadowFont;
  letters.fontSize = params.shadowSize;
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

UpdatableText::UpdatableText(double value, std::string format, const TextObjectParams& look)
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
  count = {.target = value,
           .increment = (value - shown) / steps,
           .steps = steps,
           .tick = updateTick,
           .onComplete = std::move(onComplete)};
  step();
}

void UpdatableText::step() {
  if (++count.taken < count.steps) {
    show(shown + count.increment);
    startTimer(count.tick, [this] { step(); });
    return;
  }
  show(count.target);
  if (const auto onComplete = std::exchange(count.onComplete, {})) onComplete();
}
