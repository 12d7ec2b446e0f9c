#pragma once

#include <vector>

#include "BitmapFont.h"
#include "Text.h"

/// A text put together from the pictures of a font, wherever any other text may stand.
///
/// It wraps between words at its width, and inside a word that is too long for a line. In a box that is higher than the
/// text the lines stand in the middle. One pixel of the font is a unit at the size `base` + 1. Characters that the font
/// lacks leave no gap.
class BitmapText : public Text {
 public:
  /// Without a font it stays empty. A `fontSize` of 0 is the font's `base`; `font` does not count.
  BitmapText(Ref<BitmapFont> font, const Params& params);

  const Ref<BitmapFont>& font() const { return bitmapFont; }
  void setFont(Ref<BitmapFont> font);
  Alignment alignment() const { return params.align; }
  void setAlignment(Alignment alignment);

  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;

 protected:
  ~BitmapText() override;
  void layOut() override;

 private:
  struct ColouredLetter {
    Piece piece;
    Colour colour;
  };

  Ref<BitmapFont> bitmapFont;
  // From the top left of the box.
  std::vector<Piece> letters;
  std::vector<ColouredLetter> colouredLetters;  ///< by `colorForCharacter`, whatever the fill
};
