/*
 * Lays a text out as letters with places in its box, and draws them with pictures from the font.
 * The layout depends on the parameters and the font, not on the screen, and is made again after
 * each change. `draw` turns letters into pieces only when their size on the screen, their cut or
 * the font's count of forgotten pictures differs from last time. Places count from the top left of
 * the box, so the anchor is applied only in drawing.
 */
#include "Text.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "Canvas.h"
#include "Fonts.h"
#include "Utf8.h"

namespace {

/// Boxes of texts are whole at this many pixels a unit, the finest that screens have.
constexpr double kMeasuredPixels = 4;

// Rounds up to quarters of a unit: 10.1 becomes 10.25. The tiny amount taken off keeps a sum that
// lies a hair above 10.25 from becoming 10.5.
double measured(double length) { return std::ceil(length * kMeasuredPixels - 1e-6) / kMeasuredPixels; }

/// How much finer than the screen the letters of a scaled text are drawn: in steps, so that one that grows does not
/// need new letters in each frame.
double fineness(const Transform& toContent) {
  const double scale = std::sqrt(std::abs(toContent.areaFactor()));
  if (scale == 1) return 1;  // as most are
  // Steps are half powers of two, from a quarter to four: a scale of 1.5 gives 2 steps and so a
  // fineness of 2. The lower limit keeps the logarithm away from 0, and the 0.01 keeps a scale
  // just above a step on it.
  const double steps = std::ceil(2 * std::log2(std::max(scale, 1e-3)) - 0.01);
  return std::exp2(std::clamp(steps, -4.0, 4.0) / 2);
}

bool isBreakable(char32_t sign) { return sign == U' ' || sign == U'-'; }

}  // namespace

Text::Text(const Params& params) : params(params), font(app().fonts.find(params.font)) {
  x = params.x;
  y = params.y;
  layOut();
}

Text::~Text() = default;

void Text::setText(const std::string& text) {
  if (text == params.text) return;
  params.text = text;
  layOut();
}

void Text::setFontSize(double size) {
  params.fontSize = size;
  layOut();
}

void Text::setWidth(double width) {
  params.width = width;
  layOut();
}

void Text::setHeight(double height) {
  params.height = height;
  layOut();
}

Bounds Text::localBounds() const {
  return {-anchorX * boxWidth, -anchorY * boxHeight, (1 - anchorX) * boxWidth, (1 - anchorY) * boxHeight};
}

void Text::layOut() {
  const double size = params.fontSize, lineHeight = measured(font.lineHeight() * size);
  const double baseline = font.baseline() * size;
  letters.clear();
  // An empty value has 0 pixels, while `draw` asks for at least 1, so the next drawing finds new
  // pieces.
  pictures = {};
  std::size_t lineStart = 0, wordStart = 0;
  double top = 0, widest = 0;

  for (std::string_view rest = params.text; !rest.empty();) {
    const char32_t sign = takeLetter(rest);
    if (sign == U'\n') {
      top += lineHeight;
      lineStart = wordStart = letters.size();
      continue;
    }
    double left = 0;
    if (letters.size() > lineStart) left = letters.back().x + font.advance(letters.back().sign, sign) * size;
    letters.push_back({sign, left, top + baseline});
    const double step = font.advance(sign) * size;
    widest = std::max(widest, left + step);

    const auto isTooLong = [&] {
      // A line keeps at least one letter, however narrow the box; otherwise the loop below would
      // never end.
      return params.width > 0 && letters.size() - lineStart > 1 && letters.back().x + step > params.width;
    };
    // Blanks may stand out beyond the edge, and never start a new line. First the whole word moves
    // down; if it is still too long, only its last letter does. With room for four equal letters,
    // "ab cdefg" becomes "ab", "cdef" and "g".
    while (sign != U' ' && isTooLong()) {  // a word may be so even on a line of its own
      top += lineHeight;
      lineStart = wrap(lineStart, wordStart > lineStart ? wordStart : letters.size() - 1, top + baseline);
      wordStart = lineStart;
    }
    // The blank or hyphen itself stays on the old line, as the next word starts after it.
    if (isBreakable(sign)) wordStart = letters.size();
  }

  boxWidth = params.width > 0 ? params.width : measured(widest);
  boxHeight = params.height > 0 ? params.height : top + lineHeight;
  if (params.align != Alignment::kLeft) align();
}

std::size_t Text::wrap(std::size_t lineStart, std::size_t next, double baseline) {
  const double left = letters[next].x;
  for (std::size_t i = next; i < letters.size(); ++i) {
    letters[i].x -= left;
    letters[i].y = baseline;
  }
  // The blanks at which it breaks do not count when the line is aligned.
  std::size_t end = next;
  while (end > lineStart && letters[end - 1].sign == U' ') --end;
  // The letters behind the blanks move up in the list, so the new line begins at `end` and no
  // longer at `next`. Callers must go on with the index returned.
  letters.erase(letters.begin() + static_cast<std::ptrdiff_t>(end),
                letters.begin() + static_cast<std::ptrdiff_t>(next));
  return end;
}

void Text::align() {
  const double share = params.align == Alignment::kCentre ? 0.5 : 1;
  for (auto line = letters.begin(); line != letters.end();) {
    // Letters of one line have exactly the same `y`, since it comes from the same sum in `layOut`
    // and in `wrap`. Empty lines have no letters and need no care.
    const auto next = std::find_if(line, letters.end(), [&](const Letter& letter) { return letter.y != line->y; });
    const Letter& last = *std::prev(next);
    // In a box of 100, a last letter at 70 that is 10 wide leaves 20: centred lines move by 10,
    // right-aligned ones by 20. For a line wider than the box it is negative, and the line stands
    // out on the left.
    const double free = boxWidth - last.x - font.advance(last.sign) * params.fontSize;
    std::for_each(line, next, [&](Letter& letter) { letter.x += free * share; });
    line = next;
  }
}

void Text::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  const double fine = params.fontSize * canvas.pixelsPerUnit() * fineness(toContent);
  const double pixels = std::clamp(fine, 1.0, Font::kLargestPicture);
  // What stands upright and pixel for pixel needs no room for smooth edges.
  const bool isCrisp = toContent.b == 0 && toContent.c == 0 && toContent.a == 1 && toContent.d == 1 && pixels == fine;
  // The count is part of the comparison so that pieces are not kept once the font has forgotten
  // pictures.
  const LetterPictures wanted{pixels, isCrisp, font.numForgotten()};
  if (wanted != pictures) findPictures(wanted);
  const Bounds box = localBounds();
  canvas.draw(pieces, toContent * Transform{1, 0, 0, 1, box.xMin, box.yMin}, shownFill(shownAlpha), blendMode);
}

void Text::findPictures(const LetterPictures& wanted) {
  pieces.clear();
  // Places in a letter's picture are in its pixels: at font size 16 and 32 pixels, each is half a
  // unit.
  const double pixel = params.fontSize / wanted.pixels;  // in units
  for (const Letter& letter : letters) {
    const LetterPicture& found = font.picture(letter.sign, wanted.pixels);
    // A letter without a picture still keeps its room, which the layout gave it.
    if (!found.texture) continue;
    const auto& [texture, part, place] = wanted.areCut ? found.withoutBorder() : found;
    pieces.push_back({texture, part,
                      Bounds{letter.x + place.xMin * pixel, letter.y + place.yMin * pixel,
                             letter.x + place.xMax * pixel, letter.y + place.yMax * pixel}});
  }
  pictures = wanted;
}
