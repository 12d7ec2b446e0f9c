#include "ButtonTwoImages.h"

#include "Image.h"
#include "QVUI.h"

namespace {

// Where the edges of embossed letters lie.
constexpr Point kHighlightOffset{1.5, 1.5}, kShadowOffset{-1, -1};

Ref<DisplayObject> pictureOf(const PictureSource& source, double width, double height) {
  if (const auto* object = std::get_if<Ref<DisplayObject>>(&source)) return *object;
  const std::string& file = std::get<std::string>(source);
  if (file.empty()) return {};
  const Ref<Image> image = width > 0 && height > 0 ? Image::fromFile(file, width, height) : Image::fromFile(file);
  check(image != nullptr, "ERROR: newButton: image file " + file + " expected, got nil");
  return image;
}

}  // namespace

ButtonTwoImages::ButtonTwoImages(Params shown)
    : params(std::move(shown)),
      defaultImage(insert(pictureOf(params.defaultSrc, params.defaultX, params.defaultY))),
      overImage(insert(pictureOf(params.overSrc, params.overX, params.overY))),
      labels(insert(make<Group>())),
      config(touchConfig()) {
  check(defaultImage != nullptr, "ERROR: newButton: defaultSrc expected, got nil");
  anchorChildren = true;
  x = params.x;
  y = params.y;
  if (overImage) {
    overImage->alpha = params.overAlpha;
    overImage->xScale = overImage->yScale = params.overScale;
  }
  show(false);
  if (!params.text.empty()) setText(params.text);
  qvbutton.setTouchAreaPosition(face.centre().x, face.centre().y);
}

// --- how it looks ---------------------------------------------------------------------------------------------------

void ButtonTwoImages::setText(const std::string& text) {
  params.text = text;
  if (!plainText && !bitmapText) addLabel();
  if (plainText) plainText->setText(text);
  if (bitmapText) bitmapText->setText(text);
}

void ButtonTwoImages::addLabel() {
  if (params.isBitmapFont) {
    bitmapText = labels->insert(QVUI->createLettering(
        {.text = params.text, .x = params.offsetX, .y = params.offsetY, .fontName = params.font}));
    bitmapText->fill = params.textColor;
    bitmapText->xScale = bitmapText->yScale = params.fontScale;
    return;
  }
  TextObject::Params letters{.font = params.font, .fontSize = params.size};
  if (params.emboss) letters.shadowOffset = {kShadowOffset, kHighlightOffset};
  plainText = labels->insert(make<TextObject>(letters));
  plainText->anchorChildren = false;  // the letters themselves stand in the middle, whatever lies around them
  plainText->x = params.offsetX;
  plainText->y = params.offsetY;
  plainText->setFillColor(params.textColor);
  if (!params.emboss) return;
  plainText->textShadows[0]->fill = shadowFor(params.textColor);
  plainText->textShadows[1]->fill = highlightFor(params.textColor);
}

void ButtonTwoImages::show(bool isOver) {
  defaultImage->isVisible = !isOver || !overImage;
  if (overImage) overImage->isVisible = isOver;
}

void ButtonTwoImages::setPressed(bool isNowPressed) {
  if (pressed == isNowPressed) return;
  pressed = isNowPressed;
  show(pressed != selected);

  // The label follows the pictures.
  if (!overImage) return;
  const DisplayObject &resting = selected ? *overImage : *defaultImage, &held = selected ? *defaultImage : *overImage;
  labels->alpha = resting.alpha;
  labels->xScale = pressed && resting.xScale != 0 ? held.xScale / resting.xScale : 1;
  labels->yScale = pressed && resting.yScale != 0 ? held.yScale / resting.yScale : 1;
}

void ButtonTwoImages::setSelected(bool isNowSelected) {
  selected = isNowSelected;
  show(selected);
}

// --- what it does ---------------------------------------------------------------------------------------------------

ButtonConfig ButtonTwoImages::touchConfig() {
  return {.width = face.width(),
          .height = face.height(),
          .isSlidOnto = false,
          .graphics = {.pressed = [this] { setPressed(true); }, .released = [this] { setPressed(false); }},
          .action = {.onPress = [this](TouchEvent& touch) { tell(Phase::kPress, params.onPress, touch); },
                     .onReleaseInBounds =
                         [this](TouchEvent& touch) {
                           setPressed(false);
                           tell(Phase::kRelease, params.onRelease, touch);
                         }}};
}

void ButtonTwoImages::setActive(bool active) {
  if (!active) qvbutton.cancelTouch();
  qvbutton.setActive(active);
}

void ButtonTwoImages::tell(Phase phase, const Callback<TouchEvent&>& callback, TouchEvent& touch) {
  if (!params.onEvent) return callback(touch);
  const Bounds place = contentBounds();
  params.onEvent({phase, *this, touch.x - place.xMin, touch.y - place.yMin});
}
