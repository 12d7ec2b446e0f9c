#pragma once

#include "EnumNames.h"
#include "PlainBoard.h"

/// Who plays. They know the board as it stands, but not what will fall.
enum class Bot {
  kRandom,   ///< links whatever it meets
  kGreedy,   ///< takes the longest chain
  kPlayer,   ///< finds fifteen chains and takes the one that leaves the board best for the goal: ordinary people
  kLooking,  ///< finds seventy, and plays the best eight on with three different refills, three moves deep
};
inline constexpr const char* kBotNames[] = {"random", "greedy", "player", "looking"};
constexpr Names<Bot> namesOf(Bot) { return kBotNames; }

/// The chain that it draws on a board that has one. The random source is the bot's own.
Links chooseChain(Bot bot, const PlainBoard& board, Random& random);
