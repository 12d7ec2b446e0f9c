#include "QVGraphicsUtils.h"

#include "LineSpacedText.h"
#include "Text.h"
#include "TiledImage.h"
#include "WidgetButton.h"

namespace {

/// Gives the object the colour if it is one of these kinds.
template <class... Kinds>
bool colourAs(DisplayObject& object, const Colour& colour) {
  const auto tryAs = [&](auto* kind) {
    if (kind) kind->setFillColor(colour);
    return kind != nullptr;
  };
  return (tryAs(dynamic_cast<Kinds*>(&object)) || ...);
}

template <class... Kinds>
bool isOneOf(const DisplayObject& object) {
  return (dynamic_cast<const Kinds*>(&object) || ...);
}

void colourAll(DisplayObject& object, const Colour& colour, bool withTexts) {
  if (!withTexts && isOneOf<Text, TextObject, LineSpacedText>(object)) return;
  if (auto* tinted = dynamic_cast<Tinted*>(&object)) {
    tinted->fill = colour;
  } else if (!colourAs<TextObject, LineSpacedText, TiledImage, WidgetButton>(object, colour)) {
    const auto* group = dynamic_cast<const Group*>(&object);
    for (std::size_t i = 1; group && i <= group->numChildren(); ++i) colourAll(*group->child(i), colour, withTexts);
  }
}

}  // namespace

void setGroupFillColor(DisplayObject& object, const Colour& colour) { colourAll(object, colour, true); }
void setGroupFillColorNoText(DisplayObject& object, const Colour& colour) { colourAll(object, colour, false); }

void setGroupBlendMode(DisplayObject& object, BlendMode blendMode) {
  const auto* group = dynamic_cast<const Group*>(&object);
  if (!group) object.blendMode = blendMode;
  for (std::size_t i = 1; group && i <= group->numChildren(); ++i) group->child(i)->blendMode = blendMode;
}
