#include "Figures.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kGiven = 4;  // the first levels are what they are
constexpr int kRests[] = {1, 2, 3, 5, 7, 8, 11, 13, 16, 20, 23, 24, 25, 31, 33, 38, 39, 42, 49, 55, 61, 68, 74};
constexpr int kHards[] = {12, 18, 22, 30, 37, 41, 48, 54, 60, 67, 73, 75};

// --- what is aimed at, of 100 plays ---

struct Range {
  double least, most;
};
/// Falls evenly from one level to another.
struct Slope {
  int first, last;
  double atFirst, atLast;
  double at(int number) const {
    return std::lerp(atFirst, atLast, static_cast<double>(number - first) / (last - first));
  }
};
constexpr double kPlayerInRests = 90;
constexpr Slope kPlayerInNormals = {.first = 5, .last = 75, .atFirst = 92, .atLast = 50};
constexpr Slope kPlayerInHards = {.first = 12, .last = 75, .atFirst = 70, .atLast = 30};
constexpr double kTolerance = 7;  // one move more or less changes as much
constexpr double kLookingInHards = 50, kLookingInOthers = 80;

constexpr int kRandomFails = 10, kLookingPays = 18;  // from these levels on, outside rests
constexpr double kMostRandom = 10, kLeastOverGreedy = 15;

constexpr Range kThreeStars = {5, 40};  // of the player's wins; rests may give them away
constexpr double kThreeStarsOfLooking = 10;
constexpr double kMostWithoutStars = 2;
constexpr double kMostShuffled = 5;
constexpr Range kSeconds = {50, 180};
constexpr double kSecondsToThink = 3;  // for each move

constexpr double kStarShares[] = {0, 0.2, 0.7, 1};  // of the score for three

const char* const kBlockNames[] = {"blue", "green", "red", "orange", "purple", "aqua", "white", "wall", "lump", "pill"};
const char* const kShapeNames[] = {"V", "L", "line of 3", "line of 4"};

std::string whole(double number) { return std::to_string(std::lround(number)); }

}  // namespace

LevelKind kindOf(int number) {
  if (std::ranges::find(kRests, number) != std::end(kRests)) return LevelKind::kRest;
  return std::ranges::find(kHards, number) != std::end(kHards) ? LevelKind::kHard : LevelKind::kNormal;
}

void PlayFigures::add(const PlainBoard& ended) {
  ++plays;
  moves += ended.moves;
  shuffled += ended.shuffles > 0;
  if (!ended.isWon()) return;
  ++wins;
  movesLeft.push_back(ended.movesLeft);
  scores.push_back(ended.score);
}

void PlayFigures::add(const PlayFigures& more) {
  plays += more.plays;
  wins += more.wins;
  moves += more.moves;
  shuffled += more.shuffled;
  movesLeft.insert(movesLeft.end(), more.movesLeft.begin(), more.movesLeft.end());
  scores.insert(scores.end(), more.scores.begin(), more.scores.end());
}

double LevelFigures::starsOf100(Bot bot, int stars) const {
  const std::vector<int>& scores = of(bot).scores;
  if (scores.empty()) return 0;
  const auto count = std::ranges::count_if(scores, [&](int score) {
    const double part = static_cast<double>(score) / level->threeStarsScore;
    const auto reached = std::ranges::count_if(kStarShares, [part](double share) { return part >= share; });
    return reached - 1 == stars;
  });
  return 100.0 * static_cast<double>(count) / static_cast<double>(scores.size());
}

std::optional<double> LevelFigures::seconds() const {
  const PlayFigures& player = of(Bot::kPlayer);
  if (!secondsPerMove || player.plays == 0) return {};
  return (kSecondsToThink + *secondsPerMove) * player.moves / player.plays;
}

std::vector<std::string> LevelFigures::misses() const {
  std::vector<std::string> found;
  if (number <= kGiven) return found;
  const LevelKind kind = kindOf(number);
  const auto expect = [&](const std::string& what, double figure, double least, double most) {
    if (figure >= least && figure <= most) return;
    const std::string aim = figure < least ? "at least " + whole(least) : "at most " + whole(most);
    found.push_back(what + " " + whole(figure) + ", " + aim);
  };
  const double random = of(Bot::kRandom).winsOf100(), greedy = of(Bot::kGreedy).winsOf100();
  const double player = of(Bot::kPlayer).winsOf100(), looking = of(Bot::kLooking).winsOf100();

  if (has(Bot::kPlayer)) {
    const double aim = (kind == LevelKind::kHard ? kPlayerInHards : kPlayerInNormals).at(number);
    const bool isRest = kind == LevelKind::kRest;
    expect("player", player, isRest ? kPlayerInRests : aim - kTolerance, isRest ? 100 : aim + kTolerance);
    expect("three stars", starsOf100(Bot::kPlayer, 3), kThreeStars.least, isRest ? 100 : kThreeStars.most);
    expect("no star", starsOf100(Bot::kPlayer, 0), 0, kMostWithoutStars);
    expect("shuffles", 100.0 * of(Bot::kPlayer).shuffled / of(Bot::kPlayer).plays, 0, kMostShuffled);
  }
  if (const auto time = seconds())
    expect("seconds", *time, kind == LevelKind::kRest ? 0 : kSeconds.least, kSeconds.most);
  if (has(Bot::kLooking)) {
    expect("looking", looking, kind == LevelKind::kHard ? kLookingInHards : kLookingInOthers, 100);
    expect("three stars of looking", starsOf100(Bot::kLooking, 3), kThreeStarsOfLooking, 100);
  }
  if (kind == LevelKind::kRest) return found;
  if (has(Bot::kRandom) && number >= kRandomFails) expect("random", random, 0, kMostRandom);
  if (has(Bot::kGreedy) && has(Bot::kLooking) && number >= kLookingPays) {
    expect("looking over greedy", looking - greedy, kLeastOverGreedy, 100);
  }
  return found;
}

std::string goalText(const LevelRecord& level) {
  const GoalParams& goal = level.goalParams;
  std::string text;
  const auto add = [&text](int amount, const std::string& what) {
    text += (text.empty() ? "" : ", ") + std::to_string(amount) + " " + what;
  };
  switch (level.type) {
    case GoalKind::kGoalScore:
      add(goal.score, "points");
      break;
    case GoalKind::kGoalMatch:
      for (const auto& [type, amount] : goal.matches) add(amount, entryFor(type, kBlockNames));
      break;
    case GoalKind::kGoalCollect:
      add(goal.amount, "pills");
      break;
    case GoalKind::kGoalShape:
      for (const auto& [shape, amount] : goal.shapes) add(amount, kShapeNames[shape - ShapesConfigurations]);
      break;
    case GoalKind::kGoalOoze: {
      int ooze = 0;
      for (const std::string_view row : *goal.oozeConfiguration) ooze += static_cast<int>(std::ranges::count(row, 'O'));
      add(ooze, "ooze");
      break;
    }
  }
  return text;
}
