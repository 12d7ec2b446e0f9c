#pragma once

#include "ContentStack.h"
#include "QVStyle.h"

/// The base of all popups: a question, a shop, a result over a screen.
///
///     struct PopupFarewellParams { std::string question{}; };   // PopupFarewell says: using Params = ...
///
///     PopupFarewell::PopupFarewell(ContentStack& host, const Params& params) : Popup(host) {
///       constexpr Frame kFrame{.y = -20, .height = 180};
///       insertShade();
///       insertBox(params.question, kFrame);
///       insertCloseButton(kFrame);   // the phone's back key does the same
///       insert(QVStyle->newButton("exitLevelOk", {.y = 48, .id = "btLeave", .onRelease = [this] { finish(); }}));
///     }
///
/// One without parameters says `struct Params {};`.
/// Its origin is the middle of the screen. The stack shows it; it fades in then, and out again when it has finished.
/// The callback of `finish` does not come when the whole stack is emptied meanwhile.
class Popup : public Content {
 public:
  explicit Popup(ContentStack& host);

  /// As its close button does. Nothing happens without one, and while the popup comes or goes.
  void goBack();

 protected:
  struct Frame {
    double x = 0, y = 0;  ///< of the middle of the box
    double width = 290, height = 300;
    const char* titleStyle = "BoxTitleHolder";

    constexpr double top() const { return y - height / 2; }
  };

  // What popups have in common, from the bottom to the top.

  /// A dark violet shade over the whole screen. It takes all touches that nothing above it takes, and tells of them.
  void insertShade(Callback<> onTouch = {});
  /// A box with its title on the upper edge.
  Ref<Box> insertBox(const std::string& title, const Frame& frame);
  /// Leaves without a choice, as does the phone's back key.
  Ref<WidgetButton> insertCloseButton(const Frame& frame);
  /// A light plate across the box. What is inserted into it counts from its middle.
  Ref<Group> insertRow(const char* style, double rowY, double rowHeight = 68);
  /// For what has a place of its own on the screen, as the counters have.
  template <class T>
  Ref<T> insertInPlace(Ref<T> child) {
    child->x -= x;
    child->y -= y;
    return insert(child);
  }

  /// It has faded in, or will not any more.
  virtual void onShown() {}

  ContentStack& stack;  ///< where it lies, and others are pushed

 private:
  void appear() final;
  void disappear(Callback<> onGone) final;

  Callback<> onBackKey;
};
