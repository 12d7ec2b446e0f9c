#pragma once

#include <functional>
#include <string>
#include <vector>

#include "QVText.h"

/// Lines of text at a fixed distance. A line that is not needed any more is hidden and kept.
class LineSpacedText : public Group {
 public:
  LineSpacedText(std::function<Ref<TextObject>()> newLine, double lineSpacing);

  Ref<TextObject> addLine();
  /// By its number from 1; one that there is not yet is added at the end.
  void setLineText(std::size_t index, const std::string& text);
  void clearLine(std::size_t index);
  /// Cuts the text at its line ends; empty lines vanish.
  void setText(const std::string& text);
  void setFillColor(const Colour& colour);

  std::vector<Ref<TextObject>> lines;

 private:
  const std::function<Ref<TextObject>()> newLine;
  const double lineSpacing;
};
