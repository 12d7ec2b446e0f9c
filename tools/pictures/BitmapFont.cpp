/*
 * Turns a recipe into a page of white characters and a text descriptor that tells where each
 * stands. One cairo canvas on the page serves for measuring, drawing and the contact sheet, so the
 * font has to be chosen before the first character is measured and must stay the same until the
 * last is drawn. Places are known only once all characters are measured and packed. HarfBuzz adds
 * the kerning, which is read from the font file itself. The page is saved before the canvas is
 * painted grey for the contact sheet, or the grey would end up in the font.
 */
#include "BitmapFont.h"

#include <hb.h>

#include <cmath>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "Packing.h"
#include "Picture.h"

namespace {

constexpr int kMargin = 1;  // around each character, so that it keeps its soft edge when it is scaled
constexpr int kGap = 1;
constexpr int kSmallestKerning = 2;  // less can't be seen at the size of texts

struct FontRecipe {
  int size = 0, pageWidth = 0, pageHeight = 0;
  std::vector<std::uint32_t> characters;
};

struct Glyph {
  std::uint32_t character = 0;
  std::string text;
  // The y axis points down, so `top` is negative for whatever rises above the base line. Both
  // include the margin.
  int left = 0, top = 0;  // from the pen on the base line
  int advance = 0;
  PackedItem item;

  // A character without ink, such as the space, keeps the width 0. It is neither packed nor drawn,
  // but the descriptor still lists it for its advance.
  bool isVisible() const { return item.place.width > 0; }
};

std::string toUtf8(std::uint32_t character) {
  FcChar8 bytes[FC_UTF8_MAX_LEN];
  const int length = FcUcs4ToUtf8(character, bytes);
  return {bytes, bytes + length};
}

/// "20-7e" or "20ac"; characters that the font lacks are left out.
void addCharacters(const std::string& range, const Fonts& fonts, std::vector<std::uint32_t>& characters) {
  const std::size_t dash = range.find('-');
  // Reading stops at the first sign that is no hexadecimal digit, so "20-7e" gives 32 here and its
  // second half gives 126 below. A range that runs backwards adds nothing.
  const auto first = static_cast<std::uint32_t>(std::stoul(range, nullptr, 16));
  const auto last =
      dash == range.npos ? first : static_cast<std::uint32_t>(std::stoul(range.substr(dash + 1), nullptr, 16));
  for (std::uint32_t character = first; character <= last; ++character) {
    if (fonts.hasCharacter(character)) characters.push_back(character);
  }
}

FontRecipe readFontRecipe(const std::filesystem::path& file, const Fonts& fonts) {
  FontRecipe recipe;
  std::ifstream lines(file);
  for (std::string line, word; std::getline(lines, line);) {
    std::istringstream words(line);
    char times = 0;
    if (!(words >> word) || word.starts_with("//")) continue;
    if (word == "size") {
      words >> recipe.size;
    } else if (word == "page") {
      // `times` takes the sign between the two numbers, as in "512 x 256".
      words >> recipe.pageWidth >> times >> recipe.pageHeight;
    } else if (word == "characters") {
      while (words >> word) addCharacters(word, fonts, recipe.characters);
    } else {
      throw std::runtime_error("'" + word + "' is neither size, page nor characters");
    }
  }
  // A file that can't be opened yields no lines and ends here too. The height comes last in its
  // line, so a page line that breaks off leaves it at 0.
  if (recipe.size <= 0 || recipe.pageHeight <= 0 || recipe.characters.empty()) {
    throw std::runtime_error("a font needs its size, page and characters");
  }
  return recipe;
}

/// The font without hints, so that a character looks the same wherever it stands.
void chooseFont(cairo_t* canvas, const Fonts& fonts, int size) {
  cairo_select_font_face(canvas, fonts.family().c_str(), CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
  cairo_set_font_size(canvas, size);
  cairo_font_options_t* options = cairo_font_options_create();
  cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
  cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
  // Grey smoothing gives one cover value for each pixel; subpixel smoothing would put coloured
  // edges on the white characters.
  cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
  cairo_set_font_options(canvas, options);
  cairo_font_options_destroy(options);
}

// Widens the ink to whole pixels and adds the margin on each side. With a bearing of 0.6 and a
// width of 7.1 the ink ends at 7.7, so left is 0 - 1 = -1, the right edge 8 + 1 = 9 and the width
// 10.
Glyph measure(cairo_t* canvas, std::uint32_t character) {
  Glyph glyph;
  glyph.character = character;
  glyph.text = toUtf8(character);
  cairo_text_extents_t extents;
  cairo_text_extents(canvas, glyph.text.c_str(), &extents);
  glyph.advance = static_cast<int>(std::lround(extents.x_advance));
  if (extents.width <= 0 || extents.height <= 0) return glyph;
  glyph.left = static_cast<int>(std::floor(extents.x_bearing)) - kMargin;
  glyph.top = static_cast<int>(std::floor(extents.y_bearing)) - kMargin;
  glyph.item.place.width = static_cast<int>(std::ceil(extents.x_bearing + extents.width)) + kMargin - glyph.left;
  glyph.item.place.height = static_cast<int>(std::ceil(extents.y_bearing + extents.height)) + kMargin - glyph.top;
  return glyph;
}

// Places are handed back by order alone: the first packed item belongs to the first visible glyph
// and so on. Both loops must skip the same glyphs, and pack() must leave the items in the order in
// which it got them.
void findPlaces(std::vector<Glyph>& glyphs, const FontRecipe& recipe) {
  std::vector<PackedItem> items;
  for (const Glyph& glyph : glyphs) {
    if (glyph.isVisible()) items.push_back(glyph.item);
  }
  if (!pack(items, recipe.pageWidth, recipe.pageHeight, kGap)) throw std::runtime_error("the characters don't fit");
  auto next = items.begin();
  for (Glyph& glyph : glyphs) {
    if (glyph.isVisible()) glyph.item = *next++;
  }
}

/// How much closer or wider apart than usual two characters stand, by the font's own tables.
class Kerning {
 public:
  Kerning(const std::filesystem::path& fontFile, int fontSize) : size(fontSize) {
    hb_blob_t* blob = hb_blob_create_from_file(fontFile.c_str());
    hb_face_t* face = hb_face_create(blob, 0);
    unitsPerSize = hb_face_get_upem(face);
    font = hb_font_create(face);
    // The font holds its own reference to the face, and the face to the blob, so both can be let
    // go here.
    hb_face_destroy(face);
    hb_blob_destroy(blob);
  }
  ~Kerning() {
    hb_buffer_destroy(buffer);
    hb_font_destroy(font);
  }
  // A copy would destroy the same font and buffer a second time.
  Kerning(const Kerning&) = delete;
  Kerning& operator=(const Kerning&) = delete;

  // Shapes the pair with and without kerning, so that the plain advances cancel out. The result is
  // in pixels and negative when the pair moves closer: -80 units at size 48 and 1000 units to the
  // size are -3.84, so -4.
  int between(std::uint32_t first, std::uint32_t second) {
    const int difference = advance(first, second, true) - advance(first, second, false);
    return static_cast<int>(std::lround(static_cast<double>(difference) * size / unitsPerSize));
  }

 private:
  hb_font_t* font = nullptr;
  hb_buffer_t* buffer = hb_buffer_create();
  int size;
  unsigned int unitsPerSize = 1;

  // The advance of the whole pair in font units, which is the scale that a new HarfBuzz font
  // starts with. Ligatures are off because they would put one glyph in place of two and spoil the
  // comparison.
  int advance(std::uint32_t first, std::uint32_t second, bool isKerned) {
    const hb_feature_t features[] = {{HB_TAG('k', 'e', 'r', 'n'), isKerned, 0, HB_FEATURE_GLOBAL_END},
                                     {HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END}};
    const std::uint32_t pair[] = {first, second};
    // Clearing also forgets direction and script, so they are set anew for each pair.
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_codepoints(buffer, pair, 2, 0, 2);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, HB_SCRIPT_LATIN);
    hb_shape(font, buffer, features, std::size(features));
    unsigned int count = 0;
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    int total = 0;
    for (unsigned int i = 0; i < count; ++i) total += positions[i].x_advance;
    return total;
  }
};

void writeDescriptor(const std::vector<Glyph>& glyphs, const FontRecipe& recipe, int lineHeight, Kerning& kerning,
                     const std::string& name, const std::filesystem::path& file) {
  std::ofstream font(file);
  font << "info face=\"" << name << "\" size=" << recipe.size << " outline=0\n"
       << "common lineHeight=" << lineHeight << " base=" << recipe.size << " scaleW=" << recipe.pageWidth
       << " scaleH=" << recipe.pageHeight << " pages=1\n"
       << "page id=0 file=\"" << name << ".png\"\n"
       << "chars count=" << glyphs.size() << '\n';
  for (const Glyph& glyph : glyphs) {
    // The base line lies `size` pixels below the top of the line. At size 48 a glyph with top -36
    // gets the yoffset 12.
    const Rectangle& place = glyph.item.place;
    font << "char id=" << glyph.character << " x=" << place.x << " y=" << place.y << " width=" << place.width
         << " height=" << place.height << " xoffset=" << glyph.left
         << " yoffset=" << (glyph.isVisible() ? recipe.size + glyph.top : 0) << " xadvance=" << glyph.advance
         << " page=0\n";
  }
  // Order matters, as "AV" and "VA" are different pairs, so each character meets each, itself
  // included. The work grows with the square: 95 characters make 9025 pairs, each shaped twice.
  for (const Glyph& first : glyphs) {
    for (const Glyph& second : glyphs) {
      if (const int amount = kerning.between(first.character, second.character); std::abs(amount) >= kSmallestKerning) {
        font << "kerning first=" << first.character << " second=" << second.character << " amount=" << amount << '\n';
      }
    }
  }
  // Flushing brings out late write errors while they can still be reported; the destructor would
  // swallow them.
  if (!font.flush()) throw std::runtime_error(file.string() + " can't be written");
}

}  // namespace

void makeBitmapFont(const std::filesystem::path& file, const std::filesystem::path& fontFile, const Fonts& fonts,
                    const std::filesystem::path& folder, const std::filesystem::path& contactSheet) {
  const FontRecipe recipe = readFontRecipe(file, fonts);
  Picture page(recipe.pageWidth, recipe.pageHeight);
  cairo_t* canvas = cairo_create(page.pixels());
  chooseFont(canvas, fonts, recipe.size);
  std::vector<Glyph> glyphs;
  for (const std::uint32_t character : recipe.characters) glyphs.push_back(measure(canvas, character));
  findPlaces(glyphs, recipe);

  cairo_set_source_rgb(canvas, 1, 1, 1);
  for (const Glyph& glyph : glyphs) {
    // The pen goes where the box, not the pen, meets the packed place. With place.x 20 and left -1
    // it starts at 21, which leaves the margin free.
    cairo_move_to(canvas, glyph.item.place.x - glyph.left, glyph.item.place.y - glyph.top);
    if (glyph.isVisible()) cairo_show_text(canvas, glyph.text.c_str());
  }
  cairo_font_extents_t extents;
  cairo_font_extents(canvas, &extents);

  const std::string name = file.stem();
  page.save(folder / (name + ".png"));
  // The font file has to be the one behind the family of `fonts`, as the advances come from there
  // and the kerning from here.
  Kerning kerning(fontFile, recipe.size);
  writeDescriptor(glyphs, recipe, static_cast<int>(std::lround(extents.height)), kerning, name,
                  folder / (name + ".fnt"));

  // Paints behind what is already there, so the grey shows only where the page is transparent.
  cairo_set_operator(canvas, CAIRO_OPERATOR_DEST_OVER);
  cairo_set_source_rgb(canvas, 0.5, 0.5, 0.5);
  cairo_paint(canvas);
  cairo_destroy(canvas);
  page.save(contactSheet);
}
