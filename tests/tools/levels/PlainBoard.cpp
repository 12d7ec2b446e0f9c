#include "PlainBoard.h"

#include <gmock/gmock.h>

#include "Bots.h"
#include "LevelInGame.h"
#include "StartedGame.h"

namespace {

/// The visible cells, rows from the top: a letter for the block, then * for a blaster, 2 for a second hit, ~ for ooze.
std::string describe(const PlainBoard& board) {
  std::string text;
  for (int row = 1; row <= kGridRows; ++row) {
    for (int col = 1; col <= kGridColumns; ++col) {
      const Place place = PlainBoard::placeOf(col, row);
      const PlainBoard::Cell& cell = board.at(place);
      text += cell.type == PlainBoard::kNothing ? '_' : "abcdefgOlp"[cell.type];
      text += board.hasOoze(place) ? '~' : cell.hitPoints > 1 ? '2' : ' ';
    }
    text += '\n';
  }
  return text;
}

std::string describe(const Links& chain) {
  std::string text;
  for (const Place place : chain) {
    const auto [col, row] = PlainBoard::cellOf(place);
    text += "(" + std::to_string(col) + ", " + std::to_string(row) + ") ";
  }
  return text;
}

}  // namespace

using PlainBoardTest = StartedGame;

// What the bots think on is the board of the game. Only one colour falls, so that chance has no part in it but for the
// places of new blasters, which are read anew before each chain.
TEST_F(PlainBoardTest, TheSameChainsLeadToTheSameCells) {
  constexpr int kChains = 12;
  constexpr double kFlight = 2000;
  Random random;
  for (int number = 1; number <= std::ssize(*GameLevels); ++number) {
    LevelRecord& level = GameLevels->at(static_cast<std::size_t>(number) - 1);
    level.waves = {{.blocks = {6}}};
    level.moves = 2 * kChains;
    level.goalParams.score = 1'000'000;
    for (GoalParams::Match& match : level.goalParams.matches) match.amount = 1000;
    const auto play = make<LevelInGame>(number, random);
    for (int i = 0; i < kChains && !play->hasEnded(); ++i) {
      const std::string before = describe(play->board());
      const Links chain = chooseChain(i % 3 == 0 ? Bot::kGreedy : Bot::kRandom, play->board(), random);
      PlainBoard expected = play->board();
      expected.play(chain);
      play->link(chain);
      advance(kFlight, 50);                                        // of a shape to the goal, where it counts
      if (expected.isWon()) break;                                 // the game goes on by itself
      if (expected.reactions > play->board().reactions) continue;  // alike, but not the same
      SCOPED_TRACE("level " + std::to_string(number) + ", chain " + describe(chain) + "on\n" + before);
      ASSERT_EQ(describe(play->board()), describe(expected));
      ASSERT_EQ(play->board().score, expected.score);
      ASSERT_EQ(play->board().taken, expected.taken);
      ASSERT_EQ(play->board().shapesLeft, expected.shapesLeft);
      if (expected.shuffles > play->board().shuffles) break;
    }
  }
}
