#pragma once

#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "Bar.h"
#include "EnumNames.h"
#include "QVScreenDimensions.h"

enum class LoadingBarAnimation { kLoadingBarAnimationMove, kLoadingBarAnimationScale };
inline constexpr const char* kLoadingBarAnimationNames[] = {"kLoadingBarAnimationMove", "kLoadingBarAnimationScale"};
constexpr Names<LoadingBarAnimation> namesOf(LoadingBarAnimation) { return kLoadingBarAnimationNames; }

/// How far something has come between a lowest and a highest value. Several fills may race for it.
///
///     const auto bar = insert(make<QVLoadingBar>({.y = 200, .fillImages = {{.image = kFill, .speed = 0.5}},
///                                                 .mask = "assets/General/mask_loading_bar.png"}));
///     bar->setValue(40, true);
class QVLoadingBar : public Bar {
 public:
  struct Fill;
  /// An animation of one's own: puts a fill to a fraction, at once or by something that it hands to the bar's
  /// `startTransition`, and calls the last argument when that is done.
  using OwnAnimation =
      std::function<void(QVLoadingBar& bar, const Fill& fill, double fraction, bool animated, Callback<> onComplete)>;
  using Animation = std::variant<LoadingBarAnimation, OwnAnimation>;

  /// What is absent is that of the bar.
  struct FillParams {
    ImageParams image{};
    double speed = 0;  ///< units per millisecond; at 0 it is always there at once
    std::optional<Animation> animation{};
    std::optional<double> fillInsetLeft{}, fillInsetTop{}, fillInsetRight{}, fillInsetBottom{};
    std::optional<double> maxXScale{}, minXScale{}, maxYScale{}, minYScale{};
  };

  struct Params {
    double x = centerX, y = screenTop;
    std::optional<ImageParams> backgroundImage{}, foregroundImage{};
    std::vector<FillParams> fillImages{};
    double initialValue = 0;
    double minValue = 0, maxValue = 100;  ///< the lowest may be the greater number
    double fillOffsetX = 0, fillOffsetY = 0;
    double fillInsetLeft = 0, fillInsetTop = 0, fillInsetRight = 0, fillInsetBottom = 0;  ///< outwards
    double maxXScale = 1, minXScale = 0.001, maxYScale = 1, minYScale = 0.001;
    double fillAnchorX = 0.5, fillAnchorY = 0.5;
    std::optional<ReferencePoint> fillReferencePoint{};  ///< in place of the anchor
    std::string mask{};                                  ///< of all fills
    Mask maskProperties{};                               ///< how it lies there
    double speed = 1;                                    ///< times that of each fill
    Point orientation{1, 0};                             ///< where it fills to, by its signs
    Animation animation{};
    Easing transition{};
  };

  struct Fill {
    Ref<Image> image;
    double speed;
    Animation animation;
    BarTravel place, scale;
  };

  explicit QVLoadingBar(Params params);

  /// The callback comes when every fill has arrived. A change that still runs goes on beside the new one: `stop` it
  /// before, if only the new one is to count.
  void setValue(double value, bool animated = false, Callback<> onComplete = {});
  /// The same by a fraction, which may lie beyond 0 and 1.
  void setPercent(double percent, bool animated = false, Callback<> onComplete = {});
  double value() const { return shownValue; }
  double percent() const { return shownPercent; }

  const Params params;
  std::vector<Fill> fillImages;
  Ref<Image> background, foreground;

 private:
  Fill newFill(const FillParams& fill, Group& layer) const;
  void show(const Fill& fill, double fraction, bool animated, const Callback<>& onComplete);

  double shownValue = 0, shownPercent = 0;
};
