#include "HudGoals.h"

#include <algorithm>

#include "Block.h"
#include "Colors.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVStyle.h"
#include "Sheets.h"

namespace {

constexpr double kPopTime = 200;

/// Where things to do stand, each with a number, or its check mark, beside or below its picture.
struct Arrangement {
  double distance;  ///< from one to the next
  Point picture, number;
  double numberSize, markScale;
  double creatureScale, beadsScale;
};
constexpr Arrangement kOne = {0, {-25, 0}, {15, 0}, 20, 2, 0.75, 1};
constexpr Arrangement kTwo = {58, {-12, 0}, {12, 0}, 18, 1.5, 0.6, 0.8};
constexpr Arrangement kThree = {38, {0, -8}, {0, 9}, 15, 1, 0.5, 0.8};

Ref<Image> newCheckMark(Point place, bool isThemed = true) {
  const auto mark = QVStyle->newImage({.name = "type_check", .imageSheet = kGameSheet, .x = place.x, .y = place.y});
  if (isThemed) {
    mark->fill = Colors::hudText[currentColorTheme()];
    mark->blendMode = BlendMode::kAdd;
  }
  mark->isVisible = false;
  return mark;
}

/// With its middle at the origin.
Ref<Block> newIcon(BlockType type, double size, double scale) {
  const auto icon = make<Block>(BlockParams{.type = type, .width = size, .height = size});
  icon->xScale = icon->yScale = scale;
  icon->x = icon->y = -scale * size / 2;
  return icon;
}

/// Grows, changes at its largest, and comes back.
void pop(LivingGroup& object, double scale, Callback<> atTurn) {
  object.transitionTo(object, {.xScale = scale,
                               .yScale = scale,
                               .time = kPopTime,
                               .transition = Easing::kInQuad,
                               .onComplete = [&object, atTurn] {
                                 atTurn();
                                 object.transitionTo(
                                     object,
                                     {.xScale = 1, .yScale = 1, .time = kPopTime, .transition = Easing::kOutQuad});
                               }});
}

// --- one thing of several ------------------------------------------------------------------------------------------

/// A picture, how many are still to do, and a check mark in the end.
class GoalIndicator : public LivingGroup {
 public:
  GoalIndicator(const Ref<DisplayObject>& icon, int required, const Arrangement& arrangement, bool isThemed)
      : amount(required) {
    insert(icon);
    icon->x += arrangement.picture.x;
    icon->y += arrangement.picture.y;
    text = insert(newHudNumber(arrangement.numberSize, arrangement.number));
    completedImage = insert(newCheckMark(arrangement.number, isThemed));
    completedImage->xScale = completedImage->yScale = arrangement.markScale;
  }

  void setValue(int value) {
    text->setValue(value, 100, 20, [this, value] { setComplete(value <= 0); });
  }
  void setComplete(bool state) {
    if (complete == state) return;
    complete = state;
    text->isVisible = !state;
    completedImage->isVisible = state;
    if (state) QVAudio->playSound(kSFXReachGoal);
  }

  int amount;  ///< that is required, or still to do

 private:
  Ref<Image> completedImage;
  Ref<UpdatableText> text;
  std::optional<bool> complete;
};

/// Up to three things in a row.
class GoalOfSeveral : public HudGoal {
 public:
  explicit GoalOfSeveral(std::size_t count) : arrangement(count == 1 ? kOne : count == 2 ? kTwo : kThree) {}

  void reset() override {
    for (const Ref<GoalIndicator>& indicator : indicators) {
      indicator->setComplete(false);
      indicator->setValue(indicator->amount);
    }
  }

 protected:
  void arrange() {
    double place = -arrangement.distance * static_cast<double>(indicators.size() - 1) / 2;
    for (const Ref<GoalIndicator>& indicator : indicators) {
      indicator->x = std::exchange(place, place + arrangement.distance);
    }
  }

  const Arrangement& arrangement;
  std::vector<Ref<GoalIndicator>> indicators;
};

// --- the kinds -----------------------------------------------------------------------------------------------------

class ScoreGoal final : public HudGoal {
 public:
  explicit ScoreGoal(int score) : goalScore(score) {
    const TextStyle title{.font = "gamefont", .size = 11, .color = {0.5}};
    insert(QVStyle->newText(title, {.label = "REACH THIS SCORE", .x = -1, .y = -8}))->main->blendMode = BlendMode::kAdd;
    text = insert(newHudNumber(13, {-1, 6}, "%d/" + std::to_string(goalScore)));
  }
  void update(const GoalProgress& progress) override { text->setValue(std::clamp(progress.score, 0, goalScore), 200); }
  void reset() override { text->setValue(0); }

 private:
  const int goalScore;
  Ref<UpdatableText> text;
};

class MatchGoal final : public GoalOfSeveral {
 public:
  explicit MatchGoal(const std::vector<GoalParams::Match>& matches) : GoalOfSeveral(matches.size()) {
    constexpr double kSize = 44;
    for (const auto& [type, amount] : matches) {
      types.push_back(type);
      indicators.push_back(
          insert(make<GoalIndicator>(newIcon(type, kSize, arrangement.creatureScale), amount, arrangement, false)));
    }
    arrange();
  }
  void update(const GoalProgress& progress) override {
    for (std::size_t i = 0; i < indicators.size(); ++i) {
      const auto matched = progress.matches.find(types[i]);
      const int done = matched == progress.matches.end() ? 0 : matched->second;
      indicators[i]->setValue(std::max(indicators[i]->amount - done, 0));
    }
  }

 private:
  std::vector<BlockType> types;
};

class ShapeGoals final : public GoalOfSeveral {
 public:
  explicit ShapeGoals(const std::vector<ShapeGoal>& shapes) : GoalOfSeveral(shapes.size()) {
    for (const auto& [shape, amount] : shapes) {
      const auto icon = QVStyle->newImage({.name = shape->image, .imageSheet = kGameHudSheet});
      icon->xScale = icon->yScale = arrangement.beadsScale;
      indicators.push_back(insert(make<GoalIndicator>(icon, amount, arrangement, true)));
    }
    arrange();
  }
  void update(const GoalProgress& progress) override {
    for (std::size_t i = 0; i < std::min(indicators.size(), progress.shapes.size()); ++i) {
      const int left = std::max(progress.shapes[i].amount, 0);
      indicators[i]->setValue(left);
      if (left != indicators[i]->amount) pop(*indicators[i], 1.25, {});
      indicators[i]->amount = left;
    }
  }
};

/// One number that changes with a pop, and a large check mark.
class CountedGoal : public HudGoal {
 public:
  CountedGoal(const Ref<DisplayObject>& icon, const std::string& format) {
    insert(icon);
    icon->x += kOne.picture.x;
    text = insert(newHudNumber(kOne.numberSize, kOne.number, format));
    completeImage = insert(newCheckMark(kOne.number));
    completeImage->xScale = completeImage->yScale = kOne.markScale;
  }

 protected:
  void show(int value) {
    if (value == target) return;
    target = value;
    pop(*this, 1.05, [this, value] {
      text->setValue(value);
      showComplete(isComplete(value));
    });
  }
  void showAtOnce(int value) {
    target = value;
    text->setValue(value);
    showComplete(false);
  }
  virtual bool isComplete(int value) const = 0;
  virtual void completed() {}

 private:
  void showComplete(bool state) {
    text->isVisible = !state;
    completeImage->isVisible = state;
    if (state) completed();
  }

  Ref<UpdatableText> text;
  Ref<Image> completeImage;
  int target = 0;
};

class CollectGoal final : public CountedGoal {
 public:
  explicit CollectGoal(int amount)
      : CountedGoal(newIcon(BlockType::kBlockerBlockType2, 37, 0.8), "%d/" + std::to_string(amount)),
        goalAmount(amount) {}
  void update(const GoalProgress& progress) override { show(std::clamp(progress.amount, 0, goalAmount)); }
  void reset() override { showAtOnce(0); }

 private:
  bool isComplete(int value) const override { return value >= goalAmount; }
  void completed() override { QVAudio->playSound(kSFXReachGoal); }

  const int goalAmount;
};

class OozeGoal final : public CountedGoal {
 public:
  OozeGoal() : CountedGoal(newOoze(), "x%d") {}
  void update(const GoalProgress& progress) override { show(std::max(static_cast<int>(progress.ooze), 0)); }

 private:
  static Ref<Image> newOoze() {
    const auto ooze = QVStyle->newImage({.name = "ooze", .imageSheet = kGameSheet});
    ooze->xScale = ooze->yScale = 0.7;
    return ooze;
  }
  bool isComplete(int value) const override { return value <= 0; }
};

}  // namespace

Ref<UpdatableText> newHudNumber(double size, Point place, const std::string& format) {
  const TextStyle style{.font = "gamefont", .size = size, .color = Colors::hudText[currentColorTheme()]};
  const auto number = QVStyle->newUpdatableText(
      style, {.x = place.x, .y = place.y, .stringFormat = format, .align = Alignment::kCentre});
  number->main->blendMode = BlendMode::kAdd;
  return number;
}

void tintPanel(Image& panel) { panel.fill = Colors::gridBorderColors[currentColorTheme()]; }

Ref<HudGoal> newHudGoal(const LevelRecord& level) {
  const GoalParams& goal = level.goalParams;
  switch (level.type) {
    case GoalKind::kGoalScore:
      return make<ScoreGoal>(goal.score);
    case GoalKind::kGoalMatch:
      return make<MatchGoal>(goal.matches);
    case GoalKind::kGoalCollect:
      return make<CollectGoal>(goal.amount);
    case GoalKind::kGoalShape:
      return make<ShapeGoals>(goal.shapes);
    case GoalKind::kGoalOoze:
      return make<OozeGoal>();
  }
  throw Error("there is no such kind of goal");
}
