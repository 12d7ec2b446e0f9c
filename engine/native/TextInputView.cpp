/*
 * Lays out a text input for drawing: splits the text into lines, places each as a text object,
 * underlines what is being composed and adds a bar for the caret. Lines are byte ranges of the
 * unmasked text, while `part` masks a secure one before it is measured or shown. `breakLines` must
 * run before `placeLines`, and both before the bars, which need the lines' places.
 */
#include "TextInputView.h"

#include <algorithm>
#include <cmath>

#include "Shapes.h"
#include "Utf8.h"
#include "WordWrap.h"

namespace {

constexpr double kCaretWidth = 1.5, kUnderline = 1;
constexpr double kUnderlineY = 0.88;     // of the height of a line
constexpr double kAboveFirstLine = 0.3;  // in a box, of the font size

double shareBefore(Alignment align) { return align == Alignment::kLeft ? 0 : align == Alignment::kCentre ? 0.5 : 1; }

std::string_view withoutBlanksBehind(std::string_view line) { return line.substr(0, line.find_last_not_of(' ') + 1); }

}  // namespace

TextInputView::TextInputView(const TextInput::Params& input, std::size_t composedFrom, std::size_t caret)
    : params(input), caret(caret), lineHeight(part(0, 0)->height()) {
  x = params.x;
  y = params.y;
  breakLines();
  placeLines();

  for (const Line& line : lines) {
    const std::size_t from = std::max(line.start, composedFrom), to = std::min(line.end, caret);
    if (from >= to) continue;
    const double left = line.left + part(line.start, from)->width();
    addBar(left, line.top + kUnderlineY * lineHeight, part(from, to)->width(), kUnderline);
  }
  caretBar = addBar(xOf(caret), lines[lineOf(caret)].top, kCaretWidth, lineHeight);
}

Ref<Text> TextInputView::part(std::size_t start, std::size_t end) const {
  const std::string text = params.text.substr(start, end - start);
  return make<Text>({.text = params.isSecure ? masked(text) : text, .font = params.font, .fontSize = params.fontSize});
}

// --- lines -----------------------------------------------------------------------------------------------------------

void TextInputView::breakLines() {
  const std::string_view text = params.text;
  if (!params.isBox) return lines.push_back({0, text.size()});
  const auto placeOf = [&](std::string_view piece) { return static_cast<std::size_t>(piece.data() - text.data()); };
  const auto fits = [&](std::string_view piece) {
    const std::size_t start = placeOf(piece);
    return part(start, start + piece.size())->width() <= params.width;
  };
  // `<=` gives an empty text, or one that ends in a line feed, a round for its last, empty line:
  // "ab\n" has rounds at 0 and 3.
  for (std::size_t start = 0; start <= text.size();) {
    const std::size_t end = std::min(text.find('\n', start), text.size());
    for (const std::string_view piece : wrapWords(text.substr(start, end - start), fits)) {
      breakWord(placeOf(piece), placeOf(piece) + piece.size());
    }
    start = end + 1;
  }
}

/// One that is longer than a line breaks between its letters.
void TextInputView::breakWord(std::size_t start, std::size_t end) {
  const std::size_t letters =
      start + withoutBlanksBehind(std::string_view(params.text).substr(start, end - start)).size();
  std::size_t from = start;
  for (std::size_t place = start; place < letters;) {
    const std::size_t next = endOfLetter(params.text, place);
    // If letters are 30 wide and the width is 100, "abcd" breaks at 3, as 120 is too much. `place
    // > from` keeps a letter wider than the box from leaving an empty line before it.
    if (place > from && part(from, next)->width() > params.width) {
      lines.push_back({from, place});
      from = place;
    }
    place = next;
  }
  lines.push_back({from, end});
}

void TextInputView::placeLines() {
  double top = params.isBox ? kAboveFirstLine * params.fontSize - params.height / 2 : -lineHeight / 2;
  for (Line& line : lines) {
    const Ref<Text> shown = insert(part(line.start, line.end));
    const double free = params.width - shown->width();
    line.top = top;
    line.left = std::max(free, 0.0) * shareBefore(params.align) - params.width / 2;
    // Shifts a line that is too long just until the caret is at the right edge: with a width of
    // 200 and the caret at 260, `left` is -100 - 60 = -160, and -160 + 260 = 100.
    if (!params.isBox && free < 0) line.left -= std::max(part(0, caret)->width() - params.width, 0.0);
    shown->anchorX = shown->anchorY = 0;
    shown->x = line.left;
    shown->y = line.top;
    shown->fill = params.color;
    top += lineHeight;
  }
}

Ref<DisplayObject> TextInputView::addBar(double left, double top, double width, double height) {
  const auto bar = insert(make<Rect>(left + width / 2, top + height / 2, width, height));
  bar->fill = params.color;
  return bar;
}

// --- places ----------------------------------------------------------------------------------------------------------

std::size_t TextInputView::lineOf(std::size_t place) const {
  const auto next = std::ranges::upper_bound(lines, place, {}, &Line::start);
  return static_cast<std::size_t>(next - lines.begin()) - 1;
}

double TextInputView::xOf(std::size_t place) const {
  const Line& line = lines[lineOf(place)];
  return line.left + part(line.start, place)->width();
}

std::size_t TextInputView::placeBelowCaret(int numLines) const {
  const std::ptrdiff_t wanted = static_cast<std::ptrdiff_t>(lineOf(caret)) + numLines;
  if (wanted < 0) return 0;
  if (wanted >= std::ssize(lines)) return params.text.size();
  const auto line = static_cast<std::size_t>(wanted);
  const auto distance = [&, x = xOf(caret)](std::size_t place) { return std::abs(xOf(place) - x); };
  std::size_t nearest = lines[line].start;
  for (std::size_t place = nearest; place < lines[line].end;) {
    place = endOfLetter(params.text, place);
    // The end of a wrapped line counts as the start of the next, so it is left out; the caret
    // would otherwise land a line too low.
    if (lineOf(place) == line && distance(place) < distance(nearest)) nearest = place;
  }
  return nearest;
}
