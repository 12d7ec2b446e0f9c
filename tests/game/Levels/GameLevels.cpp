#include "GameLevels.h"

#include <gmock/gmock.h>

#include "PlayedLevel.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

constexpr BlockType kPill = BlockType::kBlockerBlockType2;
using Cells = std::set<std::pair<int, int>>;  // columns and rows from 1

constexpr std::size_t kMostGoals = 3;  // that the counter above the board can show

/// What walls allow in every play of a level. Lumps may break, and count as open.
class Walls {
 public:
  explicit Walls(const GridLayout& layout) : layout(layout) {}

  char at(int col, int row) const {
    const bool isInside = col >= 1 && col <= kGridColumns && row <= kGridRows;
    if (!isInside) return 'O';
    return row < 1 ? '_' : layout[static_cast<std::size_t>(row) - 1][static_cast<std::size_t>(col) - 1];
  }
  bool isWall(int col, int row) const { return at(col, row) == 'O'; }

  /// The cells that blocks come to from some cells: they fall, and slide to where nothing falls from above.
  Cells reachedFrom(Cells cells, const char* covers) const {
    for (int row = 0; row < kGridRows; ++row) {
      for (int col = 1; col <= kGridColumns; ++col) {
        if (!cells.contains({col, row})) continue;
        for (const int to : {col - 1, col, col + 1}) {
          if (!isWall(to, row + 1) && (to == col || isCovered(to, row, covers))) cells.insert({to, row + 1});
        }
      }
    }
    return cells;
  }
  /// Whether a pill would lie there for ever, with cells below it that others can still reach.
  bool isTrap(int col, int row) const {
    const auto canLeaveTo = [&](int to) { return !isWall(to, row + 1) && isCovered(to, row, "O"); };
    if (!isWall(col, row + 1) || canLeaveTo(col - 1) || canLeaveTo(col + 1)) return false;
    for (int below = row + 2; below <= kGridRows; ++below) {
      if (!isWall(col, below)) return true;
    }
    return false;
  }

 private:
  bool isCovered(int col, int row, const std::string& covers) const {
    for (int above = row; above >= 1; --above) {
      if (covers.find(at(col, above)) != covers.npos) return true;
    }
    return false;
  }

  const GridLayout& layout;
};

Cells topRow() {
  Cells cells;
  for (int col = 1; col <= kGridColumns; ++col) cells.insert({col, 0});
  return cells;
}

template <class F>
void forEachCell(F function) {
  for (int row = 1; row <= kGridRows; ++row) {
    for (int col = 1; col <= kGridColumns; ++col) function(col, row);
  }
}

/// The refill fills a board that isn't drawn.
const GridLayout& layoutOf(const LevelRecord& level) {
  static constexpr GridLayout kEmpty = {"_______", "_______", "_______", "_______", "_______",
                                        "_______", "_______", "_______", "_______"};
  return level.gridConfiguration ? *level.gridConfiguration : kEmpty;
}

/// Pills that the layout does not hold have to come from above.
bool needsNewPills(const LevelRecord& level) {
  int pills = 0;
  for (const std::string_view row : layoutOf(level)) {
    pills += static_cast<int>(std::ranges::count(row, 'p'));
  }
  return level.type == GoalKind::kGoalCollect && pills < level.goalParams.amount;
}

std::string faultsOfCells(const LevelRecord& level) {
  const Walls walls(layoutOf(level));
  std::string found;
  const auto report = [&](const char* fault, int col, int row) {
    found += fault + (" at " + std::to_string(col)) + ", " + std::to_string(row) + "\n";
  };
  const Cells reached = walls.reachedFrom(topRow(), "O");
  forEachCell([&](int col, int row) {
    if (!walls.isWall(col, row) && !reached.contains({col, row})) report("nothing can come", col, row);
  });
  if (level.type == GoalKind::kGoalOoze) {
    if (!level.goalParams.oozeConfiguration) return "there is no ooze\n";
    const Walls ooze(*level.goalParams.oozeConfiguration);
    forEachCell([&](int col, int row) {
      if (ooze.at(col, row) != '_' && walls.isWall(col, row)) report("ooze under a wall", col, row);
    });
  }
  if (level.type == GoalKind::kGoalCollect) {
    Cells pills = needsNewPills(level) ? topRow() : Cells();
    forEachCell([&](int col, int row) {
      if (walls.at(col, row) == '_') report("the first fill may bring a pill", col, row);
      if (walls.at(col, row) == 'p') pills.insert({col, row});
    });
    for (const auto& [col, row] : walls.reachedFrom(pills, "OlL")) {
      if (row > 0 && walls.isTrap(col, row)) report("a pill would stay", col, row);
    }
  }
  return found;
}

std::string faultsOfNumbers(const LevelRecord& level) {
  std::string found;
  if (level.moves <= 0) found += "no moves\n";
  const GoalParams& goal = level.goalParams;
  if (std::max(goal.matches.size(), goal.shapes.size()) > kMostGoals) found += "too many goals\n";
  const Wave& wave = level.waves.at(0);
  double chances = 0;
  bool canBringPills = wave.blockLimits.contains(kPill);
  for (const Wave::Chance& chance : wave.blockChances) {
    chances += chance.freq;
    canBringPills |= std::ranges::find(chance.number, kPill) != chance.number.end();
  }
  if (wave.blocks.empty() || chances >= 100) found += "no colours come\n";
  if (canBringPills != needsNewPills(level)) found += "pills that come and pills that are missing\n";
  return found;
}

using GameLevelsTest = PlayedLevel;

}  // namespace

TEST(GameLevels, EveryLevelCanBeWonAsItIsDrawn) {
  const std::vector<LevelRecord> levels = gameLevels();
  for (std::size_t i = 0; i < levels.size(); ++i) {
    EXPECT_EQ(faultsOfCells(levels[i]) + faultsOfNumbers(levels[i]), "") << "level " << i + 1;
  }
}

TEST(GameLevels, NewThingsComeInTheirOrder) {
  const std::vector<LevelRecord> levels = gameLevels();
  std::vector<int> gates, open;
  std::vector<BoostType> boosts;
  for (std::size_t i = 0; i < levels.size(); ++i) {
    const int number = static_cast<int>(i) + 1;
    const LevelRecord& level = levels[i];
    if (!level.locked) open.push_back(number);
    if (level.progress().isBehindGate()) gates.push_back(level.progress().gatePrice() * number);
    if (level.boostTutorial) boosts.push_back(level.boostTutorial->boostType);
    if (level.tutorial) {
      EXPECT_LE(level.tutorial->text.size(), levels[1].tutorial->text.size()) << number;
    }
    EXPECT_EQ(level.unlockedBoosts.size(), boosts.size()) << number;
  }
  EXPECT_THAT(open, ElementsAre(1));
  EXPECT_THAT(gates, ElementsAre(23000, 42000, 61000)) << "a thousand coins each";
  EXPECT_THAT(boosts, ElementsAre(BoostType::kBoostType1, BoostType::kBoostType2, BoostType::kBoostType3));
}

// On the real board, with its tutorial and its counters.
TEST_F(GameLevelsTest, EveryLevelComesToRestWithSomethingToDo) {
  for (int number = 1; GameLevelsManager->getLevelForIndex(number); ++number) {
    SCOPED_TRACE("level " + std::to_string(number));
    GameLevelsManager->setLevel(number);
    const auto game = app().stage.insert(make<Game>(Boosts()));
    const auto pills = grid().space.blocksCount(kPill);
    for (int i = 0; i < 100 && !grid().isAtRest(); ++i) advance(50, 50);
    EXPECT_TRUE(grid().isAtRest()) << "without a shuffle";
    EXPECT_FALSE(grid().available.findMove().empty());
    EXPECT_EQ(grid().space.blocksCount(kPill), pills);
    EXPECT_FALSE(game->isOver());
    game->teardown();
    game->destroy();
  }
  EXPECT_THAT(takePrinted(), IsEmpty());
}
