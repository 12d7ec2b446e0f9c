#include "QVTextBox.h"

#include <algorithm>
#include <string_view>

#include "QVString.h"
#include "QVText.h"
#include "WordWrap.h"

namespace {

constexpr double kFirstTop = -0.7;  // in font sizes
constexpr char kBlanks[] = " \t\r\v\f";

TextInput::Params inputOf(const QVTextBoxParams& params) {
  return {.text = params.text,
          .width = params.width,
          .height = 2 * params.size,
          .isBox = !params.isPasswordField,
          .isSecure = params.isPasswordField,
          .font = params.font,
          .fontSize = params.size,
          .align = params.align,
          .color = {params.color.r, params.color.g, params.color.b}};
}

}  // namespace

QVTextBox::QVTextBox(Group& group, const Params& params)
    : EditableText(inputOf(params), params.maxLength, params.callback), params(params) {
  addParts(group, {params.x, params.y});
}

QVTextBox::~QVTextBox() { remove(); }

Ref<DisplayObject> QVTextBox::newTextArea(const std::string& shown) {
  auto area = make<Group>();
  area->x = params.x;
  area->y = params.y;
  area->insert(make<Rect>(0, 0, params.width, 2 * params.size))->fill = params.backgroundColor;

  double top = kFirstTop * params.size;
  const auto newLine = [&](std::string_view text, double width) {
    return QVText->newText({.text = std::string(text),
                            .width = width,
                            .font = params.font,
                            .fontSize = params.size,
                            .align = params.align});
  };
  const auto fits = [&](std::string_view text) { return newLine(text, 0)->width() <= params.width; };
  for (const std::string& paragraph : split(shown, "\n")) {
    if (paragraph.empty()) continue;
    const std::size_t start = std::min(paragraph.find_first_not_of(kBlanks), paragraph.size());
    for (const std::string_view piece : wrapWords(std::string_view(paragraph).substr(start), fits)) {
      const auto line = area->insert(newLine(piece, params.width));
      line->y = top + line->height() / 2;
      line->fill = {params.color.r, params.color.g, params.color.b};
      top += line->height();
    }
  }
  return area;
}

void QVTextBox::handlerFunction(const UserInputEvent& event) {
  if (event.phase != InputPhase::kEnded) EditableText::handlerFunction(event);
}

bool QVTextBox::announceStart() {
  params.onStartEditing();
  return false;
}

void QVTextBox::announceEnd() { params.onSubmitCallback(*this, std::string(text())); }
