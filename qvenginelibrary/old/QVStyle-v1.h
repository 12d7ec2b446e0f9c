#pragma once

#include "LevelBar.h"
#include "QVScrollList.h"
#include "QVStyle.h"

/// A button of the first factory. It stands in the middle of the screen, unless it is placed.
struct ButtonParamsV1 {
  std::string label{};
  double x = centerX, y = centerY;
  std::optional<double> labelWidth{}, labelHeight{};
  std::string id = "bt";
  SheetChoice styleSheet{};
  Callback<ButtonEvent&> onPress{}, onRelease{}, onReleaseOutside{}, onDrag{};
  Callback<ButtonEvent&> onEvent{};  ///< every phase, in place of the others
};

/// The first version of `QVStyle`. It has a default sheet of its own and reads the same styles; without other words an
/// operation does what it does there. What differs is where some things lie.
class StyleFactoryV1 final : public StyleFactory {
 public:
  /// Nothing when it has neither a sheet nor a size.
  Ref<Image> newImage(const ImageParams& params);
  /// Its top left corner lies at the origin, and so does that of a coloured background.
  Ref<Image> newGradient(const StyleOf<GradientStyle>& style, const GradientParams& params = {});
  Ref<DisplayObject> newBackground(const StyleOf<BackgroundStyle>& style, const BackgroundParams& params = {});

  /// Lies by the middle of all its pieces, wherever they stand out.
  Ref<Group> newBorder(const StyleOf<BorderStyle>& style, const BorderParams& params = {});
  /// Need not have a background.
  Ref<Box> newBox(const StyleOf<BoxStyle>& style, const BoxParams& params = {});
  /// Lies by the middle of its background, wherever its label reaches.
  Ref<Holder> newHolder(const StyleOf<HolderStyle>& style, const HolderParams& params = {});
  /// Is busy for its first frame, and stays busy when it is stopped while it fills.
  Ref<LevelBar> newLevelBar(const StyleOf<LevelBarStyle>& style = {}, const LevelBarParams& params = {});
  /// Its borders are those of the style alone.
  Ref<ScrollList> newTableView(const StyleOf<TableViewStyle>& style, ScrollListParams params,
                               const SheetChoice& styleSheet = {});
  Ref<WidgetButton> newButton(const StyleOf<ButtonStyle>& style, const ButtonParamsV1& params = {});
  /// Here, too, `onEvent` comes in place of the others.
  Ref<StateButton> newStateButton(StateButtonParams params);
};

inline constexpr Handle<StyleFactoryV1> QVStyle_v1{"qvenginelibrary.old.QVStyle-v1"};
