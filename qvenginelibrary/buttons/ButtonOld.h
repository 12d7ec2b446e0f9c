#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ButtonSkin.h"
#include "QVStyle.h"

/// Two pictures, one for each look, with a label and more on them. They come from a button style that names two frames,
/// or two files and a size.
class ButtonBaseOld : public ButtonSkin {
 public:
  struct Params {
    std::string label{};
    double x = 0, y = 0;
    std::optional<double> width{}, height{};  ///< of what can be touched; absent is that of the pressed look
    StyleOf<ButtonStyle> style{};
    SheetChoice styleSheet{};
    std::optional<double> pressedLabelXOffset{}, pressedLabelYOffset{};  ///< absent is as while released
    std::string id{};                                                    ///< scripts tap it by that, or by its label
    /// Stands on it in both looks, or only while it is released if there is an `over`.
    std::optional<ButtonExtraContent> extraContent{};
    Callback<TouchEvent&> pressEffect{}, releaseEffect{};  ///< in place of the change of the pictures
    Callback<TouchEvent&> onPress{};
    Callback<TouchEvent&> onRelease{}, onReleaseInBounds{};  ///< the finger is lifted on it; the first one counts
    Callback<TouchEvent&> onReleaseOutBounds{};
    Callback<TouchEvent&> onCrossToInBounds{}, onCrossToOutBounds{};
    Callback<TouchEvent&> onEvent{};  ///< each event, after the others
  };

  explicit ButtonBaseOld(Params params);

  void setLabel(const std::string& label);
  std::string label() const override { return id.empty() ? text : id; }

  const Ref<Group> released, pressed;  ///< what shows in one look only

 private:
  void addExtraContent(const ButtonExtraContent& extra);
  void addLabels(const ButtonStyle& style, const Params& params);

  const Ref<Group> overlay;  ///< what always shows
  const std::string id;
  std::string text;
  std::vector<Ref<TextObject>> labels;
};

///     keypad->insert(make<ButtonOld>({.label = "7", .style = "AnswerNumber", .onRelease = [this] { type('7'); }}));
using ButtonOld = TouchedSkin<ButtonBaseOld>;
