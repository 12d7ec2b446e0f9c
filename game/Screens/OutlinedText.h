#pragma once

#include "QVStyle.h"

/// The same letters with an edge around them, so that they can be read on anything.
inline TextStyle outlined(TextStyle style, double width, const Colour& colour = {0}) {
  const double slant = width * 0.7;
  style.shadowStyle = TextStyle{.font = style.font, .size = style.size, .color = colour};
  style.shadowOffset = {{-width, 0},      {width, 0},      {0, -width},     {0, width},
                        {-slant, -slant}, {slant, -slant}, {-slant, slant}, {slant, slant}};
  return style;
}
inline TextStyle outlined(const char* style, double width, const Colour& colour = {0}) {
  return outlined(QVStyle->getStyle<TextStyle>(style, &StyleSheet::text, "outlined"), width, colour);
}
