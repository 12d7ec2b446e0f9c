/*
 * Draws letters with SDL_ttf into shared textures and measures how far apart they stand.
 * `Fonts::find` loads a font file at its first use; the `Font` opens the same bytes twice, one
 * handle fixed at a large size for measuring, the other resized for drawing. `picture` answers
 * from a cache or lets `draw` cut the letter out and copy it to a place that `LetterSheets::take`
 * reserves. Since all fonts share the sheets, these may be cleared only together with the cached
 * pictures that point into them.
 */
#include "Fonts.h"

#include <SDL_ttf.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "Application.h"
#include "Canvas.h"
#include "Files.h"
#include "Textures.h"

namespace {

constexpr int kSheetSize = 1024;
// Compared in `update` alone, so a frame may go beyond it while it is being drawn.
constexpr std::size_t kMostSheets = 6;
/// Around every letter, so that its edge can fade out.
constexpr int kBorder = 1;

/// The font library counts in whole points. At one point, the resolution sets the size in this part of a pixel.
constexpr unsigned kPartsOfPixel = 72;
/// Fonts are designed on a grid of about this size: measured on it, nothing is rounded.
constexpr int kDesignSize = 1000;

constexpr const char* kEndings[] = {"", ".ttf", ".otf"};

// `second` must fit into 32 bits, or it would change the upper half: 1 and 2 become 0x100000002.
constexpr std::uint64_t pairOf(std::uint64_t first, std::uint64_t second) { return first << 32 | second; }

}  // namespace

/// The textures that the letters of all fonts and sizes share, so that many texts are drawn at once. Letters stand in
/// rows of nearly equal height.
class LetterSheets {
 public:
  struct Place {
    const Texture* texture;
    int x, y;
  };

  // The first row that suits wins, on older sheets too. A row 40 high takes letters from 30 to 40
  // high: 30 * 4 reaches 40 * 3, 29 * 4 does not. The caller must keep both measures within
  // `kSheetSize`, as a fresh row is not tested for width.
  Place take(int width, int height) {
    for (Row& row : rows) {
      const bool isFitting = height <= row.height && height * 4 >= row.height * 3;
      if (isFitting && row.used + width <= kSheetSize) return put(row, width);
    }
    // `usedHeight` belongs to the newest sheet, so new rows open only there.
    if (sheets.empty() || usedHeight + height > kSheetSize) addSheet();
    rows.push_back({sheets.back().get(), usedHeight, height, 0});
    usedHeight += height;
    return put(rows.back(), width);
  }

  std::size_t size() const { return sheets.size(); }
  // `usedHeight` may stay as it is: without sheets, the next `take` adds one, which resets it.
  void clear() {
    rows.clear();
    sheets.clear();
  }

 private:
  struct Row {
    const Texture* texture;
    int y, height, used;
  };

  static Place put(Row& row, int width) {
    const Place place{row.texture, row.used, row.y};
    row.used += width;
    return place;
  }

  void addSheet() {
    sheets.push_back(app().textures.makeTarget(kSheetSize, kSheetSize, kSheetSize, kSheetSize));
    check(sheets.back() != nullptr, std::string("no room for letters: ") + SDL_GetError());
    usedHeight = 0;
  }

  std::vector<Ref<Texture>> sheets;
  std::vector<Row> rows;
  int usedHeight = 0;
};

// The part and the place shrink by the same pixel, so the letter keeps its scale.
LetterPicture LetterPicture::withoutBorder() const {
  constexpr double kPart = double{kBorder} / kSheetSize;
  return {texture,
          {part.xMin + kPart, part.yMin + kPart, part.xMax - kPart, part.yMax - kPart},
          {place.xMin + kBorder, place.yMin + kBorder, place.xMax - kBorder, place.yMax - kBorder}};
}

// --- one font ------------------------------------------------------------------------------------------------------

Font::Font(std::string file, LetterSheets& shared)
    : content(std::move(file)), measured(open()), drawn(open()), sheets(shared) {
  // One point at 72000 dots per inch is 72000 / 72 = 1000 pixels, the design size.
  constexpr unsigned kResolution = kDesignSize * kPartsOfPixel;
  TTF_SetFontSizeDPI(measured, 1, kResolution, kResolution);
  TTF_SetFontHinting(measured, TTF_HINTING_NONE);
  TTF_SetFontHinting(drawn, TTF_HINTING_LIGHT);

  int capitals = 0;
  TTF_GlyphMetrics32(measured, 'H', nullptr, nullptr, nullptr, &capitals, nullptr);
  height = TTF_FontHeight(measured) / double{kDesignSize};
  // With a height of 1.2 and capitals of 0.7 the baseline is at 0.95: 0.25 stays free above the
  // capitals and 0.25 below.
  base = (height + capitals / double{kDesignSize}) / 2;
}

Font::~Font() {
  TTF_CloseFont(measured);
  TTF_CloseFont(drawn);
}

// SDL reads straight from `content` without copying it. The string must therefore outlive both
// handles, and must be declared before them, because members are initialised in that order.
TTF_Font* Font::open() const {
  TTF_Font* font = TTF_OpenFontRW(SDL_RWFromConstMem(content.data(), static_cast<int>(content.size())), 1, 1);
  check(font, std::string("a font cannot be read: ") + TTF_GetError());
  return font;
}

// Kerning is found by measuring the pair together and taking off what the second letter adds.
// Without a next letter, or when the pair cannot be measured, the plain step counts.
double Font::advance(char32_t letter, char32_t next) {
  const auto found = advances.find(pairOf(letter, next));
  if (found != advances.end()) return found->second;

  int left = 0, step = 0;
  TTF_GlyphMetrics32(measured, letter, &left, nullptr, nullptr, nullptr, &step);
  double distance = step;
  // Letters that the font lacks have other measures when the library sets them in a line.
  const bool isMeasurable = next != 0 && letter <= 0xFFFF && next <= 0xFFFF &&
                            TTF_GlyphIsProvided32(measured, letter) && TTF_GlyphIsProvided32(measured, next);
  if (isMeasurable) {
    // The library tells how wide the two are together, from the leftmost pixel to the rightmost.
    const Uint16 both[] = {static_cast<Uint16>(letter), static_cast<Uint16>(next), 0};
    int right = 0, nextStep = 0, width = 0;
    TTF_GlyphMetrics32(measured, next, nullptr, &right, nullptr, nullptr, &nextStep);
    if (TTF_SizeUNICODE(measured, both, &width, nullptr) == 0) {
      // The width starts at the first letter's overhang to the left and ends at the second's right
      // edge or step, whichever is further. Left -20, right 480, next step 500 and width 1070 give
      // 1070 - 20 - 500 = 550, or 0.55 of the font size.
      distance = width + std::min(left, 0) - std::max(right, nextStep);
    }
  }
  return advances.emplace(pairOf(letter, next), distance / kDesignSize).first->second;
}

// Sizes are told apart by 1/72 pixel: 12.5 becomes 900. Blanks are kept too, so they are not tried
// again. The reference holds until `forgetPictures`, since later insertions do not move the
// elements of an unordered map.
const LetterPicture& Font::picture(char32_t letter, double pixels) {
  const auto size = static_cast<unsigned>(std::lround(std::clamp(pixels, 1.0, kLargestPicture) * kPartsOfPixel));
  const auto found = pictures.find(pairOf(size, letter));
  if (found != pictures.end()) return found->second;
  return pictures.emplace(pairOf(size, letter), draw(letter, size)).first->second;
}

LetterPicture Font::draw(char32_t letter, unsigned size) {
  TTF_SetFontSizeDPI(drawn, 1, size, size);
  int left = 0, right = 0, bottom = 0, top = 0;
  TTF_GlyphMetrics32(drawn, letter, &left, &right, &bottom, &top, nullptr);
  const int columns = right - left + 2 * kBorder, rows = top - bottom + 2 * kBorder;
  const bool isTooLarge = std::max({columns, rows, TTF_FontHeight(drawn)}) > kSheetSize;  // in a damaged font
  // Spaces end here, and so do letters whose metrics fail, as all four measures then stay 0.
  if (right <= left || top <= bottom || isTooLarge) return {};
  SDL_Surface* line = TTF_RenderGlyph32_Blended(drawn, letter, {255, 255, 255, 255});
  if (!line) return {};

  // The letter stands in a whole line and is cut out, with its border. It is white and multiplied by its alpha: the
  // four parts of a pixel are the same.
  std::vector<Uint32> cut(static_cast<std::size_t>(columns) * static_cast<std::size_t>(rows));
  // Metrics count upwards from the baseline, rows downwards from the top of the line: ascent 20
  // and top 15 start at row 5.
  const int firstColumn = std::max(left, 0), firstRow = std::max(TTF_FontAscent(drawn) - top, 0);
  // Kept within the surface; what it does not cover stays transparent, as `cut` starts out as
  // zeros.
  const int shownColumns = std::min(right - left, line->w - firstColumn);
  const int shownRows = std::min(top - bottom, line->h - firstRow);
  for (int y = 0; y < shownRows; ++y) {
    const auto* row = static_cast<const Uint8*>(line->pixels) + (firstRow + y) * line->pitch;
    const auto* pixels = reinterpret_cast<const Uint32*>(row) + firstColumn;
    // Begins one row and one column inside, which leaves the border empty. An alpha of 0x80
    // becomes 0x80808080.
    std::transform(pixels, pixels + shownColumns, &cut[static_cast<std::size_t>((y + kBorder) * columns + kBorder)],
                   [](Uint32 pixel) { return (pixel >> 24) * 0x01010101u; });
  }
  // Freed before `take`, which can raise an error when no texture is to be had.
  SDL_FreeSurface(line);

  const auto [texture, x, y] = sheets.take(columns, rows);
  const SDL_Rect area{x, y, columns, rows};
  SDL_UpdateTexture(texture->handle, &area, cut.data(), columns * static_cast<int>(sizeof(Uint32)));
  constexpr double kSide = kSheetSize;
  // The vertical axis flips: a top of 15 above the baseline becomes -16 with the border.
  return {texture,
          {x / kSide, y / kSide, (x + columns) / kSide, (y + rows) / kSide},
          {double(left - kBorder), double(-top - kBorder), double(right + kBorder), double(-bottom + kBorder)}};
}

// --- all fonts -----------------------------------------------------------------------------------------------------

Fonts::Fonts(std::string systemFont) : systemFont(std::move(systemFont)), sheets(std::make_unique<LetterSheets>()) {
  check(TTF_Init() == 0, std::string("no texts: ") + TTF_GetError());
}

Fonts::~Fonts() {
  // The fonts must close their handles before the library shuts down; left to the members' own
  // destruction, this would come after `TTF_Quit`.
  fonts.clear();
  TTF_Quit();
}

Font& Fonts::find(const std::string& name) {
  const auto known = fonts.find(name);
  if (known != fonts.end()) return *known->second;
  const std::shared_ptr<Font> font = name.empty() ? nullptr : load(name);
  if (font) return *fonts.emplace(name, font).first->second;

  // Also ends the recursion: without it, a missing system font would look for itself forever.
  check(name != systemFont, "the font '" + systemFont + "' is missing or damaged");
  find(systemFont);
  // The missing name is remembered as another entry for the system font, so its files are not
  // looked for again.
  return *fonts.emplace(name, fonts.at(systemFont)).first->second;
}

std::shared_ptr<Font> Fonts::load(const std::string& name) {
  for (const char* ending : kEndings) {
    const std::string file = name + ending;
    // Already loaded under its file name: `title` and `title.ttf` can share one font.
    if (fonts.contains(file)) return fonts.at(file);
    auto content = app().files.read(file, Directory::kResource);
    if (!content) continue;
    try {
      return fonts.emplace(file, std::make_shared<Font>(std::move(*content), *sheets)).first->second;
    } catch (const Error&) {
      // A damaged file ends the search; the remaining endings are not tried.
      return nullptr;  // it is damaged
    }
  }
  return nullptr;
}

void Fonts::update() {
  if (sheets->size() > kMostSheets) forgetLetters();
}

void Fonts::forgetLetters() {
  // A font known by several names is visited once for each, so `numForgotten` may rise by more
  // than one. Compare it for change, not for its amount.
  for (const auto& [name, font] : fonts) font->forgetPictures();
  sheets->clear();
}
