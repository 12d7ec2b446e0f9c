#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "Bots.h"
#include "EnumNames.h"

/// How hard a level is meant to be. Difficulty rises in waves: after a hard one comes a rest.
enum class LevelKind { kRest, kNormal, kHard };
inline constexpr const char* kLevelKindNames[] = {"rest", "normal", "hard"};
constexpr Names<LevelKind> namesOf(LevelKind) { return kLevelKindNames; }
LevelKind kindOf(int number);

/// What became of many plays of a level by one bot.
struct PlayFigures {
  int plays = 0, wins = 0;
  int moves = 0;                           ///< made in all plays
  int shuffled = 0;                        ///< plays in which the board had nothing to do
  std::vector<int> movesLeft{}, scores{};  ///< of the plays that were won

  void add(const PlainBoard& ended);
  void add(const PlayFigures& more);
  double winsOf100() const { return plays > 0 ? 100.0 * wins / plays : 0; }
};

struct LevelFigures {
  int number = 0;
  const LevelRecord* level = nullptr;
  std::array<PlayFigures, std::size(kBotNames)> bots{};
  std::optional<double> secondsPerMove{};  ///< that the board takes, if it was measured

  const PlayFigures& of(Bot bot) const { return bots[static_cast<std::size_t>(bot)]; }
  bool has(Bot bot) const { return of(bot).plays > 0; }
  /// Of 100 plays that the bot has won, how many ended with so many stars.
  double starsOf100(Bot bot, int stars) const;
  /// How long the player's bot plays, at a person's pace.
  std::optional<double> seconds() const;

  /// What the level should reach and doesn't; empty when all is well.
  std::vector<std::string> misses() const;
};

/// "32 red, 25 blue"
std::string goalText(const LevelRecord& level);
