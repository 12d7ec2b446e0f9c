/*
 * Loads one font file into a fontconfig configuration of its own, which becomes the current one,
 * and then checks family names and texts against that font. The constructor raises an error unless
 * the file yields exactly one font.
 */
#include "Fonts.h"

#include <stdexcept>

Fonts::Fonts(const std::filesystem::path& gameFont) {
  FcConfig* config = FcConfigCreate();
  const auto* file = reinterpret_cast<const FcChar8*>(gameFont.c_str());
  const bool isAdded = FcConfigAppFontAddFile(config, file) && FcConfigSetCurrent(config);
  FcConfigDestroy(config);
  FcFontSet* fonts = isAdded ? FcConfigGetFonts(nullptr, FcSetApplication) : nullptr;
  FcChar8* family = nullptr;
  if (!fonts || fonts->nfont != 1 || FcPatternGetString(fonts->fonts[0], FC_FAMILY, 0, &family) != FcResultMatch ||
      FcPatternGetCharSet(fonts->fonts[0], FC_CHARSET, 0, &characters) != FcResultMatch) {
    throw std::runtime_error("the font " + gameFont.string() + " can't be used");
  }
  // The pattern belongs to the font set, and `characters` points into it; the reference keeps both
  // valid until the destructor gives it up.
  font = fonts->fonts[0];
  FcPatternReference(font);
  name = reinterpret_cast<const char*>(family);
}

Fonts::~Fonts() {
  if (font) FcPatternDestroy(font);
}

void Fonts::requireFamily(const std::string& family) const {
  if (family != name) throw std::runtime_error("there is no font '" + family + "', only '" + name + "'");
}

void Fonts::requireCharacters(const std::string& text) const {
  const auto* rest = reinterpret_cast<const FcChar8*>(text.data());
  for (int left = static_cast<int>(text.size()); left > 0;) {
    FcChar32 character = 0;
    const int length = FcUtf8ToUcs4(rest, &character, left);
    if (length <= 0) throw std::runtime_error("'" + text + "' is not UTF-8");
    // Control characters such as line breaks need no glyph, so they pass.
    if (character >= ' ' && !hasCharacter(character)) {
      throw std::runtime_error("the font lacks a character of '" + text + "'");
    }
    rest += length;
    left -= length;
  }
}
