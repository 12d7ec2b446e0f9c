/*
 * Plays a level on bare cells: a chain is taken off, its blasts go off, and the board falls and
 * fills until it rests. The constructor lays out and settles a board, and read takes over one that
 * rests already. After that, play takes one chain per call, and finish adds what a win still
 * brings. Both let settle repeat fall and collectPills. What is reached gathers in score, taken,
 * shapesLeft and oozeLeft, from which isWon tells the end.
 */
#include "PlainBoard.h"

#include <algorithm>
#include <numeric>
#include <vector>

#include "Grid.h"
#include "ShapeMatch.h"

namespace {

constexpr int kDrawsForOrb = 1260;

// Where a block comes from: straight from above first, then from the upper left, then from the upper right.
constexpr int kOffsets[] = {0, 1, -1};
constexpr GridCell kFarther[] = {{0, -2}, {0, 2}, {-2, 0}, {2, 0}};

template <class F>
void forEachCell(F function) {
  for (int row = 1; row <= kGridRows; ++row) {
    for (int col = 1; col <= kGridColumns; ++col) function(col, row);
  }
}

/// Which of the shapes a chain of up to four completes, for every way in which it may turn.
class ShapeTable {
 public:
  // Walks every sequence of steps from the cell 0, 0 and sets one bit for each shape that it
  // makes. A step takes three bits: right, then down is 1 + 3 * 8 = 25 and gives the cells 0, 0
  // and 1, 0 and 1, 1. Three cells ignore the upper three bits.
  ShapeTable() {
    for (std::size_t steps = 0; steps < kWays; ++steps) {
      for (std::size_t count = 3; count <= kLongest; ++count) {
        std::vector<GridCell> cells{{0, 0}};
        for (std::size_t i = 0; i + 1 < count; ++i) {
          const auto [col, row] = kSteps[steps >> (3 * i) & 7];
          cells.push_back({cells.back().col + col, cells.back().row + row});
        }
        for (std::size_t shape = 0; shape < std::size(ShapesConfigurations); ++shape) {
          if (matchesShape(ShapesConfigurations[shape], cells)) shapes[count][steps] |= 1U << shape;
        }
      }
    }
  }

  // Packs the chain into the same number as the constructor and looks up the bit of the shape. The
  // shape has to point into ShapesConfigurations, as the distance from its start is the index.
  // Cells that follow each other have to be neighbours: another step would give 8, which no longer
  // fits three bits.
  bool matches(const ShapeConfiguration* shape, const Links& chain) const {
    const auto count = static_cast<std::size_t>(chain.size());
    if (count < 3 || count > kLongest) return false;
    std::size_t steps = 0;
    for (std::size_t i = 0; i + 1 < count; ++i) {
      const int step = chain.begin()[i + 1] - chain.begin()[i];
      const auto way = static_cast<std::size_t>(std::ranges::find(kAround, step) - kAround.begin());
      steps |= way << (3 * i);
    }
    return shapes[count][steps] >> (shape - ShapesConfigurations) & 1;
  }

 private:
  static constexpr std::size_t kLongest = 4, kWays = 8 * 8 * 8;
  // In the order of kAround, since matches takes the numbers of the steps from there.
  static constexpr GridCell kSteps[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}};

  std::array<std::array<unsigned, kWays>, kLongest + 1> shapes{};
};

// Built at the first call; threads that come meanwhile wait for it, then all share it.
const ShapeTable& shapeTable() {
  static const ShapeTable kTable;
  return kTable;
}

}  // namespace

PlainBoard::PlainBoard(const LevelRecord& level, Random& random)
    : level(&level), random(&random), movesLeft(level.moves) {
  // The edge gets its own type, so that looking around a cell needs no test of the column. Row 0
  // stays open, as new blocks start there.
  for (Place place = 0; place < kPlaces; ++place) {
    const auto [col, row] = cellOf(place);
    const bool isInside = col >= 1 && col <= kGridColumns && row <= kGridRows;
    if (!isInside) cells[place].type = kOutside;
  }
  // Has to be set before the layout, because placeBlock counts pills down from it. Other goals
  // leave it empty, which means no limit.
  if (level.type == GoalKind::kGoalCollect) pillsLeft = level.goalParams.amount;
  for (std::size_t i = 0; i < level.goalParams.shapes.size(); ++i) shapesLeft[i] = level.goalParams.shapes[i].amount;
  placeLayout();
  settle();
  if (!hasMove()) shuffle();
}

void PlainBoard::placeLayout() {
  const auto codeOf = [](const GridLayout& layout, int col, int row) {
    return layout[static_cast<std::size_t>(row) - 1][static_cast<std::size_t>(col) - 1];
  };
  const GridLayout* const oozeLayout =
      level->type == GoalKind::kGoalOoze ? level->goalParams.oozeConfiguration : nullptr;
  forEachCell([&](int col, int row) {
    const Place place = placeOf(col, row);
    const char letter = level->gridConfiguration ? codeOf(*level->gridConfiguration, col, row) : '_';
    if (const auto block = layoutBlock(letter)) placeBlock(place, block->type, block->hitPoints);
    if (oozeLayout && codeOf(*oozeLayout, col, row) != '_') {
      ooze.set(place);
      ++oozeLeft;
    }
  });
}

void PlainBoard::placeBlock(Place place, BlockType type, int hitPoints) {
  if (type == BlockType::kBlockerBlockType2 && pillsLeft) --*pillsLeft;
  cells[place] = {.type = static_cast<std::int8_t>(type), .hitPoints = static_cast<std::int8_t>(hitPoints)};
}

void PlainBoard::read(const Grid& grid) {
  moves = grid.moves;
  movesLeft = grid.movesLeft;
  ooze.reset();
  forEachCell([&](int col, int row) {
    const int inColumn = grid.space.firstColumn + col - 1, inRow = grid.space.firstRow + row - 1;
    const Block* const block = grid.space.at(inColumn, inRow);
    Cell& cell = cells[placeOf(col, row)];
    cell = {};
    if (grid.hasOoze(inColumn, inRow)) ooze.set(placeOf(col, row));
    if (!block) return;
    cell = {.type = static_cast<std::int8_t>(block->type),
            .hitPoints = static_cast<std::int8_t>(block->hitPoints.value_or(0)),
            .hasBlaster = block->powerUp == BoostType::kBoostType1};
  });
  oozeLeft = static_cast<int>(ooze.count());
  constexpr BlockType kPill = BlockType::kBlockerBlockType2;
  // Pills to come are those neither taken nor on the board: of 5, with 2 taken and 1 on the board,
  // 2 are left. So taken has to be up to date.
  if (pillsLeft) pillsLeft = level->goalParams.amount - taken[static_cast<std::size_t>(kPill)] - countOf(kPill);
}

// Ooze stays when a wall or lump goes, and leaves with the next block removed from there. The test
// needs the old type, so it comes before the clearing.
void PlainBoard::remove(Place place) {
  if (ooze[place] && !isWall(place)) {
    ooze.reset(place);
    --oozeLeft;
  }
  cells[place] = {};
}

// --- what a chain does -----------------------------------------------------------------------------------------------

void PlainBoard::play(const Links& chain) {
  const Place head = chain.head();
  // Read before the chain is removed, since that empties the cells.
  const std::int8_t type = cells[head].type;
  const bool isLastBlaster = cells[head].hasBlaster;  // it goes off by itself when it is taken
  const auto blasters =
      static_cast<int>(std::ranges::count_if(chain, [this](Place place) { return cells[place].hasBlaster; }));
  const std::optional<std::size_t> shape = findShape(chain);
  --movesLeft;
  ++moves;
  damageLumpsBeside(chain);
  for (const Place place : chain) remove(place);

  if (shape) {
    --shapesLeft[*shape];
    score += kShapeScore;
    if (isLastBlaster) {
      fall();  // the board falls already when it goes off
      blastAround(head, 1);
    }
  } else {
    const BlockScore worth = scoreOf(static_cast<BlockType>(type));
    score += worth.points + (chain.size() - kShortestChain) * worth.pointsExtra;
    taken[static_cast<std::size_t>(type)] += chain.size();
    if (type == kWhiteType) {
      // The difference of the last two places is the direction of the last link, in which the line
      // goes on.
      blastLine(head, head - chain.previous());
    } else if (blasters == 0) {
      cells[head].type = kWhiteType;
    } else {
      if (isLastBlaster) blastAround(head, 1);
      // blasters counts the one at the head, too. If that has just gone off, the creatures around
      // are gone already, but lumps that are left are hit a second time.
      blastAround(head, blasters);
    }
  }
  settle();
  if (isRefilled && !hasMove()) shuffle();
  // Comes last, so that no blast, fall or shuffle of this move touches the new blaster.
  if (chain.size() >= kBlasterChain) makeBlaster();
}

std::optional<std::size_t> PlainBoard::findShape(const Links& chain) const {
  const std::vector<ShapeGoal>& shapes = level->goalParams.shapes;
  for (std::size_t i = 0; i < shapes.size(); ++i) {
    if (shapesLeft[i] > 0 && shapeTable().matches(shapes[i].shapeConfiguration, chain)) return i;
  }
  return {};
}

/// Each once, however many of the chain lie beside it.
void PlainBoard::damageLumpsBeside(const Links& chain) {
  // Gathered first and damaged afterwards: a lump that touches three cells of the chain loses one
  // hit point.
  std::bitset<kPlaces> lumps;
  for (const Place place : chain) {
    for (const int step : std::span(kAround).first(4)) {
      const auto beside = static_cast<Place>(place + step);
      if (cells[beside].type == kLumpType && beside >= placeOf(1, 1)) lumps.set(beside);
    }
  }
  for (Place place = 0; lumps.any() && place < kPlaces; ++place) {
    if (lumps[place]) damage(place);
  }
}

void PlainBoard::damage(Place place) {
  if (--cells[place].hitPoints <= 0) remove(place);
}

// Starts one step beyond the head and passes gaps, walls and lumps until it leaves the board.
void PlainBoard::blastLine(Place head, int step) {
  for (int place = head + step; place >= placeOf(1, 1) && cells[static_cast<Place>(place)].type != kOutside;
       place += step) {
    blast(static_cast<Place>(place));
  }
}

void PlainBoard::blastAround(Place middle, int blasters) {
  blast(middle);
  for (const int step : kAround) blast(static_cast<Place>(middle + step));
  if (blasters < 2) return;
  for (const auto& [cols, rows] : kFarther) {
    // Cells beyond the sides or the bottom are pulled back to the last one: from column 1, two to
    // the left is column 1 again. Those above the top are dropped.
    const int col = std::clamp(cellOf(middle).col + cols, 1, kGridColumns);
    const int row = std::min(cellOf(middle).row + rows, kGridRows);
    if (row >= 1) blast(placeOf(col, row));
  }
}

/// Lumps are damaged, creatures taken; a blaster among them goes off.
void PlainBoard::blast(Place place) {
  if (cells[place].type == kLumpType) return damage(place);
  if (!isLinkable(place)) return;
  // A copy, because remove clears the cell. That has to happen before its blaster goes off, or two
  // blasters side by side would set each other off without end.
  const Cell block = cells[place];
  score += scoreOf(static_cast<BlockType>(block.type)).pointsExtra;
  ++taken[static_cast<std::size_t>(block.type)];
  remove(place);
  if (!block.hasBlaster) return;
  ++reactions;
  blastAround(place, 1);
}

/// The orb of a long chain finds a creature.
void PlainBoard::makeBlaster() {
  const auto place = randomPlace(
      kDrawsForOrb, [](const Cell& cell) { return cell.type >= 0 && cell.type < kWhiteType && !cell.hasBlaster; });
  if (place) cells[*place].hasBlaster = true;
}

bool PlainBoard::isWon() const {
  const GoalParams& goal = level->goalParams;
  switch (level->type) {
    case GoalKind::kGoalScore:
      return score >= goal.score;
    case GoalKind::kGoalMatch:
      return std::ranges::all_of(goal.matches, [this](const GoalParams::Match& match) {
        return taken[static_cast<std::size_t>(match.blockType)] >= match.amount;
      });
    case GoalKind::kGoalCollect:
      return taken[static_cast<std::size_t>(kPillType)] >= goal.amount;
    case GoalKind::kGoalShape:
      return std::ranges::all_of(shapesLeft, [](int left) { return left <= 0; });
    case GoalKind::kGoalOoze:
      return oozeLeft <= 0;
  }
  return false;
}

void PlainBoard::finish() {
  const auto hasBlaster = [](const Cell& cell) { return cell.hasBlaster; };
  // One blaster per round, since blasts and falls can fire or move the others. New blocks bring
  // none, so the rounds come to an end.
  for (;;) {
    // Later finds replace earlier ones, which leaves the topmost blaster of the leftmost column
    // that has one.
    std::optional<Place> next;
    for (int col = kGridColumns; col >= 1; --col) {  // the first by columns
      for (int row = kGridRows; row >= 1; --row) {
        if (hasBlaster(cells[placeOf(col, row)])) next = placeOf(col, row);
      }
    }
    if (!next) break;
    blastAround(*next, 1);
    settle();
    if (!hasMove()) shuffle();
  }
  score += std::max(movesLeft, 0) * kPointsPerMove;
}

// --- falling and filling ---------------------------------------------------------------------------------------------

void PlainBoard::settle() {
  // A collected pill leaves a gap, so the falling starts anew until none is collected.
  do {
    while (fall()) {
    }
  } while (collectPills());
}

/// Moves every block that can by one row. Whether there was any.
bool PlainBoard::fall() {
  bool hasMoved = false;
  // From the bottom up, so a moved block lands in a row that is done already and moves one row per
  // call at most. In each row, straight falls come before slides, because the offsets are the
  // outer loop.
  for (int row = kGridRows - 1; row >= 0; --row) {
    for (const int offset : kOffsets) {
      for (int col = 1; col <= kGridColumns; ++col) {
        const Place to = placeOf(col + offset, row + 1);
        if (cells[to].type != kNothing) continue;
        const Place from = placeOf(col, row);
        if (row == 0 && isRefilled && cells[from].type == kNothing) placeBlock(from, draw());
        if (cells[from].type == kNothing || isWall(from)) continue;
        if (offset != 0 && !canSlideInto(to)) continue;
        cells[to] = std::exchange(cells[from], Cell());
        hasMoved = true;
      }
    }
  }
  return hasMoved;
}

/// Whether nothing will come from above into the cell, so that a neighbour may slide there.
bool PlainBoard::canSlideInto(Place place) const {
  // Climbs over gaps and pills to the first other cell. A wall or lump there shuts the column off,
  // so sliding is the way in; a creature or an open top keeps the neighbour out.
  for (int above = place - kWidth; above >= 0; above -= kWidth) {
    const std::int8_t type = cells[static_cast<Place>(above)].type;
    if (type != kNothing && type != kPillType) return isWall(static_cast<Place>(above));
  }
  return false;
}

/// Those that lie at the bottom of their columns. Whether there was any.
bool PlainBoard::collectPills() {
  bool hasCollected = false;
  for (int col = 1; col <= kGridColumns; ++col) {
    // Walls and lumps at the foot of a column count as floor, so a pill resting on them is
    // collected.
    int row = kGridRows;
    while (row > 0 && isWall(placeOf(col, row))) --row;
    if (cells[placeOf(col, row)].type != kPillType) continue;
    remove(placeOf(col, row));
    ++taken[static_cast<std::size_t>(kPillType)];
    hasCollected = true;
  }
  return hasCollected;
}

// A missing minimum goes before any maximum. Otherwise a type over its limit is drawn again up to
// kDrawsAgain times, and the last draw stands even if it is over, except that a pill becomes a
// colour when none are left.
BlockType PlainBoard::draw() const {
  if (const auto missing = drawMissing()) return *missing;
  const bool hasPills = !pillsLeft || *pillsLeft > 0;
  const auto isTooMany = [&](BlockType type) {
    if (type == BlockType::kBlockerBlockType2 && !hasPills) return true;
    const auto& limits = level->waves.front().blockLimits;
    const auto limit = limits.find(type);
    return limit != limits.end() && limit->second.maxCount && countOf(type) >= *limit->second.maxCount;
  };
  BlockType type = drawByChance();
  for (int i = 0; i < kDrawsAgain && isTooMany(type); ++i) type = drawByChance();
  return type == BlockType::kBlockerBlockType2 && !hasPills ? drawColour() : type;
}

BlockType PlainBoard::drawByChance() const {
  const Wave& wave = level->waves.front();
  if (wave.blockChances.empty()) return drawColour();
  // The chances are shares of 100. With 30 and 50, a rest of 45 passes the first, becomes 15 and
  // takes the second; a rest of 90 passes both and gives a colour.
  double rest = 100 * random->real();
  for (const Wave::Chance& chance : wave.blockChances) {
    if (rest <= chance.freq) {
      return chance.number[static_cast<std::size_t>(random->whole(0, std::ssize(chance.number) - 1))];
    }
    rest -= chance.freq;
  }
  return drawColour();
}

BlockType PlainBoard::drawColour() const {
  const std::vector<int>& colours = level->waves.front().blocks;
  const int number = colours[static_cast<std::size_t>(random->whole(0, std::ssize(colours) - 1))];
  // The level numbers its colours from 1, so 1 is the first of kSingleBlockTypes.
  return kSingleBlockTypes[static_cast<std::size_t>(number) - 1];
}

/// One of those that there are fewer of than there should be.
std::optional<BlockType> PlainBoard::drawMissing() const {
  std::vector<BlockType> missing;
  for (const auto& [type, limit] : level->waves.front().blockLimits) {
    const bool canCome = type != BlockType::kBlockerBlockType2 || !pillsLeft || *pillsLeft > 0;
    if (canCome && countOf(type) < limit.minCount) missing.push_back(type);
  }
  if (missing.empty()) return {};
  return missing[static_cast<std::size_t>(random->whole(0, std::ssize(missing) - 1))];
}

int PlainBoard::countOf(BlockType type) const {
  return static_cast<int>(std::ranges::count(cells, static_cast<std::int8_t>(type), &Cell::type));
}

// --- when there is nothing to do -------------------------------------------------------------------------------------

/// Every chain has a cell with two alike beside it.
bool PlainBoard::hasMove() const {
  for (Place place = placeOf(1, 1); place <= placeOf(kGridColumns, kGridRows); ++place) {
    if (!isLinkable(place)) continue;
    int alike = 1;
    for (const int step : kAround) {
      const auto beside = static_cast<Place>(place + step);
      alike += beside >= placeOf(1, 1) && cells[beside].type == cells[place].type;
    }
    if (alike >= kShortestChain) return true;
  }
  return false;
}

// Tries batches of swaps until something can be linked. If kBatches of them don't help, every
// linkable block gets a new colour.
void PlainBoard::shuffle() {
  ++shuffles;
  for (int batch = 0; batch < kBatches; ++batch) {
    swapSomeBlocks();
    if (hasMove()) return;
  }
  recolour();
}

void PlainBoard::swapSomeBlocks() {
  std::bitset<kPlaces> moved;
  for (int i = 0; i < kSwaps; ++i) {
    const auto isFree = [&](const Cell& cell) {
      // randomPlace hands over a reference into cells, so the distance from the start is the
      // place. With a copy this would break.
      return cell.type >= 0 && cell.type <= kWhiteType && !moved[static_cast<std::size_t>(&cell - cells.data())];
    };
    const std::optional<Place> one = randomPlace(kDrawsForSwap, isFree);
    if (!one) continue;
    // Marked before the second draw, so that a block isn't swapped with itself; without a partner
    // it is free again.
    moved.set(*one);
    const std::optional<Place> other = randomPlace(kDrawsForSwap, isFree);
    if (other) {
      moved.set(*other);
      std::swap(cells[*one], cells[*other]);
    } else {
      moved.reset(*one);
    }
  }
}

void PlainBoard::recolour() {
  forEachCell([this](int col, int row) {
    const Place place = placeOf(col, row);
    if (isLinkable(place)) cells[place].type = static_cast<std::int8_t>(drawColour());
  });
}

template <class Test>
std::optional<Place> PlainBoard::randomPlace(int draws, Test isWanted) const {
  // An empty result can also mean that the draws missed a fitting cell. Column and row are drawn
  // in separate statements, as the order within one call is left open and a seed has to give the
  // same place.
  for (int i = 0; i < draws; ++i) {
    const int col = static_cast<int>(random->whole(1, kGridColumns));
    const Place place = placeOf(col, static_cast<int>(random->whole(1, kGridRows)));
    if (isWanted(cells[place])) return place;
  }
  return {};
}
