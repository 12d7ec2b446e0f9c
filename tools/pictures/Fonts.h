#pragma once

#include <fontconfig/fontconfig.h>

#include <filesystem>
#include <string>

/// The fonts that pictures can use: the game's own and none else, so that a picture is the same on every machine.
class Fonts {
 public:
  explicit Fonts(const std::filesystem::path& gameFont);
  ~Fonts();
  Fonts(const Fonts&) = delete;
  Fonts& operator=(const Fonts&) = delete;

  const std::string& family() const { return name; }
  bool hasCharacter(FcChar32 character) const { return FcCharSetHasChar(characters, character); }

  /// Both raise an error if the fonts lack what is asked for.
  void requireFamily(const std::string& family) const;
  void requireCharacters(const std::string& text) const;

 private:
  FcPattern* font = nullptr;
  FcCharSet* characters = nullptr;
  std::string name;
};
