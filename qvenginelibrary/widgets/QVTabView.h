#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "LivingGroup.h"
#include "QVStyle.h"
#include "SoundInfo.h"

/// A row or a column of tabs, and the content of the one that was pressed last. A content is made when it is to show,
/// and ends when another takes its place.
///
///     insert(make<QVTabView>({.buttons = {{.label = "COINS", .defaultStyle = "tab", .selectedStyle = "tabOpen"}, ...},
///                             .contentCallback = [this](std::size_t number) { return newShelf(number); }}));
class QVTabView : public LivingGroup {
 public:
  struct Tab {
    std::string label{};
    std::optional<StyleOf<ButtonStyle>> defaultStyle{}, selectedStyle{};
    std::optional<GroupedSound> sound{};                  ///< played when it is pressed
    ButtonStateParams defaultParams{}, selectedParams{};  ///< of the two looks, what the tab doesn't say
  };
  enum class Direction { kHorizontal, kVertical };
  struct ButtonViewParams {
    double x = 0, y = 0;
    Direction orientation = Direction::kHorizontal;
    std::size_t zIndex = 2;  ///< 1 is the bottom
    std::optional<ImageParams> backgroundImage{};
  };
  struct ContentViewParams {
    double x = 0, y = 0;
    std::size_t zIndex = 1;
    std::optional<ImageParams> backgroundImage{};
  };
  struct Params {
    std::vector<Tab> buttons{};
    ButtonViewParams buttonViewParams{};
    ContentViewParams contentViewParams{};
    Point buttonOffset{};  ///< the gap between two tabs
    std::size_t initialContentIndex = 1;
    bool ignoreReferencePoint = false;  ///< contents lie by their own origins instead of their top left corners
    /// Makes the content of a tab, or nothing: then the tab stays as it is.
    std::function<Ref<DisplayObject>(std::size_t)> contentCallback{};
    Callback<QVTabView&, DisplayObject&> onInsert{}, onRemove{};  ///< after it is shown; before it ends
  };

  explicit QVTabView(Params params);

  // Tabs have numbers from 1.

  /// Shows the tab and its content, if it has any.
  void setContentIndex(std::size_t number);
  /// Marks the tab, and leaves the content as it is.
  void selectButton(std::size_t number) { deselectAllButtons(number); }
  void deselectAllButtons(std::size_t exceptNumber = 0);
  void insertTabViewContent(const Ref<DisplayObject>& content);
  void removeTabViewContent();
  const Ref<DisplayObject>& getContent() const { return content; }

  const std::vector<Ref<StateButton>>& getButtons() const { return buttons; }

 private:
  void addButtons();
  void press(std::size_t number);

  const Params params;
  const Ref<LivingGroup> contentView;
  const Ref<Group> buttonView;
  std::vector<Ref<StateButton>> buttons;
  Ref<DisplayObject> content, leaving;  // the latter while `onRemove` hears of it
};
