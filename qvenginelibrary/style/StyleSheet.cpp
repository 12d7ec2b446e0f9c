#include "StyleSheet.h"

#include <algorithm>
#include <tuple>

#include "QVI18n.h"

namespace {

// What the styles are made of, for sheets that change only some of it. Every member stands here.
template <class Style>
constexpr std::tuple<> kMembers;

template <>
constexpr auto kMembers<ImageParams> = std::tuple(&ImageParams::name, &ImageParams::imageSheet, &ImageParams::x,
                                                  &ImageParams::y, &ImageParams::width, &ImageParams::height,
                                                  &ImageParams::rotation, &ImageParams::color, &ImageParams::localize,
                                                  &ImageParams::useEngineMetatable, &ImageParams::builder);
template <>
constexpr auto kMembers<TiledImageParams> = std::tuple(
    &TiledImageParams::image, &TiledImageParams::width, &TiledImageParams::height, &TiledImageParams::horizontalTiles,
    &TiledImageParams::verticalTiles, &TiledImageParams::tileOffsetX, &TiledImageParams::tileOffsetY,
    &TiledImageParams::constrainScale, &TiledImageParams::mirrorHorizontally, &TiledImageParams::mirrorVertically);
template <>
constexpr auto kMembers<TexturedImageParams> = std::tuple(&TexturedImageParams::image, &TexturedImageParams::width,
                                                          &TexturedImageParams::height, &TexturedImageParams::tileWidth,
                                                          &TexturedImageParams::tileHeight,
                                                          &TexturedImageParams::mirrorHorizontally,
                                                          &TexturedImageParams::mirrorVertically);
template <>
constexpr auto kMembers<TextStyle> = std::tuple(&TextStyle::font, &TextStyle::size, &TextStyle::color,
                                                &TextStyle::shadowStyle, &TextStyle::shadowOffset);
template <>
constexpr auto kMembers<GradientStyle> = std::tuple(&GradientStyle::initialColor, &GradientStyle::finalColor,
                                                    &GradientStyle::orientation);
template <>
constexpr auto kMembers<BackgroundStyle> = std::tuple(&BackgroundStyle::tiled, &BackgroundStyle::image,
                                                      &BackgroundStyle::color, &BackgroundStyle::width,
                                                      &BackgroundStyle::height, &BackgroundStyle::constrainScale);
template <>
constexpr auto kMembers<BorderPiece> = std::tuple(&BorderPiece::tiled, &BorderPiece::textured, &BorderPiece::image,
                                                  &BorderPiece::scaled, &BorderPiece::width, &BorderPiece::height,
                                                  &BorderPiece::insetLeft, &BorderPiece::insetTop,
                                                  &BorderPiece::insetRight, &BorderPiece::insetBottom,
                                                  &BorderPiece::xScale, &BorderPiece::yScale);
template <>
constexpr auto kMembers<BorderStyle> = std::tuple(&BorderStyle::topBorder, &BorderStyle::bottomBorder,
                                                  &BorderStyle::leftBorder, &BorderStyle::rightBorder,
                                                  &BorderStyle::topLeftCorner, &BorderStyle::topRightCorner,
                                                  &BorderStyle::bottomRightCorner, &BorderStyle::bottomLeftCorner);
template <class Look>
constexpr auto kMembers<ButtonLook<Look>> = std::tuple(&ButtonLook<Look>::default_, &ButtonLook<Look>::over);
template <>
constexpr auto kMembers<LabelScale> = std::tuple(&LabelScale::xScale, &LabelScale::yScale);
template <>
constexpr auto kMembers<ButtonStyle> = std::tuple(
    &ButtonStyle::imageSheet, &ButtonStyle::defaultImage, &ButtonStyle::overImage, &ButtonStyle::localize,
    &ButtonStyle::width, &ButtonStyle::height, &ButtonStyle::topLeftImage, &ButtonStyle::topLeftOverImage,
    &ButtonStyle::topMiddleImage, &ButtonStyle::topMiddleOverImage, &ButtonStyle::topRightImage,
    &ButtonStyle::topRightOverImage, &ButtonStyle::middleLeftImage, &ButtonStyle::middleLeftOverImage,
    &ButtonStyle::middleImage, &ButtonStyle::middleOverImage, &ButtonStyle::middleRightImage,
    &ButtonStyle::middleRightOverImage, &ButtonStyle::bottomLeftImage, &ButtonStyle::bottomLeftOverImage,
    &ButtonStyle::bottomMiddleImage, &ButtonStyle::bottomMiddleOverImage, &ButtonStyle::bottomRightImage,
    &ButtonStyle::bottomRightOverImage, &ButtonStyle::font, &ButtonStyle::fontSize, &ButtonStyle::labelColor,
    &ButtonStyle::labelScale, &ButtonStyle::labelWidth, &ButtonStyle::labelHeight, &ButtonStyle::labelAlign,
    &ButtonStyle::labelXOffset, &ButtonStyle::labelYOffset, &ButtonStyle::labelReferencePoint, &ButtonStyle::emboss,
    &ButtonStyle::isEnabled, &ButtonStyle::defaultFile, &ButtonStyle::overFile, &ButtonStyle::baseDir,
    &ButtonStyle::shape, &ButtonStyle::cornerRadius, &ButtonStyle::radius, &ButtonStyle::vertices,
    &ButtonStyle::fillColor, &ButtonStyle::strokeColor, &ButtonStyle::strokeWidth, &ButtonStyle::textOnly);
template <>
constexpr auto kMembers<BoxInset> = std::tuple(&BoxInset::left, &BoxInset::top, &BoxInset::right, &BoxInset::bottom);
template <>
constexpr auto kMembers<BoxStyle> = std::tuple(&BoxStyle::background, &BoxStyle::color, &BoxStyle::inset,
                                               &BoxStyle::border);
template <>
constexpr auto kMembers<HolderStyle> = std::tuple(&HolderStyle::image, &HolderStyle::text, &HolderStyle::shadowText,
                                                  &HolderStyle::shadowOffset, &HolderStyle::textWidth,
                                                  &HolderStyle::textHeight, &HolderStyle::align, &HolderStyle::anchorX,
                                                  &HolderStyle::anchorY, &HolderStyle::referencePoint,
                                                  &HolderStyle::xOffset, &HolderStyle::yOffset);
template <>
constexpr auto kMembers<HeaderStyle> = std::tuple(&HeaderStyle::tiled, &HeaderStyle::image, &HeaderStyle::text,
                                                  &HeaderStyle::shadowText, &HeaderStyle::shadowOffset,
                                                  &HeaderStyle::textWidth, &HeaderStyle::textHeight,
                                                  &HeaderStyle::textAlign, &HeaderStyle::xOffset,
                                                  &HeaderStyle::yOffset);
template <>
constexpr auto kMembers<PageMarkerStyle> = std::tuple(&PageMarkerStyle::defaultImage, &PageMarkerStyle::overImage);
template <>
constexpr auto kMembers<LevelBarStyle> = std::tuple(&LevelBarStyle::text, &LevelBarStyle::background,
                                                    &LevelBarStyle::fill, &LevelBarStyle::mask);
template <>
constexpr auto kMembers<ScrollBarOptions> = std::tuple(&ScrollBarOptions::sheet, &ScrollBarOptions::topFrame,
                                                       &ScrollBarOptions::middleFrame, &ScrollBarOptions::bottomFrame);
template <>
constexpr auto kMembers<ScrollViewStyle> =
    std::tuple(&ScrollViewStyle::x, &ScrollViewStyle::y, &ScrollViewStyle::topPadding, &ScrollViewStyle::bottomPadding,
               &ScrollViewStyle::leftPadding, &ScrollViewStyle::rightPadding, &ScrollViewStyle::backgroundColor,
               &ScrollViewStyle::hideBackground, &ScrollViewStyle::horizontalScrollDisabled,
               &ScrollViewStyle::verticalScrollDisabled, &ScrollViewStyle::isLocked, &ScrollViewStyle::friction,
               &ScrollViewStyle::maxVelocity, &ScrollViewStyle::scrollStopThreshold, &ScrollViewStyle::isBounceEnabled,
               &ScrollViewStyle::autoHideScrollBar, &ScrollViewStyle::hideScrollBar, &ScrollViewStyle::scrollBarOptions,
               &ScrollViewStyle::listener, &ScrollViewStyle::id);
template <>
constexpr auto kMembers<TableViewStyle> =
    std::tuple(&TableViewStyle::orientation, &TableViewStyle::mask, &TableViewStyle::maskX, &TableViewStyle::maskY,
               &TableViewStyle::xOffset, &TableViewStyle::yOffset, &TableViewStyle::disableFocus,
               &TableViewStyle::leftBorder, &TableViewStyle::rightBorder, &TableViewStyle::topBorder,
               &TableViewStyle::bottomBorder, &TableViewStyle::headerPreviousOffSet, &TableViewStyle::headerNextOffSet);
template <>
constexpr auto kMembers<ParallaxStyle> = std::tuple(&ParallaxStyle::layers, &ParallaxStyle::velocity,
                                                    &ParallaxStyle::orientation);

// --- completing a style from another one ---

template <class T>
concept HasMembers = !std::is_same_v<decltype(kMembers<T>), const std::tuple<>>;

template <class T>
bool isSaid(const T& value, const T& usual) {
  return !(value == usual);
}
bool isSaid(const SheetSource& sheet, const SheetSource&) { return static_cast<bool>(sheet); }
template <class Result>
bool isSaid(const std::function<Result()>& builder, const std::function<Result()>&) {
  return static_cast<bool>(builder);
}
template <class... Arguments>
bool isSaid(const Callback<Arguments...>& callback, const Callback<Arguments...>&) {
  return static_cast<bool>(callback);
}
bool isSaid(const std::vector<ParallaxLayer>& layers, const std::vector<ParallaxLayer>&) { return !layers.empty(); }
template <class Style>
bool isSaid(const StyleOf<Style>& style, const StyleOf<Style>& usual) {
  return style.own || style.builder || style.id != usual.id;
}

template <class T>
void complete(T& value, const T& other, const T& usual);

template <class T>
void complete(std::optional<T>& value, const std::optional<T>& other, const std::optional<T>& usual) {
  if constexpr (HasMembers<T>) {
    if (value && other) return complete(*value, *other, T());
  } else if (value && usual && !isSaid(*value, *usual)) {
    value.reset();
  }
  if (!value) value = other;
}

/// Takes from the other one what this one doesn't say.
template <class T>
void complete(T& value, const T& other, const T& usual) {
  if constexpr (HasMembers<T>) {
    std::apply([&](auto... member) { (complete(value.*member, other.*member, usual.*member), ...); }, kMembers<T>);
  } else if (!isSaid(value, usual)) {
    value = other;
  }
}

template <class Style>
void completeSection(StyleSection<Style>& section, const StyleSection<Style>& other) {
  for (const auto& [id, style] : other) {
    const auto [found, isNew] = section.try_emplace(id, style);
    if (!isNew) complete(found->second, style, Style());
  }
}

template <class... Style>
void completeSections(StyleSheet& sheet, const StyleSheet& other, StyleSection<Style> StyleSheet::*... section) {
  (completeSection(sheet.*section, other.*section), ...);
}

void completePages(std::vector<ImageParams>& pages, const std::vector<ImageParams>& other) {
  for (std::size_t page = 0; page < other.size(); ++page) {
    if (page < pages.size()) {
      complete(pages[page], other[page], ImageParams());
    } else {
      pages.push_back(other[page]);
    }
  }
}

}  // namespace

void complete(StyleSheet& sheet, const StyleSheet& other) {
  completeSections(sheet, other, &StyleSheet::text, &StyleSheet::gradient, &StyleSheet::background,
                   &StyleSheet::parallax, &StyleSheet::border, &StyleSheet::buttons, &StyleSheet::header,
                   &StyleSheet::box, &StyleSheet::holder, &StyleSheet::pageMarker, &StyleSheet::levelBar,
                   &StyleSheet::scrollView, &StyleSheet::tableView, &StyleSheet::cell);
  completePages(sheet.tutorial, other.tutorial);
}

std::vector<Value> localizedModules(const std::string& module, const LocaleChoice& choice) {
  std::vector<Value> found;
  for (const std::string& name : QVI18n->modulesOf(module, choice)) {
    if (app().modules.isKnown(name)) found.push_back(app().modules.require(name));
  }
  found.push_back(app().modules.require(module));
  return found;
}

// --- pictures with words in them ------------------------------------------------------------------------------------

ImageParams lt(ImageParams image, const LocaleChoice& choice) {
  image.imageSheet = QVI18n->ls({image.name}, image.imageSheet, choice);
  return image;
}

ButtonStyle lt(ButtonStyle style, const LocaleChoice& choice) {
  std::vector<std::string> frames{style.defaultImage, style.overImage};
  std::erase(frames, "");  // nine slices have neither
  style.imageSheet = QVI18n->ls(frames, style.imageSheet, choice);
  return style;
}
