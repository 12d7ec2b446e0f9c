#include "QVStyle.h"

#include "Console.h"
#include "Format.h"
#include "QVI18n.h"

// --- style sheets ---------------------------------------------------------------------------------------------------

StyleFactory::StyleFactory() {
  static_cast<void>(*QVText);
  static_cast<void>(*QVI18n);  // chooses the language before anything is written
}

void StyleFactory::configureDefaultStyleSheet(const std::string& module) {
  const Value loaded = app().modules.require(module);
  check(loaded.peek<StyleSheet>(),
        formatText("ERROR : QVStyle : configureDefaultStyleSheet - module path %s returned %s instead of a table",
                   injectiveToString(module), injectiveToString(loaded)));
  defaultSheet = loaded;
}

void StyleFactory::configureDefaultStyleSheet(StyleSheet sheet) { defaultSheet = std::move(sheet); }

const StyleSheet* StyleFactory::defaultStyleSheet() {
  if (defaultSheet.isAbsent() && configQVStyle.isKnown()) defaultSheet = app().modules.load(configQVStyle.moduleName());
  return defaultSheet.peek<StyleSheet>();
}

const StyleSheet* StyleFactory::getStyleSheet(const SheetChoice& choice) {
  if (choice.sheet) return choice.sheet;
  if (choice.module.empty()) return defaultStyleSheet();
  const Value loaded = app().modules.require(choice.module);
  const StyleSheet* sheet = loaded.peek<StyleSheet>();  // the module keeps it
  check(sheet, formatText("ERROR : QVStyle : getStyleSheet - module path %s returned %s instead of a table",
                          injectiveToString(choice.module), injectiveToString(loaded)));
  return sheet;
}

namespace {
std::string shownId(const Key& id) { return id.isNumber() ? id.toText() : injectiveToString(id.text()); }
}  // namespace

void StyleFactory::failWithoutStyle(const Key& id, const std::string& asking) {
  throw Error(formatText("ERROR : QVStyle : %s - Style ID %s gave rise to non-table style nil", asking, shownId(id)));
}

// --- texts ----------------------------------------------------------------------------------------------------------

struct StyleFactory::TextLook {
  TextObject::Params letters;
  Colour color, shadowColor;

  template <class T>
  Ref<T> colour(Ref<T> text) const {
    text->setFillColor(color);
    text->setShadowTextColor(shadowColor);
    return text;
  }
};

namespace {

template <class Params>
Point anchorOf(const Params& params) {
  return params.referencePoint ? convertReferencePointConstantsToAnchor(*params.referencePoint)
                               : Point{params.anchorX, params.anchorY};
}

template <class T, class Params>
Ref<T> place(Ref<T> text, const Params& params) {
  const Point anchor = anchorOf(params);
  text->anchorX = anchor.x;
  text->anchorY = anchor.y;
  text->x = params.x;
  text->y = params.y;
  return text;
}

}  // namespace

template <class Params>
StyleFactory::TextLook StyleFactory::getTextLook(const StyleOf<TextStyle>& wanted, const Params& params,
                                                 const std::string& asking,
                                                 const std::vector<Point>& usualShadowOffset) {
  const TextStyle style = getStyle(wanted, &StyleSheet::text, asking, params.styleSheet);
  TextLook look{.letters = {.width = params.width, .height = params.height, .font = style.font, .align = params.align},
                .color = style.color.value_or(Colour()),
                .shadowColor = {}};
  if (style.size) look.letters.fontSize = *style.size;
  const auto& wantedShadow = params.shadowStyle ? params.shadowStyle : style.shadowStyle;
  if (!wantedShadow) return look;
  const std::optional<TextStyle> shadow = findStyle(*wantedShadow, &StyleSheet::text, params.styleSheet);
  if (!shadow) {
    app().console.print(formatText("WARNING : QVStyle : %s (shadow) - Style Id %s gave rise to non-table style nil",
                                   asking, shownId(*wantedShadow->id)));
    return look;
  }
  look.letters.shadowOffset = params.shadowOffset.empty() ? style.shadowOffset : params.shadowOffset;
  if (look.letters.shadowOffset.empty()) look.letters.shadowOffset = usualShadowOffset;
  check(!look.letters.shadowOffset.empty(), "ERROR : QVStyle : " + asking + " - a shadow needs an offset");
  look.letters.shadowFont = shadow->font;
  look.letters.shadowSize = shadow->size;
  look.shadowColor = shadow->color.value_or(Colour());
  return look;
}

Ref<TextObject> StyleFactory::buildText(TextLook look, const StyledTextParams& params) {
  look.letters.text = params.label;
  return place(look.colour(make<TextObject>(look.letters)), params);
}

Ref<TextObject> StyleFactory::newText(const StyleOf<TextStyle>& style, const StyledTextParams& params) {
  StyledTextParams shown = params;
  if (params.localize && !params.label.empty()) shown.label = QVI18n->t(params.label, params.labelOptions);
  TextLook look = getTextLook(style, params, "newText");
  if (look.letters.shadowOffset.empty()) look.letters.colorForCharacter = params.colorForCharacter;
  return buildText(std::move(look), shown);
}

Ref<TextObject> StyleFactory::newMultilineText(const StyleOf<TextStyle>& style, const StyledTextParams& params) {
  return buildText(getTextLook(style, params, "newMultilineText"), params);
}

Ref<TextObject> StyleFactory::newAlignedText(const StyleOf<TextStyle>& wanted, const StyledTextParams& params) {
  TextStyle style = getStyle(wanted, &StyleSheet::text, "newAlignedText", params.styleSheet);
  style.shadowStyle.reset();
  return newText(style, {.label = params.label,
                         .x = params.x,
                         .y = params.y,
                         .width = params.width,
                         .height = params.height,
                         .anchorX = params.anchorX,
                         .anchorY = params.anchorY,
                         .referencePoint = params.referencePoint});
}

Ref<UpdatableText> StyleFactory::newUpdatableText(const StyleOf<TextStyle>& style, const UpdatableTextParams& params) {
  const TextLook look = getTextLook(style, params, "newUpdatableText", {{0, 0}});
  return place(look.colour(make<UpdatableText>(params.value, params.stringFormat, look.letters)), params);
}

Ref<LineSpacedText> StyleFactory::newLineSpacedText(const StyleOf<TextStyle>& style,
                                                    const LineSpacedTextParams& params) {
  const TextLook look = getTextLook(style, params, "newMultilineText");
  const auto newLine = [look, anchorX = anchorOf(params).x] {
    Ref<TextObject> line = look.colour(make<TextObject>(look.letters));
    line->anchorX = anchorX;
    return line;
  };
  auto text = make<LineSpacedText>(newLine, params.lineSpacing);
  text->setText(params.label);
  return place(text, params);
}
