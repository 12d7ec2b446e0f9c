#pragma once

#include <functional>
#include <string>

#include "Random.h"
#include "SeenBoard.h"

/// Somebody who found the game this morning and plays it to its end: by touches alone, through all its screens. Loses,
/// buys, reads, leaves and comes back.
///
///     Person person(75);
///     while (person.play()) startTheGameAgain();
class Person {
 public:
  explicit Person(int lastLevel, std::uint64_t seed = 1) : lastLevel(lastLevel) { dice.seed(seed); }

  /// Plays until the last level is won and answers false, or ends the game meanwhile, and wants it started again.
  /// Raises an error when there is no way on.
  bool play();

  int plays = 0, wins = 0, starts = 0;
  std::function<void(const GameOver& end)> tell;  ///< after each play
  /// Lets a frame pass. Whoever measures or draws the frames puts his own in its place.
  std::function<void(double milliseconds)> takeFrame = [](double milliseconds) { app().step(milliseconds); };

 private:
  void act();
  bool pressSomething();
  bool pressAnything();
  int timesPressed(const std::string& button) const;
  bool press(const std::string& button);
  bool playBoard();
  void look(double milliseconds);

  const int lastLevel;
  Random dice;
  Ref<SeenBoard> seen;
  double sinceProgress = 0;  ///< milliseconds
  std::string lastPressed;
  int pressedAgain = 0;
  bool isDone = false, wantsToLeave = false;
};
