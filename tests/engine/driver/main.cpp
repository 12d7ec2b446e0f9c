#include <gtest/gtest.h>

#include <string_view>

#include "Driver.h"
#include "Garden.h"

/// Runs the tests, or, as they ask for it, the program that they drive.
int main(int count, char** arguments) {
  if (count > 1 && std::string_view(arguments[1]) == "garden") {
    return runProgram(count - 1, arguments + 1, {.name = "garden", .resourceFolder = RESOURCES_FOLDER}, startGarden);
  }
  testing::InitGoogleTest(&count, arguments);
  return RUN_ALL_TESTS();
}
