#include "QVStyle-v1.h"

#include "Shapes.h"

// --- pictures -------------------------------------------------------------------------------------------------------

Ref<Image> StyleFactoryV1::newImage(const ImageParams& params) {
  const bool isKnown = params.builder || params.imageSheet || (params.width > 0 && params.height > 0);
  return isKnown ? StyleFactory::newImage(params) : nullptr;
}

Ref<Image> StyleFactoryV1::newGradient(const StyleOf<GradientStyle>& style, const GradientParams& params) {
  Ref<Image> gradient = StyleFactory::newGradient(style, params);
  placeWidget(*gradient, {});
  return gradient;
}

Ref<DisplayObject> StyleFactoryV1::newBackground(const StyleOf<BackgroundStyle>& style,
                                                 const BackgroundParams& params) {
  Ref<DisplayObject> background = StyleFactory::newBackground(style, params);
  if (const auto colour = background.as<Rect>()) placeWidget(*colour, {});
  return background;
}

// --- panels ---------------------------------------------------------------------------------------------------------

namespace {
void centreAt(Group& frame, double x, double y) {
  frame.centreOnChildren();
  frame.x = x;
  frame.y = y;
}
}  // namespace

Ref<Group> StyleFactoryV1::newBorder(const StyleOf<BorderStyle>& style, const BorderParams& params) {
  Ref<Group> border = StyleFactory::newBorder(style, params);
  centreAt(*border, params.x, params.y);
  return border;
}

Ref<Box> StyleFactoryV1::newBox(const StyleOf<BoxStyle>& wanted, const BoxParams& params) {
  BoxStyle style = getStyle(wanted, &StyleSheet::box, "newBox", params.styleSheet);
  BackgroundStyle background{.color = style.color};
  if (style.background) background = getStyle(*style.background, &StyleSheet::background, "newBackground");
  const bool isBare = !background.tiled && !background.image && !background.color;
  if (isBare) background.color = Colour();  // which goes again: a box is made with one
  style.background = background;
  Ref<Box> box = StyleFactory::newBox(style, params);
  if (box->border) centreAt(*box->border, 0, 0);
  if (isBare) std::exchange(box->background, nullptr)->destroy();
  return box;
}

Ref<Holder> StyleFactoryV1::newHolder(const StyleOf<HolderStyle>& style, const HolderParams& params) {
  Ref<Holder> holder = StyleFactory::newHolder(style, params);
  holder->label->translate(-holder->background->x, -holder->background->y);
  holder->background->x = holder->background->y = 0;
  return holder;
}

Ref<LevelBar> StyleFactoryV1::newLevelBar(const StyleOf<LevelBarStyle>& style, const LevelBarParams& params) {
  Ref<LevelBar> bar = StyleFactory::newLevelBar(style, params);
  bar->staysBusy = true;
  bar->setPercentComplete(params.initialPercent);
  return bar;
}

Ref<ScrollList> StyleFactoryV1::newTableView(const StyleOf<TableViewStyle>& wanted, ScrollListParams params,
                                             const SheetChoice& styleSheet) {
  TableViewStyle style = getStyle(wanted, &StyleSheet::tableView, "newTableView", styleSheet);
  style.headerPreviousOffSet = params.headerPreviousOffSet;
  style.headerNextOffSet = params.headerNextOffSet;
  params.leftBorder = params.rightBorder = params.topBorder = params.bottomBorder = std::nullopt;
  return StyleFactory::newTableView(style, std::move(params));
}

// --- buttons --------------------------------------------------------------------------------------------------------

namespace {
/// A button that has both kinds would call neither.
template <class Params>
void preferOnEvent(Params& params) {
  if (params.onEvent) params.onPress = params.onRelease = {};
}
}  // namespace

Ref<WidgetButton> StyleFactoryV1::newButton(const StyleOf<ButtonStyle>& wanted, const ButtonParamsV1& params) {
  const ButtonStyle style = getStyle(wanted, &StyleSheet::buttons, "getButtonParamsForStyle", params.styleSheet);
  ButtonParams content{.label = params.label,
                       .x = params.x,
                       .y = params.y,
                       .labelWidth = params.labelWidth,
                       .labelHeight = params.labelHeight,
                       .id = params.id,
                       .onPress = params.onPress,
                       .onRelease = params.onRelease,
                       .onDrag = params.onDrag,
                       .onEvent = params.onEvent};
  preferOnEvent(content);
  Ref<WidgetButton> button = StyleFactory::newButton(style, content);
  DisplayObject* const label = button->child(button->numChildren());
  if (label && style.labelReferencePoint) {
    const Point anchor = convertReferencePointConstantsToAnchor(*style.labelReferencePoint);
    label->anchorX = anchor.x;
    label->anchorY = anchor.y;
  }
  if (!params.onReleaseOutside || params.onEvent) return button;
  button->addListener("touch", [onReleaseOutside = params.onReleaseOutside](const TouchEvent& touch) {
    auto& touched = static_cast<WidgetButton&>(*touch.target);
    // Beside the button it hears only of a finger that came down on it.
    if (touch.phase != TouchPhase::kEnded || app().touches.isOn(touched, {touch.x, touch.y})) return;
    ButtonEvent event(touch, touched, false);
    onReleaseOutside(event);
  });
  return button;
}

Ref<StateButton> StyleFactoryV1::newStateButton(StateButtonParams params) {
  for (ButtonStateParams& state : params.states) preferOnEvent(state);
  return StyleFactory::newStateButton(params);
}
