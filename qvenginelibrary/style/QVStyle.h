#pragma once

#include <map>
#include <string>
#include <vector>

#include "Callback.h"
#include "ImageSheets.h"
#include "LineSpacedText.h"
#include "QVScreenDimensions.h"
#include "QVStateButton.h"
#include "QVText.h"
#include "QVUtil.h"
#include "StateImage.h"
#include "StateKey.h"
#include "StylePanels.h"
#include "StyleSheet.h"
#include "TiledImage.h"
#include "WidgetButton.h"

/// Which sheet a style is looked up in: the default one, a module that has one, or one that the caller keeps for as
/// long as the call takes.
class SheetChoice {
 public:
  SheetChoice() = default;
  SheetChoice(const char* path) : module(path) {}
  SheetChoice(std::string path) : module(std::move(path)) {}
  SheetChoice(const StyleSheet& sheet) : sheet(&sheet) {}

  std::string module{};
  const StyleSheet* sheet = nullptr;
};

// --- what an element shows, and where ---

struct StyledTextParams {
  std::string label{};
  double x = 0, y = 0;
  double width = 0, height = 0;  ///< wraps the text; 0 is as wide and as high as it needs
  Alignment align = Alignment::kLeft;
  double anchorX = 0.5, anchorY = 0.5;
  std::optional<ReferencePoint> referencePoint{};     ///< in place of the anchors
  std::optional<StyleOf<TextStyle>> shadowStyle{};    ///< in place of those of the style
  std::vector<Point> shadowOffset{};                  ///< a shadow needs one, here or in the style
  bool localize = false;                              ///< the label is a key of the string tables
  Record labelOptions{};                              ///< fills the places in the translation
  std::map<std::size_t, Colour> colorForCharacter{};  ///< as those of `Text`; not of a text with shadows
  SheetChoice styleSheet{};
};

struct LineSpacedTextParams {
  std::string label{};
  double x = 0, y = 0;
  double width = 0, height = 0;  ///< of each line
  double lineSpacing = 20;
  Alignment align = Alignment::kLeft;
  double anchorX = 0.5, anchorY = 0.5;
  std::optional<ReferencePoint> referencePoint{};  ///< in place of the anchors
  std::optional<StyleOf<TextStyle>> shadowStyle{};
  std::vector<Point> shadowOffset{};
  SheetChoice styleSheet{};
};

struct UpdatableTextParams {
  double value = 0;
  double x = 0, y = 0;
  double width = 0, height = 0;
  std::string stringFormat = "%d";
  Alignment align = Alignment::kLeft;
  double anchorX = 0.5, anchorY = 0.5;
  std::optional<ReferencePoint> referencePoint{};  ///< in place of the anchors
  std::optional<StyleOf<TextStyle>> shadowStyle{};
  std::vector<Point> shadowOffset{};  ///< without one, here or in the style, a shadow lies straight beneath
  SheetChoice styleSheet{};
};

/// A run of frames by their names in the sheet.
struct FrameSequence {
  std::string name{};
  std::vector<std::string> frames{};  ///< `numberedImageNames("star%02d", 1, 12)` gives long ones
  double time = 0;                    ///< of the whole run in milliseconds; 0 is a still picture
  int loopCount = kForever;           ///< runs in all
  LoopDirection loopDirection = LoopDirection::kForward;
};

struct SpriteParams {
  SheetSource imageSheet{};
  double x = 0, y = 0;
  std::vector<FrameSequence> sequences{};  ///< the first one shows
};

struct TiledSpriteParams {
  SheetSource imageSheet{};
  double width = 0, height = 0;  ///< what is to be covered
  std::vector<FrameSequence> sequenceData{};
  std::string sequenceName{};
  double tileOffsetX = 0, tileOffsetY = 0;
};

struct GradientParams {
  double width = screenWidth, height = screenHeight;
  SheetChoice styleSheet{};
};

struct BackgroundParams {
  double width = 0, height = 0;  ///< 0 is the style's
  SheetChoice styleSheet{};
};

struct BorderParams {
  double x = centerX, y = centerY;
  double width = screenWidth, height = screenHeight;
  SheetChoice styleSheet{};
};

struct BoxParams {
  double x = centerX, y = centerY;  ///< of a screen; the middle of a popup is 0, 0
  double width = screenWidth, height = screenHeight;
  SheetChoice styleSheet{};
};

struct HolderParams {
  std::string label{};
  double x = screenRight, y = screenTop;
  SheetChoice styleSheet{};
};

struct HeaderParams {
  std::string label{};
  double x = centerX, y = screenTop;
  double width = 0, height = 0;  ///< of tiles; 0 is the style's
  SheetChoice styleSheet{};
};

struct PageMarkerParams {
  int pageNumber = 0;  ///< how many pages there are
  double x = centerX, y = screenBottom;
  double xOffset = 10, yOffset = 0;  ///< from one dot to the next
  SheetChoice styleSheet{};
};

struct LevelBarParams {
  std::string levelStringFormat = "LEVEL %02d";
  int initialLevel = 1;
  double initialPercent = 0;
  double x = centerX, y = centerY;
  double xOffset = 5, yOffset = -3;  ///< of the bar's left side from the right end of the text
  double minX = 0, maxX = 0;         ///< where the fill lies behind its mask when the bar is empty, and when it is full
  SheetChoice styleSheet{};
};

struct ScrollViewParams {
  double left = screenLeft, top = screenTop;
  double width = screenWidth, height = screenHeight;
  double scrollWidth = 0, scrollHeight = 0;  ///< of all that can be scrolled into the view
  SheetChoice styleSheet{};
};

struct ButtonParams {
  std::string label{};
  double x = 0, y = 0;
  std::optional<double> width{}, height{};  ///< these four in place of the style's
  std::optional<double> labelWidth{}, labelHeight{};
  std::optional<Alignment> labelAlign{};
  std::string id = "bt";
  std::optional<ButtonExtraContent> extraContent{};
  SheetChoice styleSheet{};
  Callback<ButtonEvent&> onPress{}, onRelease{}, onDrag{}, onEvent{};
};

/// One state of a state button, and the button that stands for it. Its size is the style's.
struct ButtonStateParams {
  StateKey state{};
  StyleOf<ButtonStyle> style{};
  std::string label{};
  std::optional<double> labelWidth{}, labelHeight{};  ///< these three where the style has none
  std::optional<Alignment> labelAlign{};
  std::string id = "bt";
  std::optional<ButtonExtraContent> extraContent{};
  SheetChoice styleSheet{};
  Callback<ButtonEvent&> onPress{}, onRelease{}, onDrag{}, onEvent{};
};

struct StateButtonParams {
  double x = 0, y = 0;
  std::vector<ButtonStateParams> states{};
  StateKey initialState = 1;  ///< by its name, or by its place in the list
};

struct StateImageParams {
  SheetSource imageSheet{};
  double x = 0, y = 0;
  std::vector<std::pair<StateKey, std::string>> states{};  ///< the frame of each state
  StateKey initialState{};
};
/// A copy whose pictures come from the sheet of the player's language, if that has the frames of all states.
StateImageParams lt(StateImageParams image, const LocaleChoice& choice = {});

class LevelBar;
class ScrollList;
struct ScrollListParams;

/// Makes whatever stands on a screen from the style that the screen names. The caller inserts it.
///
///     auto box = insert(QVStyle->newBox("defaultBox", {.x = 0, .y = 0, .width = 290, .height = 180}));
///     box->insert(QVStyle->newText("popupTitle", {.label = "STAY?", .y = -40}));
class StyleFactory : public Counted {
 public:
  StyleFactory();

  /// From now on this sheet serves where none is named. Until then it is `configQVStyle`.
  void configureDefaultStyleSheet(const std::string& module);
  void configureDefaultStyleSheet(StyleSheet sheet);
  /// Nothing while there is none.
  const StyleSheet* defaultStyleSheet();

  // --- texts ---

  Ref<TextObject> newText(const StyleOf<TextStyle>& style, const StyledTextParams& params = {});
  /// A text that is meant to wrap at its width. It is never translated, and all its letters have one colour.
  Ref<TextObject> newMultilineText(const StyleOf<TextStyle>& style, const StyledTextParams& params = {});
  /// Only its label, place and size count: it begins at the left, and has no shadow.
  Ref<TextObject> newAlignedText(const StyleOf<TextStyle>& style, const StyledTextParams& params = {});
  /// A number that can count.
  Ref<UpdatableText> newUpdatableText(const StyleOf<TextStyle>& style, const UpdatableTextParams& params = {});
  Ref<LineSpacedText> newLineSpacedText(const StyleOf<TextStyle>& style, const LineSpacedTextParams& params = {});

  // --- pictures ---

  /// Raises an error when there is no such picture.
  Ref<Image> newImage(const ImageParams& params);
  /// Of the whole picture; nothing when it has neither a size nor a sheet.
  std::optional<ImageSize> getImageSize(const ImageParams& params) const;
  /// An animated picture; `play` starts it. Raises an error when the sheet lacks one of the frames.
  ///
  ///     QVStyle->newSprite({.imageSheet = kMapSheet, .sequences = {{.frames = {"flag1", "flag2"}, .time = 400}}})
  Ref<Sprite> newSprite(const SpriteParams& params);
  Ref<TiledImage> newTiledImage(const TiledImageParams& params);
  Ref<TiledSprite> newTiledSprite(const TiledSpriteParams& params);
  Ref<Container> newTiledTexturedImage(const TexturedImageParams& params);
  Ref<Image> newGradient(const StyleOf<GradientStyle>& style, const GradientParams& params = {});
  /// A picture that covers the screen.
  Ref<Image> newBackgroundImage(const ImageParams& params);
  /// Nothing when the style gives nothing to show, or a colour without a size.
  Ref<DisplayObject> newBackground(const StyleOf<BackgroundStyle>& style, const BackgroundParams& params = {});
  /// Surfaces that give depth by moving at different speeds; `start` sets them moving.
  Ref<QVParallax> newParallax(const StyleOf<ParallaxStyle>& style = {}, const SheetChoice& styleSheet = {});

  // --- panels ---

  Ref<Group> newBorder(const StyleOf<BorderStyle>& style, const BorderParams& params = {});
  Ref<Box> newBox(const StyleOf<BoxStyle>& style, const BoxParams& params = {});
  Ref<Holder> newHolder(const StyleOf<HolderStyle>& style, const HolderParams& params = {});
  Ref<Header> newHeader(const StyleOf<HeaderStyle>& style, const HeaderParams& params = {});
  Ref<PageMarker> newPageMarker(const StyleOf<PageMarkerStyle>& style, const PageMarkerParams& params = {});
  /// Its users include LevelBar.h.
  Ref<LevelBar> newLevelBar(const StyleOf<LevelBarStyle>& style = {}, const LevelBarParams& params = {});

  // --- lists ---

  Ref<ScrollView> newScrollView(const StyleOf<ScrollViewStyle>& style, const ScrollViewParams& params = {});
  /// A list of cells. Offsets and mask are the style's, borders the caller's where there are some. Nothing when the
  /// style has no orientation. Its users include QVScrollList.h.
  Ref<ScrollList> newTableView(const StyleOf<TableViewStyle>& style, ScrollListParams params,
                               const SheetChoice& styleSheet = {});
  /// For the code that fills the cells: `getCellStyle("level").get(LevelCell())`.
  Value getCellStyle(const StyleOf<Value>& style = {}, const SheetChoice& styleSheet = {});

  // --- buttons ---

  Ref<WidgetButton> newButton(const StyleOf<ButtonStyle>& style, const ButtonParams& params = {});
  Ref<StateButton> newStateButton(const StateButtonParams& params);
  Ref<StateImage> newStateImage(const StateImageParams& params);
  /// The style of a button, with the pictures of the player's language.
  ButtonStyle getButtonParamsForStyle(const StyleOf<ButtonStyle>& style, const SheetChoice& styleSheet = {});

  /// The style that is meant: `getStyle(style, &StyleSheet::buttons, "newButton")`. Without such a style it raises an
  /// error that names the asking operation.
  template <class Style>
  Style getStyle(const StyleOf<Style>& wanted, StyleSection<Style> StyleSheet::*section, const std::string& asking,
                 const SheetChoice& choice = {}) {
    std::optional<Style> style = findStyle(wanted, section, choice);
    if (!style) failWithoutStyle(*wanted.id, asking);
    return *std::move(style);
  }

 private:
  template <class Style>
  std::optional<Style> findStyle(const StyleOf<Style>& wanted, StyleSection<Style> StyleSheet::*section,
                                 const SheetChoice& choice) {
    if (wanted.own) return *wanted.own;
    if (wanted.builder) return wanted.builder();
    const StyleSheet* sheet = getStyleSheet(choice);
    if (!sheet) return std::nullopt;
    const auto found = (sheet->*section).find(*wanted.id);
    return found == (sheet->*section).end() ? std::nullopt : std::optional(found->second);
  }
  [[noreturn]] static void failWithoutStyle(const Key& id, const std::string& asking);
  const StyleSheet* getStyleSheet(const SheetChoice& choice);

  struct TextLook;
  template <class Params>
  TextLook getTextLook(const StyleOf<TextStyle>& style, const Params& params, const std::string& asking,
                       const std::vector<Point>& usualShadowOffset = {});
  static Ref<TextObject> buildText(TextLook look, const StyledTextParams& params);

  Value defaultSheet;
};

inline constexpr Handle<StyleFactory> QVStyle{"qvenginelibrary.QVStyle"};
