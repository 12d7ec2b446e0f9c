#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "Application.h"
#include "Clock.h"
#include "Console.h"
#include "Group.h"
#include "Window.h"

/// A new application for every test, in a world of its own: time moves only by `advance`, documents lie in a folder
/// that ends with the test. The window stays open from test to test.
class TestApplication : public ::testing::Test {
 protected:
  TestApplication() { restart(); }

  /// Ends the application and starts the next one, which finds the documents of the first.
  void restart();
  /// The same, playing a machine or with other settings.
  void restart(ApplicationSettings settings);
  /// The settings that a test's application starts with.
  ApplicationSettings testSettings() const;

  /// Runs frames until so many milliseconds have passed; the last one is shorter if need be.
  void advance(double milliseconds, double frame = 1000.0 / 60);

  /// What the program has printed since the last call.
  std::string takePrinted() { return std::exchange(printed, {}); }

  std::string documents;  ///< the folder of the player's documents
  std::string printed;

 private:
  struct Folder {
    Folder();
    ~Folder();
    std::string path;
  };
  Folder folder;

 protected:
  std::unique_ptr<Application> application;
};
