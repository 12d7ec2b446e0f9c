#pragma once

#include "Colour.h"
#include "EnumNames.h"
#include "QVSettings.h"

/// The four looks of the game. Every part of the map has one, and its levels are played in it.
enum class ColorTheme { kRed, kPurple, kGreen, kBlue };
inline constexpr const char* kColorThemeNames[] = {"red", "purple", "green", "blue"};
constexpr Names<ColorTheme> namesOf(ColorTheme) { return kColorThemeNames; }

/// The setting that holds the theme of the level that was chosen last, by its name.
inline constexpr char kCurrentColorTheme[] = "currentColorTheme";
inline ColorTheme currentColorTheme() {
  return enumNamed<ColorTheme>(QVSettings->read(kCurrentColorTheme, "")).value_or(ColorTheme::kBlue);
}

/// The colour of one kind of element in each theme: `Colors::hudText[currentColorTheme()]`.
struct ThemePalette {
  Colour red, purple, green, blue;

  constexpr const Colour& operator[](ColorTheme theme) const {
    constexpr Colour ThemePalette::*kColours[] = {&ThemePalette::red, &ThemePalette::purple, &ThemePalette::green,
                                                  &ThemePalette::blue};
    return this->*entryFor(theme, kColours);
  }
};

namespace Colors {

// The background of every screen: its ground, its pattern and what stands in its corners.
inline constexpr ThemePalette rectColors{rgb(217, 6, 66), rgb(184, 55, 201), rgb(131, 179, 37), rgb(23, 144, 207)};
inline constexpr ThemePalette tiledColors{rgb(147, 35, 34), rgb(127, 28, 145), rgb(71, 139, 23), rgb(20, 102, 166)};
inline constexpr ThemePalette cornersColors{rgb(255, 111, 111), rgb(204, 81, 239), rgb(133, 208, 44),
                                            rgb(46, 178, 226)};

// Its sides and the shade around it, which are other ones on the game screen.
inline constexpr ThemePalette borderColors = rectColors;
inline constexpr ThemePalette gradientColors{rgb(151, 32, 64), rgb(104, 28, 146), rgb(37, 117, 21), rgb(15, 69, 150)};
inline constexpr ThemePalette inGameBorderColors{rgb(255, 163, 176), rgb(239, 128, 255), rgb(205, 248, 87),
                                                 rgb(101, 206, 255)};
inline constexpr ThemePalette inGameGradientColors{rgb(193, 49, 67), rgb(136, 68, 166), rgb(104, 154, 45),
                                                   rgb(66, 113, 185)};

// The box of the board, the HUD, and the walls.
inline constexpr ThemePalette gridBorderColors{rgb(214, 53, 53), rgb(132, 41, 180), rgb(86, 125, 39),
                                               rgb(45, 106, 209)};
inline constexpr ThemePalette gridFillColors{rgb(74, 8, 20, 0.9), rgb(40, 16, 52, 0.9), rgb(25, 35, 13, 0.9),
                                             rgb(17, 22, 45, 0.9)};
inline constexpr ThemePalette hudText{rgb(255, 97, 97), rgb(210, 86, 228), rgb(121, 168, 40), rgb(66, 113, 185)};
inline constexpr ThemePalette wallBlock{rgb(240, 46, 88), rgb(183, 77, 209), rgb(93, 139, 41), rgb(59, 115, 192)};

}  // namespace Colors
