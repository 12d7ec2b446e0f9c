#pragma once

#include <optional>
#include <string>

#include "ButtonTwoImages.h"
#include "Handle.h"
#include "Image.h"

/// The edges that make letters look embossed, as strong as the colour of the letters asks for.
Colour highlightFor(const Colour& letters);
Colour shadowFor(const Colour& letters);

/// A text that was cut into lines by their number of characters.
class Paragraph : public Group {
 public:
  std::string text;  ///< all lines, one after the other
};

/// Buttons, texts and pictures that need no style sheet. What stands on the game's screens comes from `QVStyle`.
///
///     insert(QVUI->newButton({.defaultSrc = "close.png", .onRelease = [this] { close(); }}));
class PlainConstructors {
 public:
  struct LabelBounds {
    double left = 0, top = 0, width = 0, height = 0;
  };
  struct LabelParams {
    std::string text{};
    std::optional<LabelBounds> bounds{};  ///< without them nothing is shown
    std::string font{};
    double size = 20;
    ByteColour textColor{};
    Alignment align = Alignment::kCentre;  ///< in the width; the text begins at the top
    bool shadow = false;
    double shadowOffSetY = 1;
  };
  struct ParagraphParams {
    std::string font{};
    double size = 20;
    double lineHeight = 1;  ///< in sizes
    ByteColour textColor{};
    Alignment align = Alignment::kLeft;  ///< the lines begin, end or have their middle at the origin
  };
  struct LetteringParams {
    std::string text{};
    double x = 0, y = 0;
    std::string fontName{};
  };

  Ref<ButtonTwoImages> newButton(ButtonTwoImages::Params params) const;
  /// One line. It keeps its place when the text changes.
  Ref<TextObject> newLabel(const LabelParams& params) const;
  /// No line has more characters than `width`, but for a word that is longer. A line feed between two blanks ends one.
  Ref<Paragraph> newParagraph(const std::string& text, std::size_t width, const ParagraphParams& params) const;
  /// A picture that fills the screen, from a file that tablets and Android have in sizes of their own. Nothing when it
  /// is missing.
  Ref<Image> newImageAllRect(Group& group, const std::string& file, double width, double height) const;
  /// From now on the global name stands for the font.
  void registerGlobalFont(const std::string& fontName, const std::string& globalName) const;
  /// A text in a bitmap font, in the font's own size.
  Ref<Text> createLettering(const LetteringParams& params) const;
};

inline constexpr Handle<PlainConstructors> QVUI{"qvenginelibrary.QVUI"};
