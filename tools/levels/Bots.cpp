#include "Bots.h"

#include <algorithm>
#include <vector>

namespace {

constexpr int kWholeBoard = kGridColumns * kGridRows;

constexpr int kPlayerSees = 15, kPlayerTries = 400;
constexpr int kLookingTries = 70, kLookingPlaysOn = 8, kRefills = 3, kMovesDeep = 3;
constexpr int kSeesWhilePlayingOn = 8;

// --- finding chains --------------------------------------------------------------------------------------------------

struct Walk {
  bool isThrifty = false;  ///< goes where fewest ways lead on, and so leaves little behind
  double stopChance = 0;   ///< at each cell beyond the third
  int longest = kWholeBoard;
};

using Places = std::bitset<PlainBoard::kPlaces>;

Place somePlace(Random& random) {
  const int col = static_cast<int>(random.whole(1, kGridColumns));
  return PlainBoard::placeOf(col, static_cast<int>(random.whole(1, kGridRows)));
}

/// From a cell to neighbours of its kind until there are none left.
Links walkFrom(const PlainBoard& board, Place place, const Walk& walk, Random& random) {
  Links chain;
  if (!board.isLinkable(place)) return chain;
  const std::int8_t type = board.at(place).type;
  Places used;
  const auto waysFrom = [&](Place from, Links& ways) {
    for (const int step : kAround) {
      const auto to = static_cast<Place>(from + step);
      if (board.at(to).type == type && !used[to]) ways.add(to);
    }
    return ways.size();
  };
  for (;;) {
    used.set(place);
    chain.add(place);
    if (chain.size() >= walk.longest) return chain;
    if (chain.size() >= kShortestChain && walk.stopChance > 0 && random.real() < walk.stopChance) return chain;
    Links ways;
    const int count = waysFrom(place, ways);
    if (count == 0) return chain;
    const auto first = static_cast<int>(random.whole(0, count - 1));
    place = ways.begin()[first];
    if (!walk.isThrifty || random.real() >= 0.9) continue;
    int fewest = 99;
    for (int i = 0; i < count; ++i) {
      const Place to = ways.begin()[(first + i) % count];
      Links onward;
      const int left = waysFrom(to, onward);
      const int cost = left == 0 ? 9 : left;  // a dead end comes last
      if (cost < fewest) {
        fewest = cost;
        place = to;
      }
    }
  }
}

Links randomChain(const PlainBoard& board, Random& random) {
  for (;;) {
    const Links chain = walkFrom(board, somePlace(random), {}, random);
    if (chain.size() >= kShortestChain) return chain;
  }
}

Links longestChain(const PlainBoard& board, Random& random, int rounds) {
  Links longest;
  for (int i = 0; i < rounds * kWholeBoard; ++i) {
    const Place start = PlainBoard::placeOf(i % kGridColumns + 1, i / kGridColumns % kGridRows + 1);
    const Links chain = walkFrom(board, start, {.isThrifty = true}, random);
    if (chain.size() > longest.size()) longest = chain;
  }
  return longest.size() >= kShortestChain ? longest : randomChain(board, random);
}

// --- judging boards --------------------------------------------------------------------------------------------------

/// The sizes of the two largest groups of a kind.
std::pair<int, int> largestGroups(const PlainBoard& board, std::int8_t type) {
  std::pair<int, int> largest{0, 0};
  Places seen;
  for (Place start = 0; start < PlainBoard::kPlaces; ++start) {
    if (board.at(start).type != type || seen[start]) continue;
    Links group;
    group.add(start);
    seen.set(start);
    for (int i = 0; i < group.size(); ++i) {
      for (const int step : kAround) {
        const auto beside = static_cast<Place>(group.begin()[i] + step);
        if (board.at(beside).type != type || seen[beside]) continue;
        seen.set(beside);
        group.add(beside);
      }
    }
    if (group.size() > largest.first) {
      largest = {group.size(), largest.first};
    } else {
      largest.second = std::max(largest.second, group.size());
    }
  }
  return largest;
}

int blastersOn(const PlainBoard& board) {
  int count = 0;
  for (Place place = 0; place < PlainBoard::kPlaces; ++place) count += board.at(place).hasBlaster;
  return count;
}

template <class F>
void forEachPlace(F function) {
  for (int row = 1; row <= kGridRows; ++row) {
    for (int col = 1; col <= kGridColumns; ++col) function(PlainBoard::placeOf(col, row));
  }
}

int alikeAround(const PlainBoard& board, Place place) {
  return static_cast<int>(std::ranges::count_if(
      kAround, [&](int step) { return board.at(static_cast<Place>(place + step)).type == board.at(place).type; }));
}

double valueForScore(const PlainBoard& board, const PlainBoard& before) {
  int largest = 0;
  for (std::int8_t type = 0; type <= PlainBoard::kWhiteType; ++type) {
    largest = std::max(largest, largestGroups(board, type).first);
  }
  return board.score - before.score + 75 * largest + 100 * blastersOn(board);
}

double valueForMatch(const PlainBoard& board, const PlainBoard& before) {
  const std::vector<GoalParams::Match>& matches = board.level->goalParams.matches;
  const auto leftOn = [](const PlainBoard& one, const GoalParams::Match& match) {
    return std::max(match.amount - one.taken[static_cast<std::size_t>(match.blockType)], 0);
  };
  double missing = 0;
  for (const GoalParams::Match& match : matches) missing += leftOn(before, match);
  double value = 250 * blastersOn(board);
  for (const GoalParams::Match& match : matches) {
    const int leftBefore = leftOn(before, match), left = leftOn(board, match);
    const double weight = missing > 0 ? 0.6 + 0.6 * static_cast<double>(matches.size()) * leftBefore / missing : 1;
    value += 100 * weight * (leftBefore - left);
    if (left == 0) continue;
    const auto [largest, second] = largestGroups(board, static_cast<std::int8_t>(match.blockType));
    value += 75 * std::min(largest, left) + 30 * std::min(second, left);
  }
  return value;
}

double valueForCollect(const PlainBoard& board, const PlainBoard& before) {
  constexpr auto kPill = static_cast<std::size_t>(PlainBoard::kPillType);
  double value =
      600 * (board.taken[kPill] - before.taken[kPill]) + 0.03 * (board.score - before.score) + 60 * blastersOn(board);
  for (int col = 1; col <= kGridColumns; ++col) {
    int below = 0;
    for (int row = kGridRows; row >= 1; --row) {
      const Place place = PlainBoard::placeOf(col, row);
      if (board.at(place).type == PlainBoard::kPillType) value -= 40 * below;
      if (!board.isWall(place) || below > 0) ++below;
    }
  }
  return value;
}

/// How often a shape could be drawn at once, up to three.
int readyShapes(const PlainBoard& board, const ShapeConfiguration* shape) {
  int ready = 0;
  forEachPlace([&](Place place) {
    if (ready >= 3 || !board.isLinkable(place)) return;
    const std::int8_t type = board.at(place).type;
    const auto isAlike = [&](int cols, int rows) {
      return board.at(static_cast<Place>(place + rows * PlainBoard::kWidth + cols)).type == type;
    };
    if (shape == &ShapesConfigurations[0]) {
      const bool corners[] = {isAlike(-1, -1), isAlike(1, -1), isAlike(1, 1), isAlike(-1, 1)};
      for (int i = 0; i < 4; ++i) ready += corners[i] && corners[(i + 1) % 4];
    } else if (shape == &ShapesConfigurations[1]) {
      ready += (isAlike(1, 0) || isAlike(-1, 0)) && (isAlike(0, 1) || isAlike(0, -1));
    } else {
      for (const auto& [cols, rows] : {GridCell{1, 0}, GridCell{0, 1}}) {
        if (!isAlike(-cols, -rows) || !isAlike(cols, rows)) continue;
        const int further = place + 2 * (rows * PlainBoard::kWidth + cols);
        const bool isLong =
            further < static_cast<int>(PlainBoard::kPlaces) && board.at(static_cast<Place>(further)).type == type;
        ready += shape == &ShapesConfigurations[2] || isLong;
      }
    }
  });
  return std::min(ready, 3);
}

double valueForShapes(const PlainBoard& board, const PlainBoard& before) {
  double value = 0.02 * (board.score - before.score);
  const std::vector<ShapeGoal>& shapes = board.level->goalParams.shapes;
  for (std::size_t i = 0; i < shapes.size(); ++i) {
    value += 1000 * (before.shapesLeft[i] - board.shapesLeft[i]);
    if (board.shapesLeft[i] > 0) value += 120 * readyShapes(board, shapes[i].shapeConfiguration);
  }
  return value;
}

double valueForOoze(const PlainBoard& board, const PlainBoard& before) {
  double value =
      200 * (before.oozeLeft - board.oozeLeft) + 80 * blastersOn(board) + 0.02 * (board.score - before.score);
  forEachPlace([&](Place place) {
    if (!board.hasOoze(place) || !board.isLinkable(place)) return;
    const int alike = alikeAround(board, place);
    value += alike >= 2 ? 30 : 10 * alike;
  });
  return value;
}

/// How good a board is for the goal, after one that was there before.
double valueOf(const PlainBoard& board, const PlainBoard& before) {
  constexpr double kWin = 1e6;
  const double won = board.isWon() ? kWin : 0;
  switch (board.level->type) {
    case GoalKind::kGoalScore:
      return won + valueForScore(board, before);
    case GoalKind::kGoalMatch:
      return won + valueForMatch(board, before);
    case GoalKind::kGoalCollect:
      return won + valueForCollect(board, before);
    case GoalKind::kGoalShape:
      return won + valueForShapes(board, before);
    case GoalKind::kGoalOoze:
      return won + valueForOoze(board, before);
  }
  return won;
}

/// After the chain, and before anything new falls.
double valueAfter(const PlainBoard& board, const Links& chain) {
  PlainBoard after = board;
  after.isRefilled = false;
  after.play(chain);
  return valueOf(after, board);
}

// --- playing ---------------------------------------------------------------------------------------------------------

bool asksForShapes(const PlainBoard& board) { return !board.level->goalParams.shapes.empty(); }

Links bestOfSome(const PlainBoard& board, Random& random, int sees) {
  Links best;
  double bestValue = 0;
  for (int i = 0, seen = 0; i < kPlayerTries && seen < sees; ++i) {
    const Place start = somePlace(random);
    Links chain = walkFrom(board, start, {.isThrifty = i % 2 == 1, .stopChance = i % 4 == 0 ? 0.3 : 0}, random);
    if (asksForShapes(board) && chain.size() > kShortestChain && i % 2 == 1) {
      const Links shape = walkFrom(board, start, {.longest = i % 3 == 0 ? 4 : 3}, random);
      if (board.findShape(shape)) chain = shape;
    }
    if (chain.size() < kShortestChain) continue;
    ++seen;
    const double value = valueAfter(board, chain);
    if (best.size() > 0 && value <= bestValue) continue;
    bestValue = value;
    best = chain;
  }
  return best.size() > 0 ? best : randomChain(board, random);
}

struct Candidate {
  double value;
  Links chain;
};

/// The best of many chains first, no two that end alike.
std::vector<Candidate> manyChains(const PlainBoard& board, Random& random) {
  std::vector<Candidate> found;
  const auto add = [&](const Links& chain) {
    if (chain.size() >= kShortestChain) found.push_back({valueAfter(board, chain), chain});
  };
  constexpr double kStopChances[] = {0, 0.35, 0.12};
  for (int i = 0; i < kLookingTries; ++i) {
    add(walkFrom(board, somePlace(random), {.isThrifty = i % 2 == 1, .stopChance = kStopChances[i % 3]}, random));
  }
  if (asksForShapes(board)) {
    forEachPlace([&](Place place) {
      for (const int longest : {3, 4, 3, 4}) {
        const Links shape = walkFrom(board, place, {.longest = longest}, random);
        if (board.findShape(shape)) add(shape);
      }
    });
  }
  add(longestChain(board, random, 3));
  std::ranges::sort(found, std::greater(), &Candidate::value);

  std::vector<Candidate> different;
  for (const Candidate& one : found) {
    const bool isKnown = std::ranges::any_of(different, [&](const Candidate& other) {
      return other.chain.size() == one.chain.size() && other.chain.head() == one.chain.head();
    });
    if (!isKnown) different.push_back(one);
    if (different.size() == kLookingPlaysOn) break;
  }
  return different;
}

/// What comes of a chain, with one refill of many.
double valueOfPlayingOn(const PlainBoard& board, const Links& chain, Random& chance) {
  constexpr double kEarlyWin = 2e5;
  PlainBoard ahead = board;
  ahead.random = &chance;
  ahead.play(chain);
  int moves = 0;
  for (; moves < kMovesDeep && !ahead.isWon(); ++moves) ahead.play(bestOfSome(ahead, chance, kSeesWhilePlayingOn));
  return valueOf(ahead, board) + (ahead.isWon() ? kEarlyWin * (kMovesDeep - moves) : 0);
}

Links bestAhead(const PlainBoard& board, Random& random) {
  const std::vector<Candidate> candidates = manyChains(board, random);
  const auto seed = static_cast<std::uint64_t>(random.whole(0, 1LL << 40));
  Links best;
  double bestValue = 0;
  for (const Candidate& candidate : candidates) {
    double value = 0;
    for (std::uint64_t refill = 0; refill < kRefills; ++refill) {
      Random chance;
      chance.seed(seed + refill);
      value += valueOfPlayingOn(board, candidate.chain, chance);
    }
    if (best.size() > 0 && value <= bestValue) continue;
    bestValue = value;
    best = candidate.chain;
  }
  return best;
}

}  // namespace

Links chooseChain(Bot bot, const PlainBoard& board, Random& random) {
  switch (bot) {
    case Bot::kRandom:
      return randomChain(board, random);
    case Bot::kGreedy:
      return longestChain(board, random, 3);
    case Bot::kPlayer:
      return bestOfSome(board, random, kPlayerSees);
    case Bot::kLooking:
      return bestAhead(board, random);
  }
  return {};
}
