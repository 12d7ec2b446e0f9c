#include <signal.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>

#include "Constants.h"
#include "Database.h"
#include "DesktopPlugIns.h"
#include "Disk.h"
#include "GameConfiguration.h"
#include "Identifiers.h"
#include "PlugIns.h"
#include "QVCredits.h"
#include "QVProducts.h"
#include "QVSettings.h"
#include "QVShop.h"
#include "QVTableToDisk.h"
#include "Stored.h"

// Many short lives of the program over the same documents. In each of them it earns, spends, buys and switches, while
// files are locked and the disk is full, until it is killed; then a file may be damaged. What was reported as saved is
// there again, or something later; only damage may cost it.
//
// Everything follows from a player's seed, also the moment of each death: no clock decides. A failure prints the seed,
// and SEED=123 plays that player again. PLAYERS=500 plays so many instead of a few.

namespace {

constexpr char kSequence[] = "kSequence";  ///< counts the changes of a document
constexpr char kStars[] = "stars";
constexpr unsigned kLongestLife = 60;  ///< of those that are killed, in moments at the disk
constexpr int kPack = 5000;            ///< coins

/// What a life tells of a document: what it found there, what it has changed, and what it was told to be saved.
enum class Told : int { kFound, kChanged, kSaved, kPaid, kFinished };
enum class Document : int { kSettings, kCredits };
constexpr const char* kFiles[] = {"QVSettingsFile.json", "QVCreditsFile.json"};
struct State {
  std::int64_t sequence = 0, amount = 0;
  bool operator==(const State&) const = default;
};
struct Message {
  Told told;
  Document document;
  State state;
};

/// One life of the program, in a process of its own.
class Life {
 public:
  Life(int pipe, unsigned seed, std::string folder) : report(pipe), random(seed), documents(std::move(folder)) {}

  void run(bool isOwed) {
    if (oneIn(8)) return playInVain();
    tellAll(Told::kFound);
    openShop();
    if (isOwed) deliver();
    for (int i = upTo(12); i >= 0; --i) act();
    if (oneIn(2)) return;  // for the documents, it was killed
    const State settings = stateOf(Document::kSettings), credits = stateOf(Document::kCredits);
    app().end();
    tell(Told::kSaved, Document::kSettings, settings);
    tell(Told::kSaved, Document::kCredits, credits);
  }

 private:
  int upTo(int most) { return static_cast<int>(random() % static_cast<unsigned>(most + 1)); }
  bool oneIn(int times) { return upTo(times - 1) == 0; }
  void tell(Told told, Document document, State state) const {
    const Message message{told, document, state};
    if (TEMP_FAILURE_RETRY(write(report, &message, sizeof message)) != sizeof message) _exit(1);
  }
  static State stateOf(Document document) {
    if (document == Document::kCredits) return {QVCredits->getCredits(kSequence), QVCredits->getCredits(kCreditCoins)};
    return {QVSettings->read(kSequence, 0), QVSettings->read("level", Record())[kStars].get(0)};
  }
  void tell(Told told, Document document) const { tell(told, document, stateOf(document)); }
  void tellAll(Told told) const {
    tell(told, Document::kSettings);
    tell(told, Document::kCredits);
  }

  Ref<Database> lock() {
    const auto other = make<Database>(documents + (oneIn(4) ? "/QVTableToDiskMetadata.db" : "/tables.db"));
    other->execute("BEGIN EXCLUSIVE");
    return other;
  }
  /// What can't be read at the start stays as it was, whatever is played.
  static void playInVain() {
    rlimit before{};
    getrlimit(RLIMIT_NOFILE, &before);
    const rlimit none{.rlim_cur = 3, .rlim_max = before.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    QVSettings.load();
    QVCredits.load();
    setrlimit(RLIMIT_NOFILE, &before);
    QVSettings->write(kSequence, -1);
    QVCredits->setCredits(kSequence, -1);
  }

  void openShop() {
    app().plugIns.add(kBillingPlugIn,
                      {{"init", [this](Callable given) { listener = given; }},
                       {"finishTransaction", [this](Record) { tell(Told::kFinished, Document::kCredits); }}});
    QVStore.bind(StoreFlags{.google = true});
    (void)*QVShop;
  }
  void deliver() {
    tell(Told::kChanged, Document::kCredits,
         {QVCredits->getCredits(kSequence), QVCredits->getCredits(kCreditCoins) + kPack});
    (*listener)(Record{{"transaction", Record{{"state", "purchased"},
                                              {"productIdentifier", std::string(kBundleIdentifier) + ".coinpack1"}}}});
  }

  void act() {
    Ref<Database> other;
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    switch (upTo(9)) {
      case 0:
        other = lock();
        break;
      case 1: {
        const rlimit full{.rlim_cur = static_cast<rlim_t>(upTo(40)) * 1024, .rlim_max = before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        break;
      }
      default:
        break;
    }
    switch (upTo(3)) {
      case 0:
        change(Document::kCredits, upTo(200) - 100);
        break;
      case 1:
        change(Document::kSettings, upTo(3));
        break;
      case 2:
        change(Document::kCredits, upTo(200) - 100);
        change(Document::kSettings, upTo(3));
        break;
      default:
        if (oneIn(3)) {
          tell(Told::kPaid, Document::kCredits);
          deliver();
        }
    }
    if (other) other->close();
    setrlimit(RLIMIT_FSIZE, &before);
  }

  void change(Document document, int amount) {
    State next = stateOf(document);
    ++next.sequence;
    next.amount += amount;
    tell(Told::kChanged, document, next);
    if (document == Document::kCredits) {
      QVCredits->setCredits(kSequence, next.sequence, true);
      QVCredits->setCredits(kCreditCoins, next.amount, true);
      QVCredits->saveCredits();
    } else {
      QVSettings->write(kSequence, next.sequence, true);
      QVSettings->write(
          "level", Record{{kStars, next.amount}, {"notes", std::string(static_cast<std::size_t>(upTo(6000)), 'x')}},
          true);
      QVSettings->save();
    }
    if (Stored::isStored(kFiles[static_cast<std::size_t>(document)])) tell(Told::kSaved, document);
  }

  const int report;
  std::mt19937 random;
  const std::string documents;
  std::optional<Callable> listener;
};

/// All that a document has been, and from which state on it may be found at the next start.
struct Past {
  std::vector<State> states;
  std::size_t saved = 0;

  void change(const State& state) { states.push_back(state); }
  void save(const State& state) { saved = find(state, 0); }
  void start(const State& found, bool isDamaged) {
    saved = find(found, isDamaged ? 0 : saved);
    states.resize(saved + 1);
  }

 private:
  std::size_t find(const State& state, std::size_t first) const {
    for (std::size_t i = states.size(); i-- > first;) {
      if (states[i] == state) return i;
    }
    ADD_FAILURE() << "change " << state.sequence << " with " << state.amount << " instead of " << states[first].sequence
                  << " with " << states[first].amount << " or later";
    return states.size() - 1;
  }
};

struct Lives : Stored, testing::WithParamInterface<const char*> {
  Lives() { std::filesystem::create_directory(temporary); }
  ~Lives() override { std::filesystem::remove_all(temporary); }

  void begin() {
    start(GetParam());
    const bool isDevice = GetParam() == std::string("device");
    configure("QVTableToDiskConfig", QVTableToDiskConfig{.primary = isDevice ? "qvenginelibrary.QVTableToDB"
                                                                             : "qvenginelibrary.QVTableToFile"});
    configure("QVCreditsConfig", initialCredits());
    configure("QVProductsConfig", products());
  }

  void beNewPlayer() {
    for (const auto& old : std::filesystem::directory_iterator(documents)) std::filesystem::remove_all(old);
    pasts[0] = {.states = {{0, 0}}};
    pasts[1] = {.states = {{0, kInitialCoins}}};
    isOwed = isDamaged = false;
  }

  /// Lets the program live once. Some lives end early.
  void live(unsigned seed) {
    int ends[2] = {};
    if (pipe(ends) != 0) throw Error("no pipe for the test");
    const pid_t process = fork();
    if (process == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      signal(SIGXFSZ, SIG_IGN);
      setenv("TMPDIR", temporary.c_str(), 1);
      if (seed % 3 == 0) dieAtDisk(1 + static_cast<int>(seed / 3 % kLongestLife));
      begin();
      Life(ends[1], seed, documents).run(isOwed);
      _exit(0);
    }
    close(ends[1]);
    std::size_t found = 0;
    Message message{};
    while (TEMP_FAILURE_RETRY(read(ends[0], &message, sizeof message)) == sizeof message) {
      hear(message);
      if (message.told == Told::kFound) ++found;
    }
    close(ends[0]);
    int status = 0;
    TEMP_FAILURE_RETRY(waitpid(process, &status, 0));
    EXPECT_TRUE(WIFSIGNALED(status) ? WTERMSIG(status) == SIGKILL : WEXITSTATUS(status) == 0) << status;
    if (found == std::size(pasts)) isDamaged = false;
  }

  void hear(const Message& message) {
    Past& past = pasts[static_cast<std::size_t>(message.document)];
    switch (message.told) {
      case Told::kFound:
        return past.start(message.state, isDamaged);
      case Told::kChanged:
        return past.change(message.state);
      case Told::kPaid:
        isOwed = true;
        return;
      case Told::kFinished:
        isOwed = false;
        [[fallthrough]];
      case Told::kSaved:
        return past.save(message.state);
    }
  }

  /// Cuts a file, or flips the highest bit of a byte, which no text survives.
  std::string damage(std::mt19937& random) {
    std::vector<std::string> files;
    for (const auto& file : std::filesystem::directory_iterator(documents)) {
      const std::string name = file.path().filename();
      // With half a journal, the database puts a text together from the pages of two saves, and nobody can tell.
      const bool isUsed = !name.ends_with(kDamagedSuffix) && !name.ends_with("-journal");
      if (file.is_regular_file() && file.file_size() > 0 && isUsed) files.push_back(name);
    }
    if (files.empty()) return {};
    std::ranges::sort(files);
    const std::string& name = files[random() % files.size()];
    std::string content = contentOf(name);
    const std::size_t place = random() % content.size();
    const bool isCut = random() % 4 == 0;
    if (isCut) {
      content.resize(place);
    } else {
      content[place] = static_cast<char>(content[place] ^ 0x80);
    }
    put(name, content);
    isDamaged = true;
    return name + (isCut ? " cut to " : " flipped at ") + std::to_string(place);
  }

  static constexpr std::int64_t kInitialCoins = 1000;
  const std::string temporary = documents + "-temporary";  ///< who is killed leaves something there
  Past pasts[2];
  bool isOwed = false;     ///< the store has been paid, and delivers until it is told that all is well
  bool isDamaged = false;  ///< since the last start that could read the documents
};
INSTANTIATE_TEST_SUITE_P(, Lives, testing::Values("simulator", "device"),
                         [](const auto& given) { return std::string(given.param); });

int wanted(const char* variable, int usual) {
  const char* const given = std::getenv(variable);
  return given ? std::atoi(given) : usual;
}

TEST_P(Lives, KeepWhatWasSaved) {
  constexpr int kPlayers = 2, kLives = 20;
  const int first = wanted("SEED", 1), players = std::getenv("SEED") ? 1 : wanted("PLAYERS", kPlayers);
  application.reset();
  for (int seed = first; seed < first + players && !HasFailure(); ++seed) {
    beNewPlayer();
    std::mt19937 random(static_cast<unsigned>(seed));
    for (int life = 1; life <= kLives && !HasFailure(); ++life) {
      const std::string damaged = !isDamaged && random() % 3 == 0 ? damage(random) : "";
      SCOPED_TRACE("SEED=" + std::to_string(seed) + " plays it again: life " + std::to_string(life) + " " + damaged);
      live(static_cast<unsigned>(random()));
    }
  }
}

}  // namespace
