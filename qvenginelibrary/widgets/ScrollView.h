#pragma once

#include <optional>
#include <string>

#include "MomentumScrolling.h"
#include "QVTimer.h"
#include "Widget.h"

/// Where to scroll to, of the content's top left corner; what is absent stays.
struct ScrollToParams {
  std::optional<double> x{}, y{};
  double time = 400;
  Callback<> onComplete{};
};

enum class ScrollEnd { kTop, kBottom, kLeft, kRight };

/// A window onto content that is larger than it. The player drags and throws the content with a finger, and the program
/// can scroll it too. The view cannot be scaled.
///
///     auto list = insert(make<ScrollView>({.height = 300, .horizontalScrollDisabled = true}));
///     list->insert(row);
class ScrollView : public Container, public Widget, public TimerControls {
 public:
  struct Params {
    std::optional<double> x{}, y{};  ///< its centre, when both are given
    double left = 0, top = 0;        ///< its corner, when they are not
    double width = 320, height = 480;
    /// Of all that can be scrolled into the view; at least the size of the view.
    double scrollWidth = 0, scrollHeight = 0;
    std::string id = "widget_scrollView";
    /// How far the content can be away from the edges of the view. It begins `topPadding` below the upper one.
    double topPadding = 0, bottomPadding = 0, leftPadding = 0, rightPadding = 0;
    Colour backgroundColor{};
    bool hideBackground = false;
    bool horizontalScrollDisabled = false, verticalScrollDisabled = false;
    bool isLocked = false;
    double friction = 0.972;   ///< what a frame leaves of the speed
    double maxVelocity = 1.5;  ///< units per millisecond
    // These count for all scroll views from now on, see ScrollSettings.
    double scrollStopThreshold = 250;
    bool isBounceEnabled = true, autoHideScrollBar = true, hideScrollBar = false;
    ScrollBarOptions scrollBarOptions{};
    Callback<ScrollEvent&> listener{};
  };

  explicit ScrollView(Params params);
  ScrollView() : ScrollView(Params()) {}

  /// Adds content, on top or at a position from 1. Its place counts from the top left corner of the view.
  /// In the next frame the view gets a new scroll bar, which puts the content back to its start. So do
  /// `setScrollHeight` and `setIsLocked`. A `scrollToPosition` that begins in the same frame still gets where it is
  /// meant to.
  template <class T>
  Ref<T> insert(Ref<T> object) {
    return insert(contents->numChildren() + 1, std::move(object));
  }
  template <class T>
  Ref<T> insert(std::size_t position, Ref<T> object) {
    contents->insert(position, object);
    growWithContent();
    return object;
  }

  Point getContentPosition() const { return {view->x, view->y}; }
  /// What moves.
  const Ref<MomentumScrolling>& getView() const { return view; }
  Ref<Transition> scrollToPosition(const ScrollToParams& params);
  Ref<Transition> scrollTo(ScrollEnd end = ScrollEnd::kTop, double time = 400, Callback<> onComplete = {});

  // From the next frame on.
  void setScrollWidth(double width);
  void setScrollHeight(double height);
  /// Whether fingers move nothing. Unlocking lets them move it up and down, even if that was disabled.
  void setIsLocked(bool locked);

  /// Goes on with a touch that began on something else, most often a button in it, whose `onDrag` hands it over.
  void takeFocus(const TouchEvent& event);
  void loseFocus() override;
  const char* kindName() const override { return "scroll view"; }

 protected:
  void onDestroy() override;

 private:
  bool touch(const TouchEvent& event);
  void enterFrame(const FrameEvent& frame);
  void refuseScale(double& scale);
  Point contentSize() const;
  void growWithContent();
  void renewScrollBar();
  void buildScrollBar();

  const Callback<ScrollEvent&> listener;
  Ref<MomentumScrolling> view;
  Ref<Group> contents;
  Ref<ScrollBar> scrollBar;
  bool isLocked;
  bool hasBegun = false;  // the touch that it hears of
};
