// Somebody who plays the whole game: whole-game --help
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>

#include "Console.h"
#include "Driver.h"
#include "GameLevels.h"
#include "Person.h"
#include "StartUp.h"

namespace {

/// With the room that the C library keeps for the next pictures, which comes and goes. The game takes no more from play
/// to play, but with every start the graphics driver keeps some kilobytes of the window before.
double megabytes() {
  std::ifstream memory("/proc/self/statm");
  double whole = 0, resident = 0;
  memory >> whole >> resident;
  return resident * 4096 / 1e6;
}

/// Every different line that the game prints, once.
void listen() {
  static std::set<std::string> heard;
  app().console.sink = [](std::string_view text) {
    if (heard.emplace(text).second) std::cout << "    " << text << std::flush;
  };
}

}  // namespace

int main(int count, char** arguments) {
  Person person(static_cast<int>(gameLevels().size()));
  // The game is started again and again, and finds its documents.
  std::string folder = std::filesystem::temp_directory_path() / "whole-game-XXXXXX";
  if (!mkdtemp(folder.data())) return EXIT_FAILURE;
  std::string option = "--data";
  std::vector<char*> all(arguments, arguments + count);
  all.insert(all.begin() + 1, {option.data(), folder.data()});
  const auto start = [] {
    listen();
    startUp();
  };
  person.tell = [&](const GameOver& end) {
    std::cout << "level " << GameLevelsManager->getLevel()->index << (end.completed ? " won" : " lost") << ", play "
              << person.plays << ", start " << person.starts << ", " << static_cast<int>(megabytes()) << " MB"
              << std::endl;
  };
  const int status =
      runProgram(static_cast<int>(all.size()), all.data(), gameSettings(), start, [&] { return person.play(); });
  std::filesystem::remove_all(folder);
  return status;
}
