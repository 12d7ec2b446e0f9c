// Lets bots play the levels and tells how hard they are: levels --help
#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <mutex>
#include <numeric>
#include <span>
#include <thread>

#include "Application.h"
#include "Console.h"
#include "GameModules.h"
#include "LevelInGame.h"
#include "LibraryModules.h"
#include "Modules.h"
#include "Page.h"
#include "QVAudio.h"
#include "Window.h"

namespace {

constexpr char kHelp[] = R"(usage: levels [LEVEL | FROM-TO]... [options]

Lets bots play the levels, all of them or those that are named, and prints how often they win.

  --bots NAME,NAME   random, greedy, player, looking; all of them without this
  --plays N          of each level by each bot (1000)
  --real N           of them in the running game, by *player*, for the time that a play takes (5)
  --jobs N           processor cores to use (1)
  --page             writes the figures into docs/levels.md, too
)";

constexpr int kPlaysAtOnce = 25;

struct Options {
  std::vector<int> levels{};
  std::vector<Bot> bots{};
  int plays = 1000, realPlays = 5, jobs = 1;
  bool writesPage = false, wantsHelp = false;
};

int numberFrom(const std::string& text) {
  std::size_t end = 0;
  // stoi alone would accept leading blanks and signs, so the first character has to be a digit.
  // Afterwards end reveals a rest, as in 12x, and an empty text fails by the -1.
  const int number = text.empty() || !std::isdigit(static_cast<unsigned char>(text[0])) ? -1 : std::stoi(text, &end);
  if (number < 0 || end != text.size()) throw Error("'" + text + "' is no number");
  return number;
}

// 3-5 adds 3, 4 and 5, a single number just itself. Levels named twice are kept twice.
void addLevels(std::vector<int>& levels, const std::string& range) {
  const std::size_t dash = range.find('-');
  const int first = numberFrom(range.substr(0, dash));
  const int last = dash == range.npos ? first : numberFrom(range.substr(dash + 1));
  for (int number = first; number <= last; ++number) levels.push_back(number);
}

std::vector<Bot> botsFrom(const std::string& names) {
  std::vector<Bot> bots;
  std::istringstream list(names);
  for (std::string name; std::getline(list, name, ',');) {
    const std::optional<Bot> bot = enumNamed<Bot>(name);
    if (!bot) throw Error("there is no bot '" + name + "'");
    bots.push_back(*bot);
  }
  return bots;
}

Options parse(std::span<char*> arguments) {
  Options options;
  options.bots = botsFrom("random,greedy,player,looking");
  for (std::size_t i = 1; i < arguments.size(); ++i) {
    const std::string word = arguments[i];
    // Moves i on to the value, so that the loop doesn't read it as a word of its own.
    const auto next = [&] {
      if (i + 1 == arguments.size()) throw Error(word + " needs a value");
      return std::string(arguments[++i]);
    };
    if (word == "--help") {
      options.wantsHelp = true;
    } else if (word == "--page") {
      options.writesPage = true;
    } else if (word == "--bots") {
      options.bots = botsFrom(next());
    } else if (word == "--plays") {
      options.plays = numberFrom(next());
    } else if (word == "--real") {
      options.realPlays = numberFrom(next());
    } else if (word == "--jobs") {
      options.jobs = std::max(numberFrom(next()), 1);
    } else {
      // Unknown options end here as well: the text before their first dash is empty, which
      // numberFrom refuses.
      addLevels(options.levels, word);
    }
  }
  return options;
}

// --- on plain boards -------------------------------------------------------------------------------------------------

/// The same number gives the same play.
std::uint64_t seedOf(int number, Bot bot, int play) {
  // Level 12, bot 2 and play 7 give 12200007. The numbers of two bots stay apart up to 100,000
  // plays of a level.
  return static_cast<std::uint64_t>(number) * 1'000'000 + static_cast<std::uint64_t>(bot) * 100'000 +
         static_cast<std::uint64_t>(play);
}

PlainBoard playOnce(const LevelRecord& level, Bot bot, Random& random) {
  PlainBoard board(level, random);
  while (!board.isWon() && board.movesLeft > 0) board.play(chooseChain(bot, board, random));
  // Adds what blasters and spare moves bring, so that the score is that of a finished play.
  if (board.isWon()) board.finish();
  return board;
}

// A batch of plays of one level by one bot. The figures have to stay where they are until playAll
// returns.
struct Task {
  LevelFigures* figures;
  Bot bot;
  int firstPlay, plays;
};

void playAll(const std::vector<Task>& tasks, int jobs) {
  std::atomic<std::size_t> next = 0;
  std::mutex adding;
  const auto work = [&] {
    // next++ gives each task to one thread; whoever is done takes the following one, until none is
    // left.
    for (std::size_t i = next++; i < tasks.size(); i = next++) {
      const auto& [figures, bot, firstPlay, plays] = tasks[i];
      PlayFigures played;
      for (int play = firstPlay; play < firstPlay + plays; ++play) {
        Random random;
        random.seed(seedOf(figures->number, bot, play));
        played.add(playOnce(*figures->level, bot, random));
      }
      // The plays of a task are summed up without a lock, so threads meet here once per task.
      // Batches arrive in the order in which they end.
      const std::lock_guard lock(adding);
      figures->bots[static_cast<std::size_t>(bot)].add(played);
    }
  };
  // The threads are joined when this vector goes, so it has to stand after everything that work
  // uses. The calling thread works as well, hence one thread fewer than jobs.
  std::vector<std::jthread> workers;
  for (int job = 1; job < jobs; ++job) workers.emplace_back(work);
  work();
}

// --- in the running game ---------------------------------------------------------------------------------------------

/// The game without its screens, and without a word.
class RunningGame {
 public:
  RunningGame() : application(settings(), make<Window>("levels", 320, 480, false)) {
    // Drops the messages of the console, which would otherwise mix with the figures.
    application.console.sink = [](std::string_view) {};
    addLibraryModules();
    addGameModules();
    application.modules.load("QVStyleConfig");
    QVAudio->setEnableSfx(false);
    QVAudio->setEnableBgm(false);
  }

  /// How often the player's bot wins, and how long the board takes.
  PlayFigures play(LevelFigures& figures, int plays) {
    PlayFigures played;
    double time = 0;
    for (int play = 0; play < plays; ++play) {
      Random random;
      // The bot gets the same seeds as on plain boards. The game gets those of another bot, so
      // that the two don't draw the same row of numbers.
      random.seed(seedOf(figures.number, Bot::kPlayer, play));
      application.random.seed(seedOf(figures.number, Bot::kRandom, play));  // the board draws by itself
      const auto level = make<LevelInGame>(figures.number, random);
      while (!level->hasEnded()) level->link(chooseChain(Bot::kPlayer, level->board(), random));
      played.add(level->board());
      time += level->time();
    }
    // The time is divided by 1000 to get seconds: 90,000 over 30 moves makes 3. Without a move the
    // old value stays.
    if (played.moves > 0) figures.secondsPerMove = time / played.moves / 1000;
    return played;
  }

 private:
  static ApplicationSettings settings() {
    // Set before the application is constructed; with this driver SDL needs no display.
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    return {.resourceFolder = RESOURCES_FOLDER, .isFake = true};
  }

  Application application;
};

// --- telling ---------------------------------------------------------------------------------------------------------

void print(const LevelFigures& figures, const PlayFigures& real) {
  const auto percent = [](double number) { return std::to_string(std::lround(number)) + " %"; };
  std::cout << figures.number << " " << nameOf(kindOf(figures.number)) << ", " << goalText(*figures.level) << " in "
            << figures.level->moves << " moves:";
  for (std::size_t i = 0; i < figures.bots.size(); ++i) {
    if (figures.bots[i].plays > 0) std::cout << " " << kBotNames[i] << " " << percent(figures.bots[i].winsOf100());
  }
  if (real.plays > 0) std::cout << "; in the game " << real.wins << " of " << real.plays;
  std::vector<int> scores = figures.of(Bot::kPlayer).scores;
  std::ranges::sort(scores);
  if (!scores.empty()) {
    std::cout << "; stars";
    for (int stars = 3; stars >= 0; --stars) std::cout << " " << percent(figures.starsOf100(Bot::kPlayer, stars));
    // Of 10 sorted scores this takes the one at index 8, which the upper two reach.
    std::cout << ", one win in five has " << scores[scores.size() * 4 / 5] << " points";
  }
  if (const auto seconds = figures.seconds()) std::cout << "; " << std::lround(*seconds) << " s";
  std::cout << "\n";
  for (const std::string& miss : figures.misses()) std::cout << "    " << miss << "\n";
  std::cout << std::flush;
}

void measure(const Options& options) {
  std::vector<LevelRecord> levels = gameLevels();
  std::vector<int> numbers = options.levels;
  if (numbers.empty()) {
    numbers.resize(levels.size());
    std::iota(numbers.begin(), numbers.end(), 1);
  }
  // One game serves all levels, and without real plays none is started.
  std::optional<RunningGame> game;
  if (options.realPlays > 0) game.emplace();
  std::vector<LevelFigures> all;
  for (const int number : numbers) {
    if (number < 1 || number > std::ssize(levels)) throw Error("there is no level " + std::to_string(number));
    // The figures point into levels, so that vector must neither grow nor go while they are in
    // use.
    LevelFigures figures{.number = number, .level = &levels[static_cast<std::size_t>(number) - 1]};
    std::vector<Task> tasks;
    for (const Bot bot : options.bots) {
      for (int play = 0; play < options.plays; play += kPlaysAtOnce) {
        // 60 plays become batches of 25, 25 and 10.
        tasks.push_back({&figures, bot, play, std::min(kPlaysAtOnce, options.plays - play)});
      }
    }
    playAll(tasks, options.jobs);
    // The real plays write secondsPerMove into the figures, which happens before print looks at
    // them and before they are copied into all.
    print(figures, game ? game->play(figures, options.realPlays) : PlayFigures());
    all.push_back(figures);
  }
  // Reached when every level is measured; a wrong number throws before, and no page is written.
  if (options.writesPage) writePage(DOCS_FOLDER, all);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const Options options = parse({arguments, static_cast<std::size_t>(count)});
    if (options.wantsHelp) {
      std::cout << kHelp;
    } else {
      measure(options);
    }
    return EXIT_SUCCESS;
  } catch (const std::exception& error) {
    // Wrong arguments end here, too, also numbers that are too large for stoi.
    std::cerr << "levels: " << error.what() << "\n";
    return 2;
  }
}
