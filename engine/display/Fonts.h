#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>

#include "Geometry.h"

class LetterSheets;
class Texture;
struct _TTF_Font;

/// The picture of a letter at one size. Its place is in pixels from the start of the letter on the baseline.
struct LetterPicture {
  const Texture* texture = nullptr;  ///< none for blanks
  Bounds part{};
  Bounds place{};

  /// Around it lies a transparent border, in which the edge of a turned or scaled letter fades out.
  LetterPicture withoutBorder() const;
};

/// A font file. Its measures are fractions of the font size and the same on every screen.
class Font {
 public:
  Font(std::string file, LetterSheets& shared);
  ~Font();
  Font(const Font&) = delete;

  double lineHeight() const { return height; }
  /// From the top of a line to its baseline, so that capitals and digits stand in the middle.
  double baseline() const { return base; }
  /// How far the next letter stands behind this one.
  double advance(char32_t letter, char32_t next = 0);

  /// Drawn when it is first needed, for a font size in pixels up to `kLargestPicture`.
  const LetterPicture& picture(char32_t letter, double pixels);
  void forgetPictures() { pictures.clear(), ++forgotten; }
  /// How often all pictures were forgotten; those from before are gone.
  int numForgotten() const { return forgotten; }

  static constexpr double kLargestPicture = 400;

 private:
  _TTF_Font* open() const;
  LetterPicture draw(char32_t letter, unsigned size);

  const std::string content;  // of the file, from which both are read
  _TTF_Font* measured = nullptr;
  _TTF_Font* drawn = nullptr;
  LetterSheets& sheets;
  double height = 0, base = 0;
  int forgotten = 0;
  std::unordered_map<std::uint64_t, double> advances;         // by letter and next letter
  std::unordered_map<std::uint64_t, LetterPicture> pictures;  // by size and letter
};

/// The fonts of the program: files among its resources, loaded when they are first needed. A missing font is the system
/// font, which ships with the program, so that every machine measures the same.
class Fonts {
 public:
  explicit Fonts(std::string systemFont);
  ~Fonts();

  /// By the name of its file, with or without the ending; without a name it is the system font, which is its own bold
  /// form. Raises an error when even that is missing.
  Font& find(const std::string& name);

  // --- for the engine ---
  /// Between two frames: lets go of all letters once they fill too many textures. What still shows is drawn anew.
  void update();
  /// Lets go of all letters, when the machine has lost the textures.
  void forgetLetters();

 private:
  std::shared_ptr<Font> load(const std::string& name);

  std::string systemFont;
  std::unique_ptr<LetterSheets> sheets;
  std::unordered_map<std::string, std::shared_ptr<Font>> fonts;
};
