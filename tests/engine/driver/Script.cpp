// Scripts and the command line: the whole program, driven as a player or a maker would.
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/file.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

#include "PictureComparison.h"
#include "Processes.h"
#include "TestApplication.h"

namespace {

using testing::HasSubstr;
using testing::Not;

class Scripts : public TestApplication {
 protected:
  struct Result {
    int status;
    std::string output;
  };

  Result run(std::vector<std::string> options) {
    options.insert(options.begin(), {ownProgram(), "garden"});
    Process program(options, file("output"));
    const int status = program.wait();
    return {status, program.output()};
  }
  Result play(const std::string& script, std::vector<std::string> options = {}) {
    std::ofstream(file("script")) << script;
    options.insert(options.end(), {"--script", file("script")});
    return run(std::move(options));
  }
  std::string file(const std::string& name) const { return documents + "/" + name; }
  static void expectSame(const std::string& name) {
    expectPicture(newPicture(name), TEST_DATA_FOLDER "/engine/driver/expected/" + name);
  }
};

}  // namespace

TEST_F(Scripts, PlayTheProgramAndTakeItsPicture) {
  const Result result = play(
      "# A walk through the garden\n"
      "wait 500\n"
      "tap 160 110\n"
      "press 160 110\n"
      "move 195 170\n"
      "release\n"
      "wait 20\n"
      "picture " +
      newPicture("day.png") +
      "\n"
      "tap Night\n"
      "wait 220\n"
      "picture " +
      newPicture("dusk.png") +
      "\n"
      "wait 300\n"
      "picture " +
      newPicture("night.png") +
      "\n"
      "tree\n");
  EXPECT_EQ(result.status, 0);
  EXPECT_EQ(result.output,
            "system\tstart\n"
            "day\n"
            "flower\tbegan\t160\t110\n"
            "flower\tended\t160\t110\n"
            "flower\tbegan\t160\t110\n"
            "flower\tmoved\t195\t170\n"
            "flower\tended\t195\t170\n"
            "night\n"
            "group 0 0 320 480 alpha 1\n"
            "  group 0 0 320 480 alpha 1\n"
            "    rectangle 0 0 320 480 alpha 1\n"
            "    circle 110 110 210 210 alpha 1\n"
            "    text \"Good night.\nThe flowers sleep.\" 60 252 260 308 alpha 1\n"
            "system\texit\n");
  for (const char* name : {"day.png", "dusk.png", "night.png"}) expectSame(name);
}

TEST_F(Scripts, ShowEveryShapeOfScreenCrisply) {
  for (const char* size : {"640x960", "1280x2274"}) {
    const std::string name = "day-" + std::string(size) + ".png";
    EXPECT_EQ(play("wait 500\npicture " + newPicture(name), {"--size", size}).status, 0);
    expectSame(name);
  }
}

TEST_F(Scripts, AreTheSameWheneverTheyArePlayed) {
  const std::string script = "wait 300\ntap 160 110\nsuspend\nwait 500\ntap 160 110\nresume\nkey back\ntree\n";
  const Result first = play(script);
  EXPECT_EQ(play(script).output, first.output);
  EXPECT_THAT(first.output, HasSubstr("flower\tended\t160\t110\nsystem\tsuspend\nsystem\tresume\nkey\tback\tdown\n"));
}

TEST_F(Scripts, SayInOneLineWhatIsWrong) {
  const struct {
    const char* script;
    const char* message;
  } kCases[] = {{"wait 5\njump 3", "script:2: there is no command jump\n"},
                {"tap", "script:1: \"tap X Y or ID\" is what it takes\n"},
                {"tap 5", "script:1: \"tap X Y or ID\" is what it takes\n"},
                {"tap 5 6 7", "script:1: \"tap X Y or ID\" is what it takes\n"},
                {"tap Night 7", "script:1: \"tap X Y or ID\" is what it takes\n"},
                {"wait -5", "script:1: \"wait MS\" is what it takes\n"},
                {"wait nan", "script:1: \"wait MS\" is what it takes\n"},
                {"tilt 1", "script:1: \"tilt X Y\" is what it takes\n"},
                {"key escape", "script:1: \"key NAME\" is what it takes\n"},
                {"picture", "script:1: \"picture FILE.png\" is what it takes\n"}};
  for (const auto& [script, message] : kCases) {
    const Result result = play(script);
    EXPECT_EQ(result.status, 2) << script;
    EXPECT_EQ(result.output, "garden: " + documents + "/" + message);
  }
  // These show only while it is played.
  for (const char* script : {"release", "answer 1", "type Ann", "press 1 1\npress 1 1", "press 1 1\nfinger 2\nmove 2 2",
                             "picture /nowhere/here.png", "tap Noon", "wait 1e17", "wait 1e9", "suspend\nwait 1e17"}) {
    const Result result = play(script);
    EXPECT_EQ(result.status, 2) << script;
    EXPECT_THAT(result.output, HasSubstr("script:")) << script;
  }
}

TEST_F(Scripts, EndWhenTheSystemAsksForIt) {
  std::ofstream script(file("script"));
  for (int days = 0; days < 1000; ++days) script << "wait 86400000\n";
  script.close();
  Process program({ownProgram(), "garden", "--script", file("script")}, file("output"));
  EXPECT_TRUE(program.waitToHear("day\n"));
  program.signal(SIGTERM);
  EXPECT_EQ(program.wait(), 0);
  EXPECT_EQ(program.output(), "system\tstart\nday\nsystem\texit\n");
}

TEST_F(Scripts, LeaveTheDocumentsOfARunningProgramAlone) {
  const auto play = [this] { return Scripts::play("wait 1\n", {"--data", documents}); };
  const int folder = ::open(documents.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  ASSERT_EQ(::flock(folder, LOCK_EX), 0);
  EXPECT_EQ(play().output, "garden: another one is running with these documents\n");
  ::close(folder);
  EXPECT_EQ(play().status, 0);
}

TEST_F(Scripts, KnowTheirOptions) {
  const std::vector<std::string> kWrong[] = {
      {"--jump"},          {"--script"},        {"--script", "/nowhere"},   {"--script", "/tmp"},
      {"--seed", "x"},     {"--seed", "-1"},    {"--size", "320"},          {"--size", "0x5"},
      {"--size", "3x4x5"}, {"--as", "toaster"}, {"--data", "/proc/nothing"}};
  for (const auto& options : kWrong) {
    const Result result = run(options);
    EXPECT_EQ(result.status, 2) << options[0];
    EXPECT_EQ(std::ranges::count(result.output, '\n'), 1) << result.output;
    EXPECT_THAT(result.output, testing::StartsWith("garden: "));
  }
  const Result help = run({"--help"});
  EXPECT_EQ(help.status, 0);
  EXPECT_THAT(help.output, HasSubstr("--script FILE"));
}
