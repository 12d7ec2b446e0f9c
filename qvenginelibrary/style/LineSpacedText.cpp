#include "LineSpacedText.h"

#include <string_view>

LineSpacedText::LineSpacedText(std::function<Ref<TextObject>()> makeLine, double spacing)
    : newLine(std::move(makeLine)), lineSpacing(spacing) {
  anchorChildren = true;
}

Ref<TextObject> LineSpacedText::addLine() {
  Ref<TextObject> line = insert(newLine());
  line->y = lineSpacing * static_cast<double>(lines.size());
  lines.push_back(line);
  return line;
}

void LineSpacedText::setLineText(std::size_t index, const std::string& text) {
  const Ref<TextObject> line = index >= 1 && index <= lines.size() ? lines[index - 1] : addLine();
  line->setText(text);
  line->isVisible = true;
}

void LineSpacedText::clearLine(std::size_t index) {
  if (index < 1 || index > lines.size()) return;
  lines[index - 1]->setText("");
  lines[index - 1]->isVisible = false;
}

void LineSpacedText::setText(const std::string& text) {
  constexpr std::string_view kLineEnds = "\r\n";
  std::size_t count = 0;
  for (std::size_t start = text.find_first_not_of(kLineEnds); start != std::string::npos;) {
    const std::size_t end = text.find_first_of(kLineEnds, start);
    setLineText(++count, text.substr(start, end - start));
    start = text.find_first_not_of(kLineEnds, end);
  }
  while (count < lines.size()) clearLine(++count);
}

void LineSpacedText::setFillColor(const Colour& colour) {
  for (const Ref<TextObject>& line : lines) line->setFillColor(colour);
}
