#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "Group.h"
#include "TextInput.h"

/// What a text input looks like: its lines and the caret. All places in the text are counted in bytes.
class TextInputView : public Group {
 public:
  /// The letters from `composedFrom` to the caret are underlined.
  TextInputView(const TextInput::Params& input, std::size_t composedFrom, std::size_t caret);

  /// The place that lies so many lines below the caret, or above it.
  std::size_t placeBelowCaret(int lines) const;
  void showCaret(bool isShown) { caretBar->isVisible = isShown; }

 private:
  struct Line {
    std::size_t start, end;
    double left = 0, top = 0;
  };
  void breakLines();
  void breakWord(std::size_t start, std::size_t end);
  void placeLines();
  Ref<DisplayObject> addBar(double left, double top, double width, double height);
  /// A part of the text as it shows, on one line.
  Ref<Text> part(std::size_t start, std::size_t end) const;
  std::size_t lineOf(std::size_t place) const;
  double xOf(std::size_t place) const;

  const TextInput::Params params;
  const std::size_t caret;
  const double lineHeight;
  std::vector<Line> lines;
  Ref<DisplayObject> caretBar;
};
