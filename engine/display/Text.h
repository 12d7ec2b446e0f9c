#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "DisplayObject.h"

class Font;

enum class Alignment { kLeft, kCentre, kRight };

struct TextParams {
  std::string text{};
  double x = 0, y = 0;
  double width = 0;    ///< wraps the text; 0 keeps it on one line as wide as it needs
  double height = 0;   ///< 0 is as high as needed
  std::string font{};  ///< a file among the resources; empty is the system font
  double fontSize = 16;
  Alignment align = Alignment::kLeft;
};

/// A text. Its layout is the same on every screen; its letters are drawn as finely as the screen allows.
/// Width and height are right as soon as it is made and after every change, which leaves its anchor point in place.
class Text : public Tinted {
 public:
  explicit Text(const TextParams& params);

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

 private:
  /// A letter, by the start of its baseline in the box.
  struct Letter {
    char32_t sign;
    double x, y;
  };
  void layOut();
  /// Moves all letters from the next one on into a new line, and answers where that begins.
  std::size_t wrap(std::size_t lineStart, std::size_t next, double baseline);
  void align();

  TextParams params;
  Font& font;
  std::vector<Letter> letters;
  double boxWidth = 0, boxHeight = 0;
};
