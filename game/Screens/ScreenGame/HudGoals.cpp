#include "HudGoals.h"

#include <algorithm>

#include "Block.h"
#include "Colors.h"
#include "OutlinedText.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVStyle.h"
#include "Sheets.h"

namespace {

constexpr double kBlockScale = 0.6;
constexpr double kPopTime = 200;

Ref<Image> newCheckMark(double x, double y, bool isThemed = true) {
  const auto mark = QVStyle->newImage({.name = "type_check", .imageSheet = kGameSheet, .x = x, .y = y});
  if (isThemed) mark->fill = Colors::hudText[currentColorTheme()];
  mark->isVisible = false;
  return mark;
}

Ref<Block> newIcon(BlockType type, double size) {
  const auto icon = make<Block>(BlockParams{.type = type, .width = size, .height = size});
  icon->xScale = icon->yScale = kBlockScale;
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
  struct Place {
    Point holder, count, mark;
  };
  GoalIndicator(const Ref<DisplayObject>& icon, const Place& place, int required, bool isThemed) : amount(required) {
    insert(icon);
    holder = insert(QVStyle->newImage(
        {.name = "hud_goal_holder", .imageSheet = kGameHudSheet, .x = place.holder.x, .y = place.holder.y}));
    tintPanel(*holder);
    text = insert(QVStyle->newUpdatableText(hudTextStyle(10),
                                            {.x = place.count.x, .y = place.count.y, .align = Alignment::kCentre}));
    completedImage = insert(newCheckMark(place.mark.x, place.mark.y, isThemed));
  }

  void setValue(int value) {
    text->setValue(value, 100, 20, [this, value] { setComplete(value <= 0); });
  }
  void setComplete(bool state) {
    if (complete == state) return;
    complete = state;
    text->isVisible = holder->isVisible = !state;
    completedImage->isVisible = state;
    if (state) QVAudio->playSound(kSFXReachGoal);
  }

  int amount;  ///< that is required, or still to do

 private:
  Ref<Image> holder, completedImage;
  Ref<UpdatableText> text;
  std::optional<bool> complete;
};

// --- the kinds -----------------------------------------------------------------------------------------------------

class ScoreGoal final : public HudGoal {
 public:
  explicit ScoreGoal(int score) : goalScore(score) {
    const TextStyle title{.font = "gamefont", .size = 11, .color = {0.5}};
    insert(QVStyle->newText(title, {.label = "REACH THIS SCORE", .x = 6, .y = -9}));
    text = insert(QVStyle->newUpdatableText(
        hudTextStyle(13),
        {.x = 8, .y = 4, .stringFormat = "%d/" + std::to_string(goalScore), .align = Alignment::kCentre}));
  }
  void update(const GoalProgress& progress) override { text->setValue(std::clamp(progress.score, 0, goalScore), 200); }
  void reset() override { text->setValue(0); }

 private:
  const int goalScore;
  Ref<UpdatableText> text;
};

class MatchGoal final : public HudGoal {
 public:
  MatchGoal(const std::vector<GoalParams::Match>& matches, double panelWidth) {
    constexpr double kIconSize = 44;
    for (const auto& [type, amount] : matches) {
      types.push_back(type);
      indicators.push_back(insert(make<GoalIndicator>(
          newIcon(type, kIconSize), GoalIndicator::Place{{24, 25}, {24, 24}, {24, 24}}, amount, false)));
    }
    // From left to right, as far apart as three of them would stand.
    const double gap = (panelWidth - 3 * kIconSize) / 3;
    double place = -48;
    for (const Ref<GoalIndicator>& indicator : indicators) {
      indicator->x = place;
      indicator->y = -18;
      place += indicator->contentWidth() + gap;
    }
  }
  void update(const GoalProgress& progress) override {
    for (std::size_t i = 0; i < indicators.size(); ++i) {
      const auto matched = progress.matches.find(types[i]);
      const int done = matched == progress.matches.end() ? 0 : matched->second;
      indicators[i]->setValue(std::max(indicators[i]->amount - done, 0));
    }
  }
  void reset() override {
    for (const Ref<GoalIndicator>& indicator : indicators) {
      indicator->setComplete(false);
      indicator->setValue(indicator->amount);
    }
  }

 private:
  std::vector<BlockType> types;
  std::vector<Ref<GoalIndicator>> indicators;
};

class ShapeGoals final : public HudGoal {
 public:
  ShapeGoals(const std::vector<ShapeGoal>& shapes, double panelWidth) {
    for (const auto& [shape, amount] : shapes) {
      indicators.push_back(
          insert(make<GoalIndicator>(QVStyle->newImage({.name = shape->image, .imageSheet = kGameHudSheet}),
                                     GoalIndicator::Place{{10, 10}, {11, 9}, {10, 9}}, amount, true)));
    }
    constexpr double kDistance = 44, kMargin = 10;
    double place = -30;
    if (indicators.size() > 2) {  // the panel is too narrow for them
      place = -kDistance;
      xScale = yScale = (panelWidth - 2 * kMargin) / (kDistance * static_cast<double>(indicators.size()));
    }
    for (const Ref<GoalIndicator>& indicator : indicators) indicator->x = std::exchange(place, place + kDistance);
  }
  void update(const GoalProgress& progress) override {
    for (std::size_t i = 0; i < std::min(indicators.size(), progress.shapes.size()); ++i) {
      const int left = std::max(progress.shapes[i].amount, 0);
      indicators[i]->setValue(left);
      if (left != indicators[i]->amount) pop(*indicators[i], 1.5, {});
      indicators[i]->amount = left;
    }
  }
  void reset() override {
    for (const Ref<GoalIndicator>& indicator : indicators) {
      indicator->setComplete(false);
      indicator->setValue(indicator->amount);
    }
  }

 private:
  std::vector<Ref<GoalIndicator>> indicators;
};

/// One number that changes with a pop, and a large check mark.
class CountedGoal : public HudGoal {
 public:
  CountedGoal(const Ref<DisplayObject>& icon, const std::string& format, Point mark) {
    insert(icon);
    text = insert(QVStyle->newUpdatableText(hudTextStyle(20),
                                            {.x = 15, .y = -3, .stringFormat = format, .align = Alignment::kCentre}));
    completeImage = insert(newCheckMark(mark.x, mark.y));
    completeImage->xScale = completeImage->yScale = 2.5;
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
      : CountedGoal(newPill(), "%d/" + std::to_string(amount), {10, 0}), goalAmount(amount) {}
  void update(const GoalProgress& progress) override { show(std::clamp(progress.amount, 0, goalAmount)); }
  void reset() override { showAtOnce(0); }

 private:
  static Ref<Block> newPill() {
    const Ref<Block> pill = newIcon(BlockType::kBlockerBlockType2, 37);
    pill->x = -35;
    pill->y = -10;
    return pill;
  }
  bool isComplete(int value) const override { return value >= goalAmount; }
  void completed() override { QVAudio->playSound(kSFXReachGoal); }

  const int goalAmount;
};

class OozeGoal final : public CountedGoal {
 public:
  OozeGoal() : CountedGoal(newOoze(), "x%d", {20, 0}) {}
  void update(const GoalProgress& progress) override { show(std::max(static_cast<int>(progress.ooze), 0)); }

 private:
  static Ref<Image> newOoze() {
    const auto ooze = QVStyle->newImage({.name = "ooze", .imageSheet = kGameSheet, .x = -15});
    ooze->xScale = ooze->yScale = kBlockScale;
    return ooze;
  }
  bool isComplete(int value) const override { return value <= 0; }
};

}  // namespace

TextStyle hudTextStyle(double size) {
  return outlined({.font = "gamefont", .size = size, .color = Colors::hudText[currentColorTheme()]},
                  std::max(size / 18, 0.8));
}

void tintPanel(Image& panel) { panel.fill = Colors::gridBorderColors[currentColorTheme()]; }

Ref<HudGoal> newHudGoal(const LevelRecord& level, double panelWidth) {
  const GoalParams& goal = level.goalParams;
  switch (level.type) {
    case GoalKind::kGoalScore:
      return make<ScoreGoal>(goal.score);
    case GoalKind::kGoalMatch:
      return make<MatchGoal>(goal.matches, panelWidth);
    case GoalKind::kGoalCollect:
      return make<CollectGoal>(goal.amount);
    case GoalKind::kGoalShape:
      return make<ShapeGoals>(goal.shapes, panelWidth);
    case GoalKind::kGoalOoze:
      return make<OozeGoal>();
  }
  throw Error("there is no such kind of goal");
}
