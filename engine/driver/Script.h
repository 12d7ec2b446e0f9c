#pragma once

#include <string>
#include <vector>

/// A stretch of play, written down: a command a line, empty lines and lines that start with # aside.
///
///     wait 500            milliseconds
///     tap btPlay          or tap 160 240; press, move and release do it in parts; btShop#2 is the second of several
///     finger 2            presses, moves and releases that follow are this finger's; it begins with 1
///     key back
///     type Ann Lee        into the text input that has the keyboard
///     tilt 0.3 -0.9       where the earth pulls the device: 1 is to its right edge, or its upper one
///     suspend             resume
///     answer 1            the open alert: a button from 1, or 0 to cancel
///     picture home.png    what the screen shows now
///     tree                what is on the stage, an object a line
class Script {
 public:
  /// Reads the whole file. Raises an error that names the first line that is wrong.
  explicit Script(const std::string& file);

  /// Plays it with the running application, until it ends or the program does. Raises an error that names the line
  /// that could not be played.
  void play() const;

  struct Command;
  /// What follows a command's name.
  struct Parameters {
    double number = 0, y = 0;
    std::string text;
  };

 private:
  struct Step {
    int line;
    const Command* command;
    Parameters parameters;
  };
  [[noreturn]] void fail(int line, const std::string& message) const;

  std::string file;
  std::vector<Step> steps;
};
