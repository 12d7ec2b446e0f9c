#pragma once

#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "Bar.h"
#include "EnumNames.h"
#include "QVText.h"

/// What shows how full a segment is: its fill moves, turns or grows, or the mask of all fills does.
enum class LifeBarAnimation {
  kLifeBarAnimationMove,
  kLifeBarAnimationMoveMask,
  kLifeBarAnimationScaleFill,
  kLifeBarAnimationScaleMask,
  kLifeBarAnimationRotate
};
inline constexpr const char* kLifeBarAnimationNames[] = {"kLifeBarAnimationMove", "kLifeBarAnimationMoveMask",
                                                         "kLifeBarAnimationScaleFill", "kLifeBarAnimationScaleMask",
                                                         "kLifeBarAnimationRotate"};
constexpr Names<LifeBarAnimation> namesOf(LifeBarAnimation) { return kLifeBarAnimationNames; }

/// A value shown by one or more segments of the same worth, which fill and empty one after the other.
///
///     const auto lives = insert(make<QVLifeBar>({.x = centerX, .y = 30,
///                                                .backgroundImage = kFrame,
///                                                .fillImages = {kGreen, kYellow, kRed},
///                                                .initialValue = 300,
///                                                .barValue = 100}));
///     lives->setValue(130, true);
class QVLifeBar : public Bar {
 public:
  /// An animation of one's own: puts a fill to a fraction, at once or by something that it hands to the bar's
  /// `startTransition`, and calls the last argument when that is done. Segments count from 0.
  using OwnAnimation =
      std::function<void(QVLifeBar& bar, std::size_t segment, double fraction, bool animated, Callback<> onComplete)>;

  struct Params {
    double x = 0, y = 0;
    std::optional<ImageParams> backgroundImage{}, foregroundImage{};
    std::vector<ImageParams> fillImages{};  ///< one a segment; the last one lies on top
    std::optional<std::string> mask{};      ///< of the fills; absent is the usual one, empty is none
    double initialValue = 0;
    double barValue = 0;    ///< of a full segment
    double totalValue = 0;  ///< for the label
    BoxInset fillInset{};   ///< of the way of a fill
    Point fillOffset{};
    Point fillScale{1, 1}, maskScale{1, 1};
    double fillAnchorX = 0.5, fillAnchorY = 0.5;
    std::optional<ReferencePoint> fillReferencePoint{};  ///< in place of the anchor
    double speed = 1;                                    ///< units, degrees or scales per millisecond; 0 takes 200 ms
    Point orientation{1, 0};                             ///< where it fills to, by its signs
    std::variant<LifeBarAnimation, OwnAnimation> animation{};
    Easing transition{};
    double initialAngle = 0, finalAngle = 0;  ///< of an empty and a full fill that turns

    // Of a bar with a label.
    StyleOf<TextStyle> labelStyle{};
    Point labelOffset{};
    std::string labelFormat = "%s/%s";  ///< joins the other two
    std::string valueLabelFormat = "%d", totalLabelFormat = "%d";
    std::optional<ReferencePoint> labelReferencePoint{};  ///< in place of the anchor
    double anchorX = 0.5, anchorY = 0.5;
  };

  explicit QVLifeBar(Params params);

  /// Shows the value, at once or step by step from what is shown. The callback comes when it is reached.
  virtual void setValue(double value, bool animated = false, Callback<> onComplete = {});
  /// The last one that was set, even if the bar is too short for it.
  double value() const { return shown; }

  const Params params;
  const Ref<Group> fillGroup;
  std::vector<Ref<Image>> fillImages;
  BarTravel travel;  ///< of every fill

 private:
  struct Step {
    std::size_t segment;
    double fraction;
  };
  void take(std::vector<Step> steps, bool animated, const Callback<>& onComplete);
  void show(const Step& step, bool animated, const Callback<>& onComplete);

  double shown = 0;
};

/// One that says its value and the total too: "120/500".
class LabeledLifeBar : public QVLifeBar {
 public:
  explicit LabeledLifeBar(Params params);

  void setValue(double value, bool animated = false, Callback<> onComplete = {}) override;
  void stop() override;
  void pause() override;
  void resume() override;

  const Ref<UpdatableText> label;
};
