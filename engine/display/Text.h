#pragma once

#include <cstddef>
#include <map>
#include <string>
#include <vector>

#include "DisplayObject.h"

class Font;
struct Piece;

enum class Alignment { kLeft, kCentre, kRight };

/// A text. Its layout is the same on every screen; its letters are drawn as finely as the screen allows.
/// Width and height are right as soon as it is made and after every change, which leaves its anchor point in place.
/// Nothing is cut off: lines that don't fit into the height go on below it. Only a `Container` or a mask cuts a text.
class Text : public Tinted {
 public:
  struct Params {
    std::string text{};
    double x = 0, y = 0;
    double width = 0;    ///< wraps the text; 0 keeps it on one line as wide as it needs
    double height = 0;   ///< of the box that the anchor refers to; 0 is as high as the text
    std::string font{};  ///< a file among the resources; empty is the system font
    double fontSize = 16;
    Alignment align = Alignment::kLeft;
    /// Colours of single letters, by the number of bytes up to the letter's end. Only fonts that are made of pictures
    /// show them.
    std::map<std::size_t, Colour> colorForCharacter{};
  };

  explicit Text(const Params& params);

  const std::string& text() const { return params.text; }
  void setText(const std::string& text);
  double fontSize() const { return params.fontSize; }
  void setFontSize(double size);

  double width() const override { return boxWidth; }
  double height() const override { return boxHeight; }
  /// Wraps the text anew.
  void setWidth(double width) override;
  void setHeight(double height) override;
  const char* kindName() const override { return "text"; }
  std::string label() const override { return params.text; }
  Bounds localBounds() const override;
  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;

 protected:
  ~Text() override;
  /// Puts the letters in their places and measures the box, after every change. Texts that draw their letters
  /// themselves do it in their own way, and once more in their constructor.
  virtual void layOut();

  Params params;
  double boxWidth = 0, boxHeight = 0;

 private:
  /// A letter, by the start of its baseline in the box.
  struct Letter {
    char32_t sign;
    double x, y;
  };
  /// Which pictures its letters need.
  struct LetterPictures {
    double pixels = 0;    ///< the font size on the screen
    bool areCut = false;  ///< to the letters themselves
    int numForgotten = 0;
    bool operator==(const LetterPictures&) const = default;
  };
  /// Moves all letters from the next one on into a new line, and answers where that begins.
  std::size_t wrap(std::size_t lineStart, std::size_t next, double baseline);
  void align();
  void findPictures(const LetterPictures& wanted);

  Font& font;
  std::vector<Letter> letters;
  LetterPictures pictures;
  std::vector<Piece> pieces;  ///< its letters with these pictures, from the top left of the box
};
