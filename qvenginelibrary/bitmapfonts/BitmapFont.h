#pragma once

#include <map>
#include <string>
#include <unordered_map>
#include <utility>

#include "Canvas.h"
#include "Ref.h"

/// A font that is a picture: a ".fnt" file that says where each character lies, and the pages with the characters. All
/// its measures are pixels of these pages.
class BitmapFont : public Counted {
 public:
  /// Nothing when the file is missing or has no characters. Raises an error when something in it makes no sense, or
  /// when a page is missing.
  static Ref<BitmapFont> load(const std::string& fntFile, const std::string& path = {});

  struct Character {
    double xadvance = 0;              ///< how far it moves the pen
    double width = 0, height = 0;     ///< 0 is a blank
    double xoffset = 0, yoffset = 0;  ///< from the pen and the top of the line to its picture
    Ref<Texture> texture{};
    Bounds part{};  ///< of the texture

    bool isDrawn() const { return width > 0 && height > 0; }
  };
  /// nullptr when the font lacks it.
  const Character* character(char32_t sign) const;
  /// How much closer, or farther when positive, the second one stands behind the first.
  double kerning(char32_t first, char32_t second) const;

  double base = 0;         ///< from the top of a line to its baseline
  double lineHeight = 0;   ///< from line to line
  double size = 0;         ///< the least height of a line
  double lineFillerY = 0;  ///< where that height begins
  double outline = 0;      ///< half of it widens every character

 private:
  friend class BitmapFontFile;
  std::unordered_map<char32_t, Character> chars;
  std::map<std::pair<char32_t, char32_t>, double> kernings;
};
