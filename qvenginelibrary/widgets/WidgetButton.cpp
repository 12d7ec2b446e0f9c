#include "WidgetButton.h"

#include <algorithm>
#include <string_view>

#include "Application.h"
#include "ButtonFace.h"

namespace {

constexpr double kLabelSize = 14;
constexpr Colour kLabelColour(0), kPressedLabelColour(1);

// An embossed label has a light edge below and a dark one above.
constexpr double kEmboss = 0.5;
constexpr Colour kLightEdge{1, 0.6}, kDarkEdge{0, 0.6};

// What a button is called when nobody has named it.
constexpr std::string_view kUsualIds[] = {"widget_button", "bt"};

Ref<TextObject> makeText(const ButtonStyle& style, const std::string& label) {
  TextObject::Params params{.text = label,
                            .width = style.labelWidth,
                            .height = style.labelHeight,
                            .font = style.font,
                            .fontSize = style.fontSize.value_or(kLabelSize),
                            .align = style.labelAlign.value_or(Alignment::kCentre)};
  if (!style.emboss) return make<TextObject>(params);
  params.shadowOffset = {{0, -kEmboss}, {0, kEmboss}};
  auto text = make<TextObject>(params);
  text->textShadows[0]->fill = kDarkEdge;
  text->textShadows[1]->fill = kLightEdge;
  return text;
}

}  // namespace

ButtonEvent::ButtonEvent(const TouchEvent& touch, WidgetButton& touched, bool isWithin)
    : TouchEvent(touch), button(touched), withinBounds(isWithin) {
  target = &touched;
}

// --- how it looks ---------------------------------------------------------------------------------------------------

WidgetButton::WidgetButton(const ButtonStyle& style, Params shown)
    : Widget(shown.id),
      style(style),
      content(std::move(shown)),
      text(makeText(style, content.label)),
      face(ButtonFace::make(style, *this)),
      isEnabled(style.isEnabled) {
  if (!face && !style.textOnly) return;  // a style without any look shows nothing
  insert(text);
  if (content.extraContent) addExtraContent(*content.extraContent);
  show(false);
  placeLabel();
  addListener("touch", *this, &WidgetButton::touch);
}

WidgetButton::~WidgetButton() = default;

std::string WidgetButton::label() const { return std::ranges::count(kUsualIds, id) == 0 ? id : std::string(); }

double WidgetButton::width() const { return face ? face->width : text->width(); }
double WidgetButton::height() const { return face ? face->height : text->height(); }

Transform WidgetButton::transform() const {
  return DisplayObject::transform() * Transform{1, 0, 0, 1, -anchorX * width(), -anchorY * height()};
}

void WidgetButton::addExtraContent(const ButtonExtraContent& extra) {
  const auto extraView = insert(extra.zIndex.value_or(numChildren() + 1), make<Group>());
  const Point place = face ? face->extraPlace : Point{width() / 2, height() / 2};
  extraView->x = place.x;
  extraView->y = place.y;
  const auto add = [&](const ButtonExtraContent::Part& part) {
    check(part.group != nullptr, "ERROR: newButton: extraContent group expected, got nil");
    extraView->insert(part.group);
    part.group->x = part.xOffset;
    part.group->y = part.yOffset;
  };
  if (extra.over) add(*extra.over);
  add(extra.default_);
}

void WidgetButton::setLabel(const std::string& label) {
  text->setText(label);
  placeLabel();
}

void WidgetButton::placeLabel() {
  const double half = text->width() * text->xScale / 2;
  if (!face) {
    text->x = text->width() / 2;
    text->y = text->height() / 2;
    return;
  }
  switch (style.labelAlign.value_or(Alignment::kCentre)) {
    case Alignment::kLeft:
      text->x = face->labelLeft + half;
      break;
    case Alignment::kCentre:
      text->x = face->width / 2;
      break;
    case Alignment::kRight:
      text->x = face->labelRight - half;
      break;
  }
  text->x += style.labelXOffset;
  text->y = face->labelY + style.labelYOffset;
}

void WidgetButton::setFillColor(const Colour& colour) {
  if (face) {
    face->setFillColor(colour);
  } else {
    text->setFillColor(colour);
  }
}

void WidgetButton::setStrokeColor(const Colour& colour) {
  if (face) face->setStrokeColor(colour);
}

void WidgetButton::show(bool asPressed) {
  if (isDestroyed()) return;
  pressed = asPressed;
  if (face) face->show(pressed);
  const LabelScale scale = style.labelScale.during(pressed);
  text->setFillColor(style.labelColor.during(pressed, pressed ? kPressedLabelColour : kLabelColour));
  text->xScale = scale.xScale;
  text->yScale = scale.yScale;
  if (content.extraContent && content.extraContent->over) {
    content.extraContent->default_.group->isVisible = !pressed;
    content.extraContent->over->group->isVisible = pressed;
  }
}

// --- what it does ---------------------------------------------------------------------------------------------------

/// A press may have hidden the button, as one does that changes its state. The finger is on it all the same.
bool WidgetButton::isUnder(Point finger) const {
  const DisplayObject* const part = face && face->touchedPart ? face->touchedPart.get() : this;
  return isVisible ? app().touches.isOn(*part, finger) : part->contentBounds().contains(finger);
}

bool WidgetButton::touch(const TouchEvent& touch) {
  const Ref<WidgetButton> alive(this);
  const bool isLast = touch.phase == TouchPhase::kEnded || touch.phase == TouchPhase::kCancelled;
  if (!isEnabled) {
    if (isHeld && isLast) loseFocus();
    return true;
  }
  ButtonEvent event(touch, *this, isUnder({touch.x, touch.y}));
  if (touch.phase == TouchPhase::kBegan) {
    press(event);
  } else if (isHeld && isLast) {
    release(event);
  } else if (isHeld) {
    follow(event);
  }
  if (content.onEvent && !content.onPress && !content.onRelease) {
    if (event.phase == TouchPhase::kEnded && !event.withinBounds) event.phase = TouchPhase::kCancelled;
    tell(content.onEvent, event);
  }
  return true;
}

void WidgetButton::press(ButtonEvent& event) {
  show(true);
  isHeld = true;  // first: what the press opens may take the finger away again
  if (event.id) app().touches.setFocus(*this, event.id);
  if (!content.onEvent) tell(content.onPress, event);
  if (!isOnStage()) loseFocus();  // the press has taken the button away
}

void WidgetButton::follow(ButtonEvent& event) {
  if (pressed != event.withinBounds) show(event.withinBounds);
  if (!content.onEvent) tell(content.onDrag, event);
}

void WidgetButton::release(ButtonEvent& event) {
  if (event.withinBounds && !content.onEvent) tell(content.onRelease, event);
  loseFocus();
}

void WidgetButton::loseFocus() {
  show(false);
  isHeld = false;
  app().touches.releaseFocusOf(*this);
}

void WidgetButton::tell(const Callback<ButtonEvent&>& callback, ButtonEvent& event) {
  // An error must not leave the button pressed.
  if (!isSilent) app().guard([&] { callback(event); });
}
