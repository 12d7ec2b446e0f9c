#pragma once

#include <filesystem>
#include <fstream>

#include "Scenes.h"
#include "Script.h"
#include "StartUp.h"
#include "TestApplication.h"
#include "TouchablePlace.h"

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
  /// Ends the game without a word, as the system does when it needs room, and starts it again.
  void killAndStart() {
    copyDocuments("killed");
    startFrom("killed");
  }
  /// Keeps what lies on the disk at this moment, which is all that a game finds that is killed now.
  void copyDocuments(const std::string& name) const {
    std::filesystem::copy(documents, documents + "-" + name, std::filesystem::copy_options::recursive);
  }
  /// Ends the game and starts the one whose documents were kept under that name.
  void startFrom(const std::string& name) {
    application.reset();
    std::filesystem::remove_all(documents);
    std::filesystem::rename(documents + "-" + name, documents);
    startAgain();
  }
  /// Plays a script: a command a line.
  void play(const std::string& script) {
    const std::string file = documents + "/script";
    std::ofstream(file) << script;
    Script(file).play();
  }
  /// The topmost of that type, or nothing.
  template <class T>
  static T* find() {
    return findTopmost<T>(app().stage);
  }
  const std::string& screen() const { return app().scenes.currentName(); }
};
