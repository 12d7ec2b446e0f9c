#include "BitmapText.h"

#include <algorithm>
#include <optional>

#include "EnumNames.h"
#include "Utf8.h"

namespace {

/// Stands for bytes that are no UTF-8.
constexpr char32_t kNoSign = 0;

struct SetLetter {
  Piece piece;
  std::size_t end;  ///< the bytes of the text up to its end
};

/// Letters that share a line or a word, with the room that they take.
struct LetterRun {
  std::vector<SetLetter> letters;
  std::optional<Bounds> room;

  double width() const { return room ? room->width() : 0; }
  void add(const SetLetter& letter) {
    letters.push_back(letter);
    room = room ? room->joinedWith(letter.piece.box) : letter.piece.box;
  }
  void move(double dx, double dy) {
    for (SetLetter& letter : letters) {
      Bounds& box = letter.piece.box;
      box = {box.xMin + dx, box.yMin + dy, box.xMax + dx, box.yMax + dy};
    }
  }
};

struct Line : LetterRun {
  double top = 0;    ///< in the text
  int numWords = 0;  ///< between blanks there may be empty ones
};

/// Puts letters together into words, and words into lines.
class Typesetter {
 public:
  Typesetter(const BitmapFont& font, const Text::Params& params)
      : font(font), widest(params.width), scale(std::max(params.fontSize - 1, 0.0) / font.base) {
    beginLine();
  }

  std::vector<Line> set(std::string_view text) {
    for (std::string_view rest = text; !rest.empty();) {
      const char32_t sign = takeLetter(rest);
      if (sign == U' ' || sign == U'\n') {
        addBlank(sign);
      } else {
        addSign(sign == U'\uFFFD' ? kNoSign : sign, text.size() - rest.size());
      }
    }
    if (isTooWide()) beginLine();
    endWord();
    return std::move(lines);
  }

 private:
  bool isTooWide(double more = 0) const { return widest > 0 && lines.back().width() + word.width() + more > widest; }

  void addBlank(char32_t sign) {
    if (const auto* blank = font.character(sign)) pen += blank->xadvance * scale;
    if (lines.back().numWords > 0 && isTooWide()) beginLine();
    endWord();
    if (sign == U'\n') beginLine();
  }

  void addSign(char32_t sign, std::size_t end) {
    const BitmapFont::Character* character = font.character(sign);
    if (!character) return;
    if (character->isDrawn()) {
      if (!word.letters.empty() && isTooWide(character->width * scale)) breakLine();
      if (previous) pen += font.kerning(*previous, sign) * scale;
      previous = sign;
      const double left = character->xoffset * scale + pen, top = (character->yoffset - font.base) * scale;
      word.add({{character->texture.get(),
                 character->part,
                 {left, top, left + character->width * scale, top + character->height * scale}},
                end});
    }
    pen += (character->xadvance + font.outline / 2) * scale;
  }

  /// The word goes on in the next line: all of it, or, when it has this line to itself, only what follows.
  void breakLine() {
    if (lines.back().numWords == 0) endWord();
    beginLine();
  }

  /// Its first letter comes to where the word begins, wherever the pen was.
  void endWord() {
    Line& line = lines.back();
    ++line.numWords;
    if (word.room) {
      const double top = std::min(word.room->yMin, 0.0);
      word.move(wordX - word.room->xMin, font.base * scale + top - word.room->yMin);
      for (const SetLetter& letter : word.letters) line.add(letter);
    }
    word = {};
    wordX += std::exchange(pen, 0);
  }

  /// Lines without high letters are as high as the others.
  void beginLine() {
    const double highest = font.lineFillerY * scale, top = static_cast<double>(lines.size()) * font.lineHeight * scale;
    Line& line = lines.emplace_back();
    line.room = Bounds{0, highest, 1, highest + font.size * scale};
    line.top = top;
    wordX = 0;
  }

  const BitmapFont& font;
  const double widest;  ///< 0 is without limit
  const double scale;
  std::vector<Line> lines;
  LetterRun word;
  double wordX = 0;                  ///< where it begins in its line
  double pen = 0;                    ///< in the word
  std::optional<char32_t> previous;  ///< that was drawn, whatever came after it
};

double shareOf(Alignment alignment) {
  constexpr double kShares[] = {0, 0.5, 1};
  return entryFor(alignment, kShares);
}

}  // namespace

BitmapText::BitmapText(Ref<BitmapFont> font, const Params& text)
    : Text({.x = text.x, .y = text.y}), bitmapFont(std::move(font)) {
  params = text;
  layOut();
}

BitmapText::~BitmapText() = default;

void BitmapText::setFont(Ref<BitmapFont> font) {
  bitmapFont = std::move(font);
  layOut();
}

void BitmapText::setAlignment(Alignment alignment) {
  params.align = alignment;
  layOut();
}

void BitmapText::layOut() {
  letters.clear();
  colouredLetters.clear();
  boxWidth = boxHeight = 0;
  if (!bitmapFont) return;
  if (params.fontSize == 0) params.fontSize = bitmapFont->base;

  std::vector<Line> lines = Typesetter(*bitmapFont, params).set(params.text);
  double textHeight = 0;
  boxWidth = params.width;
  for (const Line& line : lines) {
    boxWidth = std::max(boxWidth, line.width());
    textHeight = std::max(textHeight, line.top + line.room->height());
  }
  boxHeight = std::max(params.height, textHeight);

  for (Line& line : lines) {
    line.move((boxWidth - line.width()) * shareOf(params.align) - line.room->xMin,
              (boxHeight - textHeight) / 2 + line.top - line.room->yMin);
    for (const SetLetter& letter : line.letters) {
      const auto colour = params.colorForCharacter.find(letter.end);
      if (colour == params.colorForCharacter.end()) {
        letters.push_back(letter.piece);
      } else {
        colouredLetters.push_back({letter.piece, colour->second});
      }
    }
  }
}

void BitmapText::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  const Bounds box = localBounds();
  const Transform fromBox = toContent * Transform{1, 0, 0, 1, box.xMin, box.yMin};
  canvas.draw(letters, fromBox, shownFill(shownAlpha), blendMode);
  for (const auto& [piece, colour] : colouredLetters) {
    canvas.draw(piece, fromBox, {colour.r, colour.g, colour.b, colour.a * shownAlpha}, blendMode);
  }
}
