#pragma once

#include <map>
#include <string>

#include "SoundInfo.h"
#include "StyleSheet.h"

inline constexpr SoundInfo kContentButtonSound{.file = "qvenginelibrary/QVAssets/Sounds/snd_generic_button.ogg"};

/// How a dialogue looks: its styles, and where its parts stand from the middle of the box.
struct ContentStylesheet : StyleSheet {
  std::map<std::string, ImageParams> images{};
  std::map<std::string, Point> positions{};  ///< absent is the middle
  std::map<std::string, Point> scales{};     ///< absent is 1
  std::map<std::string, Point> offsets{};    ///< from one to the next, where there are several
  ImageSize boxDimensions{};
  const SoundInfo* buttonSound = &kContentButtonSound;  ///< nullptr is silent
};

/// As for every sheet. Pictures and places are taken whole.
void complete(ContentStylesheet& sheet, const ContentStylesheet& other);
/// The sheet, if there is one, with what it doesn't say as in the usual one.
ContentStylesheet completed(std::optional<ContentStylesheet> sheet, const ContentStylesheet& usual);
/// The sheet that a text names by its module, in the player's language, or that the value itself is; else nothing.
std::optional<ContentStylesheet> namedStylesheet(const Value& named);
