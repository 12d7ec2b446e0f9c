#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "Files.h"
#include "Geometry.h"
#include "Handle.h"
#include "Image.h"
#include "ImageSheets.h"
#include "QVI18n.h"
#include "QVParallax.h"
#include "ScrollView.h"
#include "Text.h"

// of QVUtil.h
enum class Axis;
enum class ReferencePoint;

// What a style sheet is made of. A style says how an element looks; screens name it and say only what is on it.
//
//     StyleSheet sheet;
//     sheet.text = {{"popupTitle", {.font = "gamefont", .size = 30, .color = Colour(0)}}};
//     sheet.buttons = {{"playButton", {.imageSheet = kGeneralSheet,
//                                      .defaultImage = "bt_play_notpressed",
//                                      .overImage = "bt_play_pressed"}}};

/// A style where one is asked for: its identifier in the sheet, the style itself, or a function that makes one. Without
/// any of them it is the style 1. Inside a panel's style, identifiers are always those of the default sheet.
template <class Style>
class StyleOf {
 public:
  StyleOf() : id(1) {}
  template <class Id>
  requires(std::is_constructible_v<Key, Id> && !std::same_as<std::remove_cvref_t<Id>, StyleOf>)
      StyleOf(const Id& identifier)
      : id(identifier) {}
  template <class Given>
  requires std::same_as<Given, Style> StyleOf(Given style) : own(std::make_shared<const Style>(std::move(style))) {}
  template <class Builder>
  requires(!std::same_as<Builder, StyleOf> && std::invocable<Builder&>) StyleOf(Builder builder)
      : builder(std::move(builder)) {}

  std::optional<Key> id{};  ///< to be looked up
  std::shared_ptr<const Style> own{};
  std::function<Style()> builder{};
};

// --- pictures ---

/// A frame of a sheet, or a picture file at the given size.
struct ImageParams {
  std::string name{};  ///< of the frame, or of the file when there is no sheet
  SheetSource imageSheet{};
  double x = 0, y = 0;
  double width = 0, height = 0;  ///< of a file; a frame has its own size
  double rotation = 0;
  std::optional<Colour> color{};
  bool localize = false;                  ///< takes the sheet of the player's language, if that has the frame
  bool useEngineMetatable = false;        ///< a trimmed frame measures only what is drawn
  std::function<Ref<Image>()> builder{};  ///< makes the picture; nothing else here counts then
};

/// One picture again and again, in a line, a column or a block.
struct TiledImageParams {
  ImageParams image{};
  double width = 0, height = 0;                               ///< what is to be covered
  int horizontalTiles = 0, verticalTiles = 0;                 ///< at least so many
  double tileOffsetX = 0, tileOffsetY = 0;                    ///< between the tiles; negative ones overlap
  bool constrainScale = false;                                ///< keeps the tiles' size, and so may cover more
  bool mirrorHorizontally = false, mirrorVertically = false;  ///< every second one
};

/// A rectangle that a texture fills again and again. Sizes that are absent are those of the frame.
struct TexturedImageParams {
  ImageParams image{};
  std::optional<double> width{}, height{};
  std::optional<double> tileWidth{}, tileHeight{};            ///< of one repetition
  bool mirrorHorizontally = false, mirrorVertically = false;  ///< every second repetition
};

// --- the sections ---

struct TextStyle {
  std::string font{};             ///< empty is the system's
  std::optional<double> size{};   ///< usually 16; that of the text, where this is how its shadow looks
  std::optional<Colour> color{};  ///< usually white
  std::optional<StyleOf<TextStyle>> shadowStyle{};  ///< how the copies behind the text look
  std::vector<Point> shadowOffset{};                ///< where they lie, one copy each: `{{4, 4}}`
};

enum class GradientDirection { kUp, kDown, kLeft, kRight };

struct GradientStyle {
  Colour initialColor{};
  Colour finalColor{0, 0, 0, 0};
  GradientDirection orientation = GradientDirection::kUp;
};

/// The first that is given: tiles, a picture that covers the screen, or a colour.
struct BackgroundStyle {
  std::optional<TiledImageParams> tiled{};
  std::optional<ImageParams> image{};
  std::optional<Colour> color{};
  double width = 0, height = 0;  ///< of tiles and colours, where the call gives none
  bool constrainScale = false;   ///< the picture keeps its own size
};

/// One edge or corner of a frame: the first that is given of tiles, a stretched picture, a textured strip and a
/// picture.
struct BorderPiece {
  std::optional<TiledImageParams> tiled{};
  std::optional<TexturedImageParams> textured{};
  ImageParams image{};
  bool scaled = false;                      ///< stretches the picture to the length
  std::optional<double> width{}, height{};  ///< the length; absent is all between the insets
  double insetLeft = 0, insetTop = 0, insetRight = 0, insetBottom = 0;
  double xScale = 1, yScale = 1;  ///< -1 mirrors: one picture serves for all corners
};

struct BorderStyle {
  std::optional<BorderPiece> topBorder{}, bottomBorder{}, leftBorder{}, rightBorder{};
  std::optional<BorderPiece> topLeftCorner{}, topRightCorner{}, bottomRightCorner{}, bottomLeftCorner{};
};

/// A look of a button, and the one while it is pressed, if that differs: `.labelColor = {Colour(0), Colour(1)}`. What
/// is absent is as usual for such a button.
template <class Look>
struct ButtonLook {
  std::optional<Look> default_{}, over{};

  explicit operator bool() const { return default_ || over; }
  Look during(bool isPressed, const Look& usual = {}) const {
    return (isPressed && over ? over : default_).value_or(usual);
  }
};

struct LabelScale {
  double xScale = 1, yScale = 1;
};

enum class ButtonShape { kRectangle, kRoundedRectangle, kCircle, kPolygon };

/// A button is drawn by two frames, by nine slices of its own size, by picture files, by a shape, or by its label
/// alone.
struct ButtonStyle {
  SheetSource imageSheet{};
  std::string defaultImage{}, overImage{};  ///< the frames of the released and the pressed button, which has their size
  bool localize = false;                    ///< takes the sheet of the player's language, if that has both frames

  std::optional<double> width{}, height{};

  // The nine slices, each released and pressed.
  std::string topLeftImage{}, topLeftOverImage{};
  std::string topMiddleImage{}, topMiddleOverImage{};
  std::string topRightImage{}, topRightOverImage{};
  std::string middleLeftImage{}, middleLeftOverImage{};
  std::string middleImage{}, middleOverImage{};
  std::string middleRightImage{}, middleRightOverImage{};
  std::string bottomLeftImage{}, bottomLeftOverImage{};
  std::string bottomMiddleImage{}, bottomMiddleOverImage{};
  std::string bottomRightImage{}, bottomRightOverImage{};

  std::string font{};
  std::optional<double> fontSize{};  ///< usually 14; 12 on a `ButtonOld`
  ButtonLook<Colour> labelColor{};   ///< usually black, and white while pressed; always black on a `ButtonOld`
  ButtonLook<LabelScale> labelScale{};
  double labelWidth = 0, labelHeight = 0;  ///< the box in which the label wraps; 0 is as wide as it needs
  std::optional<Alignment> labelAlign{};   ///< usually the centre; the left in the box of a `ButtonOld`
  double labelXOffset = 0, labelYOffset = 0;
  std::optional<ReferencePoint> labelReferencePoint{};  ///< only of `QVStyle_v1`: lies where the label's middle would
  bool emboss = false;
  bool isEnabled = true;

  std::string defaultFile{}, overFile{};
  Directory baseDir = Directory::kResource;

  std::optional<ButtonShape> shape{};
  double cornerRadius = 4, radius = 50;
  std::vector<Point> vertices{};  ///< around the middle of the polygon
  ButtonLook<Colour> fillColor{}, strokeColor{};
  double strokeWidth = 0;

  bool textOnly = false;
};

struct BoxInset {
  double left = 0, top = 0, right = 0, bottom = 0;
};

/// A panel: a background or a colour inside its insets, and a frame around all of it.
struct BoxStyle {
  std::optional<StyleOf<BackgroundStyle>> background{};
  std::optional<Colour> color{};
  BoxInset inset{};
  std::optional<StyleOf<BorderStyle>> border{};
};

/// A picture with a text that changes.
struct HolderStyle {
  ImageParams image{};
  StyleOf<TextStyle> text{};
  std::optional<StyleOf<TextStyle>> shadowText{};
  std::vector<Point> shadowOffset{};
  double textWidth = 0, textHeight = 0;
  Alignment align = Alignment::kLeft;
  double anchorX = 0.5, anchorY = 0.5;             ///< of the text
  std::optional<ReferencePoint> referencePoint{};  ///< in place of the anchors
  double xOffset = 0, yOffset = 0;                 ///< where the anchor stands, from the middle of the picture
};

/// A strip with a text, across the top of a screen.
struct HeaderStyle {
  std::optional<TiledImageParams> tiled{};
  std::optional<ImageParams> image{};
  StyleOf<TextStyle> text{};
  std::optional<StyleOf<TextStyle>> shadowText{};
  std::vector<Point> shadowOffset{};
  double textWidth = 0, textHeight = 0;
  Alignment textAlign = Alignment::kLeft;
  double xOffset = 0, yOffset = 0;
};

/// The dots that say which page is shown.
struct PageMarkerStyle {
  ImageParams defaultImage{}, overImage{};
};

/// A level's number and a bar beside it. The fill shows where the mask is white.
struct LevelBarStyle {
  StyleOf<TextStyle> text{};
  ImageParams background{}, fill{};
  std::string mask{};  ///< a picture file, one pixel a unit
};

/// How it scrolls and what is behind it. Its sizes are the caller's, and so is its place, unless `x` and `y` say it.
using ScrollViewStyle = ScrollView::Params;

/// A scroll list. What the borders, the offsets and the mask mean is told by its own parameters.
struct TableViewStyle {
  std::optional<Axis> orientation{};  ///< without one there is no list
  std::string mask{};                 ///< a picture file
  std::optional<double> maskX{}, maskY{};
  double xOffset = 0, yOffset = 0;
  bool disableFocus = false;
  std::optional<double> leftBorder{}, rightBorder{}, topBorder{}, bottomBorder{};
  double headerPreviousOffSet = 0, headerNextOffSet = 0;
};

/// Its surfaces, and how they move.
using ParallaxStyle = QVParallax::Params;

/// Styles of one kind by their identifiers.
template <class Style>
using StyleSection = std::map<Key, Style>;

struct StyleSheet {
  StyleSection<TextStyle> text{};
  StyleSection<GradientStyle> gradient{};
  StyleSection<BackgroundStyle> background{};
  StyleSection<ParallaxStyle> parallax{};
  StyleSection<BorderStyle> border{};
  StyleSection<ButtonStyle> buttons{};
  StyleSection<HeaderStyle> header{};
  StyleSection<BoxStyle> box{};
  StyleSection<HolderStyle> holder{};
  StyleSection<PageMarkerStyle> pageMarker{};
  StyleSection<LevelBarStyle> levelBar{};
  StyleSection<ScrollViewStyle> scrollView{};
  StyleSection<TableViewStyle> tableView{};
  StyleSection<Value> cell{};           ///< whatever the code that fills a list's cells wants to know
  std::vector<ImageParams> tutorial{};  ///< one picture a page
};

/// Copies whose pictures come from the sheet of the player's language, if there is one that has them all.
ImageParams lt(ImageParams image, const LocaleChoice& choice = {});
ButtonStyle lt(ButtonStyle style, const LocaleChoice& choice = {});

/// Takes from the other sheet what this one doesn't say. A member that has its usual value counts as not said.
void complete(StyleSheet& sheet, const StyleSheet& other);
/// The values of a module and of those of the same name for the player's language, the nearest first.
std::vector<Value> localizedModules(const std::string& module, const LocaleChoice& choice = {});

/// The sheet of a module, changed by those for the player's language, which say only what differs.
template <class Sheet = StyleSheet>
Sheet localizeStylesheet(const std::string& module, const LocaleChoice& choice = {}) {
  Sheet sheet;
  for (const Value& loaded : localizedModules(module, choice)) {
    if (const Sheet* found = loaded.peek<Sheet>()) complete(sheet, *found);
  }
  return sheet;
}

/// The sheet of the game, which binds it. It serves wherever no other sheet is named.
inline constexpr Handle<StyleSheet> configQVStyle{"configQVStyle"};
