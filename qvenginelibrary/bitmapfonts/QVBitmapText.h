#pragma once

#include <map>
#include <string>

#include "BitmapFont.h"
#include "Handle.h"
#include "Text.h"

/// The bitmap fonts of the program by their names. Each is read once.
///
///     QVBitmapText->loadFont("ZUzurazovadiv", configQV->libAssetsFolder + "Fonts/");
class BitmapTexts : public Counted {
 public:
  /// The font that stands in the file of that name and ".fnt"; nothing when it cannot be read. Then the next call tries
  /// again, perhaps in the right folder.
  Ref<BitmapFont> loadFont(const std::string& name, const std::string& path = {});

  /// A text in the bitmap font of that name, or, where there is none, in the usual one. A font that nobody has asked
  /// for is looked for among the resources, once.
  Ref<Text> newText(const Text::Params& params);

  /// From now on all texts that the library makes are made by `newText`.
  void overwriteDisplayNewText();

 private:
  std::map<std::string, Ref<BitmapFont>> fonts;  // empty for those that could not be read
};

inline constexpr Handle<BitmapTexts> QVBitmapText{"qvenginelibrary.QVBitmapText"};
