/*
 * Checks that the logger writes to the console and to a file that survives a restart, and that it
 * does neither while debugging is off.
 */
#include "QVLogger.h"

#include "Files.h"
#include "LibraryModules.h"
#include "QVConfiguration.h"
#include "TestApplication.h"

namespace {

struct QVLoggerTest : TestApplication {
  QVLoggerTest() { startDebugging(); }
  // Called again after a restart, which needs the modules and the flag anew.
  void startDebugging() {
    addLibraryModules();
    configQV->debug = true;
  }
  std::string log() const { return app().files.read("log.txt", Directory::kDocuments).value_or(""); }
};

TEST_F(QVLoggerTest, WritesToConsoleAndFile) {
  QVLogger->warning("a", Record{{1, 2}}, 3);
  const std::string shown = takePrinted();
  EXPECT_TRUE(shown.starts_with("\nWARNING:1: a\nWARNING:2: printTable call :\n"));
  EXPECT_TRUE(shown.ends_with("}\nWARNING:3: 3\n"));
  EXPECT_EQ(log(), "a\n3\n");
  restart();
  startDebugging();
  // The empty value ends the list, so "y" is not written.
  QVLogger->log(kLoggerDebug, "x", Value(), "y");
  QVLogger->log(kLoggerCritical, "z");
  EXPECT_EQ(takePrinted(), "\nINFO:1: x\n\nCRITICAL:1: z\n");
  EXPECT_EQ(log(), "a\n3\nx\nz\n");
}

TEST_F(QVLoggerTest, IsSilentInReleases) {
  configQV->debug = false;
  QVLogger->error("a");
  QVLogger->log("b");
  EXPECT_EQ(takePrinted(), "");
  EXPECT_EQ(log(), "");
}

}  // namespace
