#include "Person.h"

#include "StartedGame.h"

using PersonTest = StartedGame;

// The whole game is played by hand: build/bin/whole-game.
TEST_F(PersonTest, FindsTheWayFromTheFirstStartThroughThreeLevels) {
  Person person(3);
  while (person.play()) startAgain();
  EXPECT_GE(person.wins, 3);
}
