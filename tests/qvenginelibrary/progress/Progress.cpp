#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "Disk.h"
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

  /// Every level gets the same number in one frame, and so do the coins: a mixture of two saves shows. They fill
  /// several pages of a database.
  static void play(int number) {
    Record levels;
    for (int i = 0; i < kLevels; ++i) levels.append(Record{{"stars", number}, {"notes", std::string(200, 'x')}});
    app().step(16, [&] {
      QVSettings->write("levels", levels);
      QVCredits->setCredits(kCoins, number);
    });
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
      play(5);
      application.reset();
      damage(pathOf(file));

      startAgain();
      const bool canStillBeRead = name == "read-only";
      EXPECT_EQ(played(), canStillBeRead || file != settingsHolder ? 5 : 0);
      EXPECT_EQ(QVCredits->getCredits(kCoins), canStillBeRead || file != coinsHolder ? 5 : 0);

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

/// Plays in another process, which saves number after number until it is killed. Answers the last complete save, or 0.
int playUntilKilled(int next, int moment) {
  int ends[2] = {};
  if (pipe(ends) != 0) throw Error("no pipe for the test");
  const pid_t process = fork();
  if (process < 0) throw Error("no process for the test");
  if (process == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    dieAtDisk(moment);
    for (;; ++next) {
      Progress::play(next);
      if (TEMP_FAILURE_RETRY(write(ends[1], &next, sizeof next)) != sizeof next) _exit(1);
    }
  }
  close(ends[1]);
  int last = 0;
  while (TEMP_FAILURE_RETRY(read(ends[0], &last, sizeof last)) == sizeof last) {
  }
  close(ends[0]);
  TEMP_FAILURE_RETRY(waitpid(process, nullptr, 0));
  return last;
}

TEST_P(Progress, SurvivesBeingKilledWhileItIsSaved) {
  constexpr int kMoments = 30;  // of a new player's first saves, and of as many later ones
  const bool isDevice = GetParam() == std::string("device");
  for (int moment = 1; moment <= kMoments; ++moment) {
    application.reset();
    for (const auto& file : std::filesystem::directory_iterator(documents)) std::filesystem::remove(file);
    int number = 0, coins = 0;
    for (int start = 1; start <= 2; ++start) {
      startAgain();
      const int reported = playUntilKilled(number + 1, moment);
      const int saved = std::max(number, reported), savedCoins = std::max(coins, reported);
      startAgain();
      number = played();
      coins = static_cast<int>(QVCredits->getCredits(kCoins));
      SCOPED_TRACE("killed at moment " + std::to_string(moment) + " of start " + std::to_string(start));
      ASSERT_TRUE(number == saved || number == saved + 1) << number << " after " << saved;
      // Single files are saved one after the other.
      ASSERT_TRUE(coins == number || (!isDevice && coins == savedCoins)) << coins << " with " << number;
      // Killed before its first save, it leaves a note of a writer that has written nothing.
      ASSERT_TRUE(hits.empty() || coins == 0) << hits;
    }
  }
}

}  // namespace
