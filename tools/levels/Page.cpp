#include "Page.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <sstream>

#include "LevelDesign.h"

namespace {

constexpr char kText[] =
    R"(# How hard the levels are

![Wins of the bots in each level](levels.svg)

`build/levels/levels --page` plays every level 1000 times with each of four bots, without boosts, and writes this page;
`--help` tells how to measure a single level. *Random* links whatever it meets, *greedy* takes the longest chain.
*Player* stands for ordinary people: it finds fifteen chains and takes the one that leaves the board best for the goal.
*Looking* finds seventy and tries the best eight three moves deep.

Wins of *player* are meant to fall evenly: in normal levels from 92 of 100 plays in level 5 to 50 in level 75, in hard
ones from 70 to 30. Rests between them keep above 90. *Looking* can earn three stars in every level.

The bots' columns say how many of 100 plays they win. Moves left: in the middle of all plays that *player* wins, and
what nine of ten have. Stars: of 100 such wins, how many end with three, two, one and none. Three stars: how many of 100
wins by *looking* do. Shuffled: of 100 plays, those in which the board has to be shuffled. Time: of a play with three
seconds to think before each move.

)";

const std::vector<std::string> kColumns = {"level",  "kind",        "goal",     "colours", "moves",
                                           "random", "greedy",      "player",   "looking", "moves left",
                                           "stars",  "three stars", "shuffled", "time"};
enum Column { kLevel, kKind, kGoal, kColours, kMoves, kRandom, kGreedy, kPlayer, kLooking };

using Row = std::vector<std::string>;
using Rows = std::map<int, Row>;  // by level

/// Held while the page is read and written.
class Lock {
 public:
  explicit Lock(const std::string& folder) : handle(open(folder.c_str(), O_RDONLY | O_DIRECTORY)) {
    if (handle < 0 || flock(handle, LOCK_EX) != 0) throw Error("there is no folder " + folder);
  }
  ~Lock() { close(handle); }
  Lock(const Lock&) = delete;

 private:
  int handle;
};

// --- the table -------------------------------------------------------------------------------------------------------

std::string whole(double number) { return std::to_string(std::lround(number)); }

Row rowOf(const LevelFigures& figures) {
  const PlayFigures& player = figures.of(Bot::kPlayer);
  std::vector<int> left = player.movesLeft;
  std::ranges::sort(left);
  const auto leftAt = [&left](double part) {
    return left.empty() ? "-"
                        : std::to_string(left[static_cast<std::size_t>(part * static_cast<double>(left.size() - 1))]);
  };
  Row row = {std::to_string(figures.number), std::string(nameOf(kindOf(figures.number))), goalText(*figures.level),
             std::to_string(figures.level->waves.front().blocks.size()), std::to_string(figures.level->moves)};
  for (const PlayFigures& bot : figures.bots) row.push_back(whole(bot.winsOf100()));
  row.push_back(leftAt(0.5) + " / " + leftAt(0.1));
  std::string stars;
  for (int count = 3; count >= 0; --count)
    stars += (count < 3 ? " / " : "") + whole(figures.starsOf100(Bot::kPlayer, count));
  row.push_back(stars);
  row.push_back(whole(figures.starsOf100(Bot::kLooking, 3)));
  row.push_back(whole(100.0 * player.shuffled / std::max(player.plays, 1)));
  const long seconds = std::lround(figures.seconds().value_or(0));
  const std::string part = std::to_string(seconds % 60);
  row.push_back(std::to_string(seconds / 60) + (part.size() < 2 ? ":0" : ":") + part);
  return row;
}

Rows readRows(const std::string& file) {
  Rows rows;
  std::ifstream page(file);
  for (std::string line; std::getline(page, line);) {
    Row row;
    std::istringstream cells(line);
    std::string cell;
    std::getline(cells, cell, '|');
    while (std::getline(cells, cell, '|')) {
      const auto first = cell.find_first_not_of(' ');
      row.push_back(first == cell.npos ? "" : cell.substr(first, cell.find_last_not_of(' ') - first + 1));
    }
    const int number = row.empty() ? 0 : std::atoi(row.front().c_str());
    if (number > 0 && row.size() == kColumns.size()) rows[number] = row;
  }
  return rows;
}

void writeTable(std::ostream& page, const Rows& rows) {
  const auto write = [&page](const Row& row) {
    for (const std::string& cell : row) page << "| " << cell << ' ';
    page << "|\n";
  };
  write(kColumns);
  write(Row(kColumns.size(), "---"));
  for (const auto& [number, row] : rows) write(row);
}

// --- the curve -------------------------------------------------------------------------------------------------------

constexpr double kStep = 12, kHeight = 300, kLeft = 40, kTop = 30;

constexpr struct {
  std::vector<LevelRecord> (*levels)();
  const char* colour;
} kLands[] = {{blueLand, "#e3effc"}, {redLand, "#fce4e2"}, {purpleLand, "#efe4fa"}, {greenLand, "#e4f5e1"}};

struct Curve {
  Column column;
  const char* name;
  const char* colour;
  int width;
};
constexpr Curve kCurves[] = {{kRandom, "random", "#b0b0b0", 1},
                             {kGreedy, "greedy", "#e0a040", 1},
                             {kLooking, "looking", "#50a060", 1},
                             {kPlayer, "player", "#303090", 3}};

double acrossOf(int number) { return kLeft + kStep * number; }
double downOf(double wins) { return kTop + kHeight * (1 - wins / 100); }

void writeText(std::ostream& picture, double x, double y, const std::string& text, const char* colour = "#404040") {
  picture << "<text x='" << x << "' y='" << y << "' fill='" << colour << "' text-anchor='middle'>" << text
          << "</text>\n";
}

void drawCurve(std::ostream& picture, const Rows& rows) {
  const double width = acrossOf(static_cast<int>(gameLevels().size())) + kStep * 2, height = kTop + kHeight + 30;
  picture << "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 " << width << ' ' << height
          << "' font-family='sans-serif' font-size='11'>\n<rect width='100%' height='100%' fill='white'/>\n";
  int first = 1;
  for (const auto& [levels, colour] : kLands) {
    const int count = static_cast<int>(levels().size());
    picture << "<rect x='" << acrossOf(first) - kStep / 2 << "' y='" << kTop << "' width='" << kStep * count
            << "' height='" << kHeight << "' fill='" << colour << "'/>\n";
    first += count;
  }
  for (int wins = 0; wins <= 100; wins += 25) writeText(picture, kLeft - 15, downOf(wins) + 4, std::to_string(wins));
  double place = kLeft + 60;
  for (const auto& [column, name, colour, thickness] : kCurves) {
    writeText(picture, place, kTop - 12, name, colour);
    place += 80;
    picture << "<polyline fill='none' stroke='" << colour << "' stroke-width='" << thickness << "' points='";
    for (const auto& [number, row] : rows) {
      picture << acrossOf(number) << ',' << downOf(std::atof(row[column].c_str())) << ' ';
    }
    picture << "'/>\n";
  }
  for (const auto& [number, row] : rows) {
    if (row[kKind] != nameOf(LevelKind::kHard)) continue;
    picture << "<circle cx='" << acrossOf(number) << "' cy='" << downOf(std::atof(row[kPlayer].c_str()))
            << "' r='4' fill='#c03030'/>\n";
    writeText(picture, acrossOf(number), kTop + kHeight + 15, std::to_string(number), "#c03030");
  }
  picture << "</svg>\n";
}

}  // namespace

void writePage(const std::string& folder, const std::vector<LevelFigures>& measured) {
  const Lock lock(folder);
  const std::string file = folder + "/levels.md";
  Rows rows = readRows(file);
  for (const LevelFigures& figures : measured) rows[figures.number] = rowOf(figures);
  std::ofstream page(file);
  page << kText;
  writeTable(page, rows);
  std::ofstream picture(folder + "/levels.svg");
  drawCurve(picture, rows);
  if (!page.flush() || !picture.flush()) throw Error("the page can't be written");
}
