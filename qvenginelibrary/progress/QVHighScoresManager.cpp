#include "QVHighScoresManager.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "QVConfiguration.h"
#include "QVSettings.h"
#include "QVTable.h"
#include "QVTableToDisk.h"

namespace {

constexpr char kScores[] = "scores";
constexpr char kHighScores[] = "highScores";
constexpr char kGameNetwork[] = "qvenginelibrary.QVGameNetwork";

/// What is no number goes last, and so falls out of the list first.
double numberOr(const Value& score, double last) {
  const double number = score.get(last);
  return std::isfinite(number) ? number : last;
}

Record listOf(std::vector<Value> scores, const HighScoreCategory& category) {
  if (scores.size() > category.size) scores.resize(category.size);
  return Record::list(std::move(scores));
}

std::vector<Value> sorted(std::vector<Value> scores, const HighScoreCategory& category) {
  std::stable_sort(scores.begin(), scores.end(), category.sort);
  return scores;
}

Record freshInfo(const HighScoreCategory& category) {
  return {{kScores, copy(Record::list(category.initialScores))},
          {kHighScores, copy(Record::list(sorted(category.initialScores, category)))}};
}

void post(const Leaderboard& leaderboard, const Value& score) {
  if (leaderboard.id.empty()) return;
  auto* network = app().modules.require(kGameNetwork).peek<Leaderboards>();
  const Value& posted = leaderboard.key ? score[*leaderboard.key] : score;
  if (network) network->postHighScore(leaderboard.id, posted.as<double>());
}

}  // namespace

bool kSortAscending(const Value& first, const Value& second) {
  constexpr double kLast = std::numeric_limits<double>::infinity();
  return numberOr(first, kLast) < numberOr(second, kLast);
}

bool kSortDescending(const Value& first, const Value& second) {
  constexpr double kLast = -std::numeric_limits<double>::infinity();
  return numberOr(first, kLast) > numberOr(second, kLast);
}

HighScoresManager::HighScoresManager()
    : HighScoresManager(gameConfiguration<QVHighScoresManagerConfig>("QVHighScoresManagerConfig")
                            .value_or(QVHighScoresManagerConfig())) {}

const HighScoreCategory& HighScoresManager::getConfigForCategory(const std::string& category) const {
  const auto found = config.categories.find(category);
  return found == config.categories.end() ? otherCategories : found->second;
}

Record HighScoresManager::load() const {
  if (config.filename) return QVTableToDisk->read(*config.filename).value_or(Record());
  return QVSettings->read(config.settingsKey, Record());
}

void HighScoresManager::store(const std::string& category, const Record& info) const {
  Record scores = load();
  scores.set(category, info);
  if (config.filename) {
    QVTableToDisk->write(scores, *config.filename);
  } else {
    QVSettings->write(config.settingsKey, scores);
  }
}

Record HighScoresManager::getInfoForCategory(const std::string& category) const {
  if (const auto stored = load()[category].as<Record>()) return *stored;
  Record info = freshInfo(getConfigForCategory(category));
  store(category, info);
  return info;
}

Record HighScoresManager::getScoresForCategory(const std::string& category) const {
  return getInfoForCategory(category)[kScores].get(Record());
}

Record HighScoresManager::getHighScoresForCategory(const std::string& category) const {
  return getInfoForCategory(category)[kHighScores].get(Record());
}

void HighScoresManager::addScoreToCategory(const std::string& category, const Value& score) {
  const HighScoreCategory& wanted = getConfigForCategory(category);
  Record info = getInfoForCategory(category);
  if (wanted.leaderboard) app().guard([&] { post(*wanted.leaderboard, score); });  // the score counts all the same

  std::vector<Value> scores = info[kScores].get(Record()).items();
  scores.insert(scores.begin(), score);
  info.set(kScores, listOf(std::move(scores), wanted));

  std::vector<Value> highScores = info[kHighScores].get(Record()).items();
  highScores.push_back(score);
  info.set(kHighScores, listOf(sorted(std::move(highScores), wanted), wanted));

  store(category, info);
}

void HighScoresManager::resetCategory(const std::string& category) {
  store(category, freshInfo(getConfigForCategory(category)));
}
