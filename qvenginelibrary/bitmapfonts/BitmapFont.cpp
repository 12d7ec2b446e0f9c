/*
 * Reads a font description line by line into characters, kernings and measures, and looks them up
 * afterwards. FontLine splits a line into a tag and its pairs, and BitmapFontFile hands it to the
 * reader for that tag, which fills the font. The order of the lines matters: the page size has to
 * come before the pages, and a page before the characters drawn from it. A FontLine only points
 * into the text of its line, so it must not outlive it.
 */
#include "BitmapFont.h"

#include <algorithm>
#include <string_view>

#include "Application.h"
#include "Files.h"
#include "Textures.h"
#include "Value.h"

namespace {

// The highest code point of Unicode; signOf uses the one after it for numbers outside the range.
constexpr char32_t kLastSign = 0x10FFFF;

bool isLetter(char sign) { return sign == '_' || (sign >= 'a' && sign <= 'z') || (sign >= 'A' && sign <= 'Z'); }
// The range from tab to carriage return takes in both line end signs, so a "\r" left at the end of
// a line does not stick to the last value.
bool isBlank(char sign) { return sign == ' ' || (sign >= '\t' && sign <= '\r'); }

template <class Predicate>
std::string_view takeWhile(std::string_view& text, Predicate isWanted) {
  const auto end = std::ranges::find_if_not(text, isWanted);
  const std::string_view taken = text.substr(0, static_cast<std::size_t>(end - text.begin()));
  text.remove_prefix(taken.size());
  return taken;
}

/// What a line says: `char id=65 x=2 ...`, `page id=0 file="a page.png"`.
class FontLine {
 public:
  explicit FontLine(std::string_view line) {
    takeWhile(line, isBlank);
    tag = takeWhile(line, isLetter);
    takeWhile(line, isBlank);
    while (takePair(line)) takeWhile(line, isBlank);
  }

  std::optional<std::string_view> text(std::string_view key) const {
    // Searched from the back, so the last of several pairs with the same key counts.
    const auto found = std::ranges::find(pairs.rbegin(), pairs.rend(), key, &Pair::first);
    return found == pairs.rend() ? std::nullopt : std::optional(found->second);
  }
  /// A number that the font can't do without.
  double number(std::string_view key) const {
    const std::optional<std::string_view> value = text(key);
    const std::optional<double> number = value ? parseNumber(*value) : std::nullopt;
    check(number.has_value(),
          "ERROR : fontel : load - " + std::string(tag) + " without a number for " + std::string(key));
    return *number;
  }

  std::string_view tag;

 private:
  using Pair = std::pair<std::string_view, std::string_view>;

  // Takes one key=value off the front, or returns false, which ends the reading of the line. A
  // quoted value may hold blanks or be empty. Without a closing quote the opening one counts as
  // part of the value, which then ends at the next blank.
  bool takePair(std::string_view& rest) {
    const std::string_view key = takeWhile(rest, isLetter);
    if (key.empty() || !rest.starts_with('=')) return false;
    rest.remove_prefix(1);
    const bool isQuoted = rest.starts_with('"') && rest.find('"', 1) != std::string_view::npos;
    if (isQuoted) rest.remove_prefix(1);
    const std::string_view value = takeWhile(rest, [&](char sign) { return isQuoted ? sign != '"' : !isBlank(sign); });
    if (isQuoted) rest.remove_prefix(1);
    if (value.empty() && !isQuoted) return false;
    pairs.emplace_back(key, value);
    return true;
  }

  std::vector<Pair> pairs;
};

}  // namespace

/// Reads a font line by line.
class BitmapFontFile {
 public:
  explicit BitmapFontFile(const std::string& folder) : path(folder) {}

  void read(const FontLine& line) {
    if (line.tag == "info" || line.tag == "common") readMeasures(line);
    if (line.tag == "page") readPage(line);
    if (line.tag == "char") readCharacter(line);
    if (line.tag == "kerning") {
      font->kernings[{signOf(line, "first"), signOf(line, "second")}] = line.number("amount");
    }
  }

  Ref<BitmapFont> finish() {
    // Tested before the measures, because a missing file has no base either and would otherwise
    // raise an error instead of giving nothing.
    if (!hasCharacters) return {};
    check(font->base > 0 && hasOutline, "ERROR : fontel : load - a font needs a base and an outline");
    return font;
  }

 private:
  void readMeasures(const FontLine& line) {
    const std::pair<const char*, double*> kMeasures[] = {
        {"base", &font->base},       {"lineHeight", &font->lineHeight},   {"size", &font->size},
        {"outline", &font->outline}, {"lineFillerY", &font->lineFillerY}, {"scaleW", &pageWidth},
        {"scaleH", &pageHeight}};
    for (const auto& [key, measure] : kMeasures) {
      // A key that is absent leaves its measure alone, so "info" and "common" can each bring a
      // part of them.
      if (line.text(key)) *measure = line.number(key);
    }
    // Kept apart from the number, because an outline of 0 is valid and looks the same as one that
    // was never given.
    hasOutline = hasOutline || line.text("outline");
  }

  void readPage(const FontLine& line) {
    const std::string file = path + std::string(line.text("file").value_or(""));
    Ref<Texture> page = app().textures.load(file);
    check(page && pageWidth > 0 && pageHeight > 0, "ERROR : fontel : load - no page " + file);
    pages[line.number("id")] = std::move(page);
  }

  void readCharacter(const FontLine& line) {
    hasCharacters = true;
    BitmapFont::Character character{
        .xadvance = line.number("xadvance"), .width = line.number("width"), .height = line.number("height")};
    // A blank needs no page and no position, so these keys are required only of a character with a
    // picture.
    if (character.isDrawn()) readPicture(line, character);
    font->chars[signOf(line, "id")] = character;
  }

  void readPicture(const FontLine& line, BitmapFont::Character& character) {
    character.xoffset = line.number("xoffset");
    character.yoffset = line.number("yoffset");
    const double left = line.number("x"), top = line.number("y");
    const double right = left + character.width, bottom = top + character.height;
    const auto page = pages.find(line.number("page"));
    check(page != pages.end() && left >= 0 && top >= 0 && right <= pageWidth && bottom <= pageHeight,
          "ERROR : fontel : load - a character lies on no page");
    character.texture = page->second;
    // Pixels become fractions of the page: x=128 and a width of 32 on a page 512 wide give 0.25 to
    // 0.3125. The check above also rules out a division by 0, as a right edge beyond 0 has to fit
    // in the page width.
    character.part = {left / pageWidth, top / pageHeight, right / pageWidth, bottom / pageHeight};
  }

  /// Tools write -1 for the sign that stands for all that are missing. No text has it.
  static char32_t signOf(const FontLine& line, std::string_view key) {
    const double number = line.number(key);
    return number >= 0 && number <= kLastSign ? static_cast<char32_t>(number) : kLastSign + 1;
  }

  const std::string path;
  const Ref<BitmapFont> font = make<BitmapFont>();
  std::map<double, Ref<Texture>> pages;
  double pageWidth = 0, pageHeight = 0;
  bool hasCharacters = false, hasOutline = false;
};

// The path is put before the names of the font and its pages as it is, so a folder needs its
// closing slash.
Ref<BitmapFont> BitmapFont::load(const std::string& fntFile, const std::string& path) {
  BitmapFontFile file(path);
  app().files.readLines(path + fntFile, Directory::kResource,
                        [&](std::string_view line) { file.read(FontLine(line)); });
  return file.finish();
}

const BitmapFont::Character* BitmapFont::character(char32_t sign) const {
  const auto found = chars.find(sign);
  return found == chars.end() ? nullptr : &found->second;
}

double BitmapFont::kerning(char32_t first, char32_t second) const {
  const auto found = kernings.find({first, second});
  return found == kernings.end() ? 0 : found->second;
}
