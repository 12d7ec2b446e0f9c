#include "HudGoals.h"

#include <algorithm>

#include "Block.h"
#include "Colors.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVStyle.h"
#include "Sheets.h"

namespace {

constexpr double kIconScale = 0.6;
constexpr double kPopTime = 200;

Ref<Image> newCheckMark(Point place, bool isThemed = true) {
  const auto mark = QVStyle->newImage({.name = "type_check", .imageSheet = kGameSheet, .x = place.x, .y = place.y});
  if (isThemed) mark->fill = Colors::hudText[currentColorTheme()];
  mark->isVisible = false;
  return mark;
}

Ref<Block> newIcon(BlockType type, double size) {
  const auto icon = make<Block>(BlockParams{.type = type, .width = size, .height = size});
  icon->xScale = icon->yScale = kIconScale;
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

/// A picture, on its corner a small plate with how many are still to do, and a check mark in the end.
class GoalIndicator : public LivingGroup {
 public:
  struct Places {
    Point holder, number, mark;
  };
  GoalIndicator(const Ref<DisplayObject>& icon, int required, const Places& places, bool isThemed) : amount(required) {
    insert(icon);
    holder = insert(QVStyle->newImage(
        {.name = "hud_goal_holder", .imageSheet = kGameHudSheet, .x = places.holder.x, .y = places.holder.y}));
    tintPanel(*holder);
    text = insert(newHudNumber(10, places.number));
    completedImage = insert(newCheckMark(places.mark, isThemed));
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

/// Up to three things in a row.
class GoalOfSeveral : public HudGoal {
 public:
  void reset() override {
    for (const Ref<GoalIndicator>& indicator : indicators) {
      indicator->setComplete(false);
      indicator->setValue(indicator->amount);
    }
  }

 protected:
  /// From left to right, as far apart as three of a width would stand in the panel.
  void arrange(Point first, double width, double panelWidth) {
    const double gap = (panelWidth - 3 * width) / 3;
    for (const Ref<GoalIndicator>& indicator : indicators) {
      indicator->x = first.x;
      indicator->y = first.y;
      first.x += indicator->contentWidth() + gap;
    }
  }

  std::vector<Ref<GoalIndicator>> indicators;
};

// --- the kinds -----------------------------------------------------------------------------------------------------

class ScoreGoal final : public HudGoal {
 public:
  explicit ScoreGoal(int score) : goalScore(score) {
    const TextStyle title{.font = "gamefont", .size = 11, .color = {0.5}};
    insert(QVStyle->newText(title, {.label = "REACH THIS SCORE", .x = 6, .y = -9}));
    text = insert(newHudNumber(13, {8, 4}, "%d/" + std::to_string(goalScore)));
  }
  void update(const GoalProgress& progress) override { text->setValue(std::clamp(progress.score, 0, goalScore), 200); }
  void reset() override { text->setValue(0); }

 private:
  const int goalScore;
  Ref<UpdatableText> text;
};

class MatchGoal final : public GoalOfSeveral {
 public:
  MatchGoal(const std::vector<GoalParams::Match>& matches, double panelWidth) {
    constexpr double kSize = 44;
    constexpr GoalIndicator::Places kPlaces = {{24, 25}, {24, 24}, {24, 24}};
    for (const auto& [type, amount] : matches) {
      types.push_back(type);
      indicators.push_back(insert(make<GoalIndicator>(newIcon(type, kSize), amount, kPlaces, false)));
    }
    arrange({-48, -18}, kSize, panelWidth);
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
  ShapeGoals(const std::vector<ShapeGoal>& shapes, double panelWidth) {
    constexpr double kWidth = 50;
    constexpr GoalIndicator::Places kPlaces = {{10, 10}, {11, 9}, {10, 9}};
    for (const auto& [shape, amount] : shapes) {
      const auto icon = QVStyle->newImage({.name = shape->image, .imageSheet = kGameHudSheet});
      indicators.push_back(insert(make<GoalIndicator>(icon, amount, kPlaces, true)));
    }
    arrange({-30, 0}, kWidth, panelWidth);
  }
  void update(const GoalProgress& progress) override {
    for (std::size_t i = 0; i < std::min(indicators.size(), progress.shapes.size()); ++i) {
      const int left = std::max(progress.shapes[i].amount, 0);
      indicators[i]->setValue(left);
      if (left != indicators[i]->amount) pop(*indicators[i], 1.5, {});
      indicators[i]->amount = left;
    }
  }
};

/// One number that changes with a pop, and a large check mark.
class CountedGoal : public HudGoal {
 public:
  CountedGoal(const Ref<DisplayObject>& icon, const std::string& format, Point mark, bool isPaused)
      : HudGoal(isPaused) {
    insert(icon);
    text = insert(newHudNumber(20, {15, -3}, format));
    completeImage = insert(newCheckMark(mark));
    completeImage->xScale = completeImage->yScale = 2.5;
  }

 protected:
  void show(int value) {
    if (value == text->value()) return;
    pop(*this, 1.05, [this, value] {
      text->setValue(value);
      showComplete(isComplete(value));
    });
  }
  void showComplete(bool state) {
    text->isVisible = !state;
    completeImage->isVisible = state;
    if (state) completed();
  }
  virtual bool isComplete(int value) const = 0;
  virtual void completed() {}

  Ref<UpdatableText> text;

 private:
  Ref<Image> completeImage;
};

class CollectGoal final : public CountedGoal {
 public:
  explicit CollectGoal(int amount)
      : CountedGoal(newPill(), "%d/" + std::to_string(amount), {10, 0}, true), goalAmount(amount) {}
  void update(const GoalProgress& progress) override { show(std::clamp(progress.amount, 0, goalAmount)); }
  void reset() override {
    text->setValue(0);
    showComplete(false);
  }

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
  OozeGoal() : CountedGoal(newOoze(), "x%d", {20, 0}, false) {}
  void update(const GoalProgress& progress) override { show(std::max(static_cast<int>(progress.ooze), 0)); }
  void reset() override { showComplete(false); }

 private:
  static Ref<Image> newOoze() {
    const auto ooze = QVStyle->newImage({.name = "ooze", .imageSheet = kGameSheet, .x = -15});
    ooze->xScale = ooze->yScale = kIconScale;
    return ooze;
  }
  bool isComplete(int value) const override { return value <= 0; }
};

}  // namespace

Ref<UpdatableText> newHudNumber(double size, Point place, const std::string& format) {
  const TextStyle style{.font = "gamefont", .size = size, .color = Colors::hudText[currentColorTheme()]};
  return QVStyle->newUpdatableText(style,
                                   {.x = place.x, .y = place.y, .stringFormat = format, .align = Alignment::kCentre});
}

void tintPanel(Image& panel) { panel.fill = Colors::hudText[currentColorTheme()]; }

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
