#pragma once

#include <fstream>

#include "Scenes.h"
#include "Script.h"
#include "StartUp.h"
#include "TestApplication.h"

/// The game as the player finds it: on the home screen.
class StartedGame : public TestApplication {
 protected:
  StartedGame() { start(); }

  void start() {
    application->start(startUp);
    advance(100);
    takePrinted();
  }
  /// Ends the game and starts it again.
  void startAgain() {
    restart();
    start();
  }
  /// Plays a script: a command a line.
  void play(const std::string& script) {
    const std::string file = documents + "/script";
    std::ofstream(file) << script;
    Script(file).play();
  }
  const std::string& screen() const { return app().scenes.currentName(); }
};
