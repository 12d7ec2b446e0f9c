#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "QVCredits.h"
#include "QVSettings.h"
#include "Stored.h"

// Whatever happens to the program or to its files, a player finds what can still be read, and can play on.

namespace {

constexpr int kLevels = 75;
constexpr char kCoins[] = "kCreditCoins";

/// Keeps the documents in memory, where there is a folder for it that everybody may write to. For a process that is
/// killed it makes no difference, and nobody waits for a disk.
struct InMemory {
  InMemory() {
    std::error_code none;
    const auto allowed = std::filesystem::status("/dev/shm", none).permissions();
    const bool isOpen = (allowed & std::filesystem::perms::others_write) != std::filesystem::perms::none;
    if (!none && isOpen) setenv("TMPDIR", "/dev/shm", 1);
  }
  ~InMemory() { setenv("TMPDIR", before.c_str(), 1); }
  const std::string before = std::filesystem::temp_directory_path();
};

struct Progress : InMemory, Stored, testing::WithParamInterface<const char*> {
  void startAgain() {
    start(GetParam());
    configure("QVCreditsConfig", QVCreditsConfig{.initialCredits = {{kCoins, 0}}});
  }

  /// Every level gets the same number, so that a mixture of two saves shows. They fill several pages of a database.
  static void play(int number) {
    Record levels;
    for (int i = 0; i < kLevels; ++i) levels.append(Record{{"stars", number}, {"notes", std::string(200, 'x')}});
    QVSettings->write("levels", levels);
    QVCredits->setCredits(kCoins, number);
  }
  /// The number of the last save, 0 when there is none, -1 when it isn't whole.
  static int played() {
    const Value levels = QVSettings->read("levels");
    const int number = levels[1]["stars"].get(0);
    for (int i = 1; i <= kLevels; ++i) {
      if (levels[i]["stars"].get(0) != number) return -1;
    }
    return number;
  }
};
INSTANTIATE_TEST_SUITE_P(, Progress, testing::Values("simulator", "device"),
                         [](const auto& given) { return std::string(given.param); });

/// Somebody whom the permissions of files concern.
class OrdinaryUser {
 public:
  explicit OrdinaryUser(const std::string& documents) {
    if (geteuid() != 0) return;
    if (chown(documents.c_str(), kNobody, kNobody) != 0 || seteuid(kNobody) != 0) throw Error("no other user");
  }
  ~OrdinaryUser() {
    if (getuid() == 0 && seteuid(0) != 0) std::abort();
  }
  OrdinaryUser(const OrdinaryUser&) = delete;

 private:
  static constexpr uid_t kNobody = 65534;
};

TEST_P(Progress, SurvivesDamagedFiles) {
  namespace filesystem = std::filesystem;
  const struct {
    std::string_view name;
    void (*damage)(const filesystem::path& file);
  } kDamages[] = {
      {"cut short", [](const auto& file) { filesystem::resize_file(file, filesystem::file_size(file) / 2); }},
      {"emptied", [](const auto& file) { filesystem::resize_file(file, 0); }},
      {"other JSON", [](const auto& file) { std::ofstream(file) << R"([null, {"levels": 5}, "kCreditCoins"])"; }},
      {"other kinds", [](const auto& file) { std::ofstream(file) << R"({"levels": [7, "a"], "kCreditCoins": "b"})"; }},
      {"read-only", [](const auto& file) { filesystem::permissions(file, filesystem::perms::owner_read); }},
      {"a folder", [](const auto& file) { filesystem::remove(file), filesystem::create_directory(file); }},
  };
  const bool isDevice = GetParam() == std::string("device");
  const std::string settingsHolder = isDevice ? "tables.db" : "QVSettingsFile.json";
  const std::string coinsHolder = isDevice ? "tables.db" : "QVCreditsFile.json";

  application.reset();
  const OrdinaryUser user(documents);
  for (const std::string& file : {settingsHolder, coinsHolder, std::string("QVTableToDiskMetadata.db")}) {
    for (const auto& [name, damage] : kDamages) {
      SCOPED_TRACE(file + " is " + std::string(name));
      application.reset();
      for (const auto& old : filesystem::directory_iterator(documents)) filesystem::remove_all(old);
      startAgain();
      play(4);
      startAgain();
      EXPECT_EQ(played() + QVCredits->getCredits(kCoins), 4 + 4);
      play(5);
      application.reset();
      damage(pathOf(file));

      startAgain();
      const bool canStillBeRead = name == "read-only";
      const bool isOther = name.starts_with("other");  // nobody can tell that it is damaged
      const int least = isOther && !isDevice ? 0 : 4;
      EXPECT_EQ(played(), canStillBeRead || file != settingsHolder ? 5 : least);
      EXPECT_EQ(QVCredits->getCredits(kCoins), canStillBeRead || file != coinsHolder ? 5 : least);

      // From here on nothing may be lost any more.
      for (const int number : {6, 7}) {
        play(number);
        startAgain();
        EXPECT_EQ(played(), number);
        EXPECT_EQ(QVCredits->getCredits(kCoins), number);
      }
    }
  }
}

/// Another process that plays and saves until it is killed.
class Player {
 public:
  Player(int next, void (*play)(int)) {
    if (pipe(ends) != 0 || (process = fork()) < 0) throw Error("no process for the test");
    if (process > 0) {
      close(ends[1]);
      return;
    }
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    for (;; ++next) {
      play(next);
      if (write(ends[1], &next, sizeof next) != sizeof next) _exit(1);
    }
  }
  ~Player() { close(ends[0]); }
  Player(const Player&) = delete;

  void waitForSaves(int count) {
    while (count-- > 0) readNumber();
  }
  /// Answers the number of its last complete save, or 0.
  int kill() {
    ::kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
    while (readNumber()) {
    }
    return last;
  }

 private:
  bool readNumber() { return read(ends[0], &last, sizeof last) == sizeof last; }

  int ends[2] = {};
  pid_t process = 0;
  int last = 0;
};

TEST_P(Progress, SurvivesBeingKilledWhileItIsSaved) {
#ifdef __SANITIZE_ADDRESS__
  constexpr int kRuns = 60;  // each takes much longer there
#else
  constexpr int kRuns = 300;
#endif
  constexpr int kRunsWithTheSameFiles = 10;
  constexpr useconds_t kStep = 11111 / kRuns, kLongestWait = 5000;
  int number = 0, coins = 0;
  for (int run = 0; run < kRuns; ++run) {
    if (run % kRunsWithTheSameFiles == 0) {  // the first saves of a new player count too
      application.reset();
      for (const auto& file : std::filesystem::directory_iterator(documents)) std::filesystem::remove(file);
      number = coins = 0;
    }
    startAgain();
    Player player(number + 1, play);
    player.waitForSaves(run % 3);
    usleep(static_cast<useconds_t>(run) * kStep % kLongestWait);
    const int saved = player.kill();
    startAgain();
    const int least = std::max(number, saved), fewestCoins = std::max(coins, saved);
    number = played();
    coins = static_cast<int>(QVCredits->getCredits(kCoins));
    ASSERT_TRUE(number == least || number == least + 1) << number << " after " << least << " in run " << run;
    ASSERT_TRUE(coins == fewestCoins || coins == number) << coins << " after " << fewestCoins << " in run " << run;
    ASSERT_EQ(hits, "");
  }
}

}  // namespace
