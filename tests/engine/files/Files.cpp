/*
 * Tests the application's file store: what is written comes back byte for byte, names that climb
 * out of a directory are refused, and failures say why and at which step. Most tests reach the
 * store through the running application, and restart() shows what outlives the program: documents
 * do, temporary files don't. The last test forks a writer and kills it at varying moments to show
 * that a replaced file is found whole.
 */
#include "Files.h"

#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "TestApplication.h"

namespace {

class FilesTest : public TestApplication {
 protected:
  // Asked of app() on each call, so a test can go on using it after restart().
  Files& files() { return app().files; }
};

TEST_F(FilesTest, KeepsWhatIsWritten) {
  // The length must be given, because the text holds a NUL and would otherwise end there after 15
  // of its 26 bytes.
  const std::string content("first\r\n\nsecond \0 half\nlast", 26);
  EXPECT_TRUE(files().write("saves/one/game.txt", Directory::kDocuments, content));
  EXPECT_EQ(files().read("saves/one/game.txt", Directory::kDocuments), content);
  EXPECT_TRUE(files().append("saves/one/game.txt", Directory::kDocuments, " line"));

  std::vector<std::string> lines;
  const auto note = [&](std::string_view line) { lines.emplace_back(line); };
  EXPECT_TRUE(files().readLines("saves/one/game.txt", Directory::kDocuments, note));
  // Both "\r\n" and "\n" end a line and are left out, an empty line still counts, and a NUL is an
  // ordinary byte. The content had no final line break, so the appended " line" joins "last".
  EXPECT_EQ(lines, (std::vector<std::string>{"first", "", std::string("second \0 half", 13), "last line"}));

  restart();
  EXPECT_TRUE(files().exists("saves/one/game.txt", Directory::kDocuments));
  EXPECT_TRUE(files().write("new.txt", Directory::kDocuments, "new"));
  // The target exists already: renaming puts the new file in its place.
  EXPECT_TRUE(files().rename("new.txt", "saves/one/game.txt", Directory::kDocuments));
  EXPECT_EQ(files().read("saves/one/game.txt", Directory::kDocuments), "new");
  EXPECT_TRUE(files().remove("saves/one/game.txt", Directory::kDocuments));
  EXPECT_FALSE(files().exists("saves/one/game.txt", Directory::kDocuments));
}

TEST_F(FilesTest, RefusesNamesThatLeaveTheDirectory) {
  const std::string outside = documents + "/../outside.txt";
  // An empty name, absolute or relative ways out, and a NUL inside a name are all refused.
  // "a\..\outside" is refused too, although it would stay inside even if backslashes parted
  // folders.
  for (const std::string& name : {std::string(), outside, std::string("../outside.txt"), std::string("a/../../outside"),
                                  std::string("a\\..\\outside"), std::string("a\0b", 3), std::string("..")}) {
    EXPECT_FALSE(files().path(name, Directory::kDocuments)) << name;
    EXPECT_FALSE(files().write(name, Directory::kDocuments, "x")) << name;
    EXPECT_FALSE(files().replace(name, Directory::kDocuments, "x")) << name;
    EXPECT_FALSE(files().read(name, Directory::kDocuments)) << name;
    EXPECT_FALSE(files().remove(name, Directory::kDocuments)) << name;
    EXPECT_FALSE(files().exists(name, Directory::kDocuments)) << name;
  }
  // Two dots count only when they are a whole part of the path, not at the edge of a longer name.
  EXPECT_TRUE(files().path("..a/b..", Directory::kDocuments));
}

TEST_F(FilesTest, TellsWhyAndWhereItFailed) {
  FileResult result;
  EXPECT_FALSE(files().read("missing.txt", Directory::kDocuments, &result));
  EXPECT_EQ(result.errorNumber, ENOENT);
  EXPECT_EQ(result.failedAt, FileStep::kOpening);
  EXPECT_EQ(result.message, "No such file or directory");

  files().write("folder/file", Directory::kDocuments, "x");
  // A folder can be opened for reading on POSIX systems, so the failure comes one step later than
  // with a missing file.
  EXPECT_FALSE(files().read("folder", Directory::kDocuments, &result));
  EXPECT_EQ(result.failedAt, FileStep::kReading);
  // Failing to replace a folder must leave what is in it untouched, as the next line checks.
  EXPECT_FALSE(files().replace("folder", Directory::kDocuments, "x"));
  EXPECT_EQ(files().read("folder/file", Directory::kDocuments), "x");
  EXPECT_FALSE(files().write("folder/file/deeper", Directory::kDocuments, "x"));

  // A path among the resources is given only for a file that is there, while the documents also
  // give paths for files still to be written.
  EXPECT_FALSE(files().path("missing.txt", Directory::kResource));
  EXPECT_TRUE(files().path("gamefont.ttf", Directory::kResource));
  EXPECT_EQ(files().write("new.txt", Directory::kResource, "x").errorNumber, EROFS);
  EXPECT_EQ(files().remove("gamefont.ttf", Directory::kResource).errorNumber, EROFS);
}

TEST_F(FilesTest, TemporaryFilesArePrivateAndEndWithTheProgram) {
  files().write("deep/note.txt", Directory::kTemporary, "x");
  // Three steps up from the file lead past "deep" and the temporary directory to the folder around
  // it, which only its owner may enter and which goes away with the program.
  const std::filesystem::path file = *files().path("deep/note.txt", Directory::kTemporary);
  const auto own = std::filesystem::status(file.parent_path().parent_path().parent_path()).permissions();
  EXPECT_EQ(own, std::filesystem::perms::owner_all);
  restart();
  EXPECT_FALSE(std::filesystem::exists(file.parent_path().parent_path().parent_path()));
  EXPECT_FALSE(files().exists("deep/note.txt", Directory::kTemporary));
}

/// Changes a variable of the environment, or takes it away, as long as it stands.
class Surroundings {
 public:
  Surroundings(const char* variable, const char* value) : name(variable) {
    // Copied before set() runs, because changing the environment may invalidate the pointer from
    // getenv.
    if (const char* usual = std::getenv(name)) before = usual;
    set(value);
  }
  ~Surroundings() { set(before ? before->c_str() : nullptr); }
  Surroundings(const Surroundings&) = delete;

 private:
  void set(const char* value) const { value ? setenv(name, value, 1) : unsetenv(name); }
  const char* const name;
  // Empty if the variable was not set at all, so that the destructor removes it instead of leaving
  // it empty.
  std::optional<std::string> before;
};

TEST_F(FilesTest, NeedsOnlyTheFolderOfTheDocuments) {
  // With these three changed, the documents folder is the only usable place left to the store.
  const Surroundings temporary("TMPDIR", "/nowhere"), caches("XDG_CACHE_HOME", nullptr), home("HOME", nullptr);
  {
    const Files phone(RESOURCES_FOLDER, documents, "maker", "phone", false);
    EXPECT_TRUE(phone.write("note.txt", Directory::kTemporary, "x"));
    EXPECT_TRUE(phone.write("note.txt", Directory::kCaches, "x"));
  }
  // Made after the first store has gone: its caches remain, its temporary files don't.
  const Files next(RESOURCES_FOLDER, documents, "maker", "phone", false);
  EXPECT_FALSE(next.exists("note.txt", Directory::kTemporary));
  EXPECT_TRUE(next.exists("note.txt", Directory::kCaches));
}

TEST_F(FilesTest, AReplacedFileSurvivesAKillAtAnyMoment) {
  // Different letters and lengths, so a mixed or shortened file equals neither.
  const std::string contents[] = {std::string(300'000, 'a'), std::string(200'000, 'b')};
  files().replace("state.json", Directory::kDocuments, contents[0]);
  // 29 rounds, from 100 to 19,700 microseconds, spread the kill over different points of the
  // writing.
  for (int microseconds = 100; microseconds < 20'000; microseconds += 700) {
    int ends[2] = {};
    ASSERT_EQ(::pipe(ends), 0);
    const pid_t writer = ::fork();
    if (writer == 0) {
      for (int i = 1; files().replace("state.json", Directory::kDocuments, contents[i % 2]); ++i) {
        // Closing the pipe after the first success tells the parent that writing is under way. The
        // parent has closed its own copy of this end, or its read would not return.
        if (i == 1) ::close(ends[1]);
      }
      ::_exit(1);
    }
    ::close(ends[1]);
    char none = 0;
    TEMP_FAILURE_RETRY(::read(ends[0], &none, 1));  // until it has written once
    ::close(ends[0]);
    ::usleep(static_cast<useconds_t>(microseconds));
    ::kill(writer, SIGKILL);
    int status = 0;
    TEMP_FAILURE_RETRY(::waitpid(writer, &status, 0));
    // The writer leaves by itself only when replace() fails, so an ordinary exit means that the
    // round tested nothing.
    ASSERT_TRUE(WIFSIGNALED(status)) << "it could not write";
    const std::string found = files().read("state.json", Directory::kDocuments).value_or("nothing");
    ASSERT_TRUE(found == contents[0] || found == contents[1]) << found.size() << " bytes after " << microseconds;
  }
}

}  // namespace
