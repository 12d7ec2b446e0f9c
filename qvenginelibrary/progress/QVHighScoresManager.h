#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "Handle.h"

/// Whether the first score goes before the second.
using ScoreOrder = std::function<bool(const Value& first, const Value& second)>;
bool kSortAscending(const Value& first, const Value& second);   ///< the lower number is the better one
bool kSortDescending(const Value& first, const Value& second);  ///< the higher

/// Where new scores are posted.
struct Leaderboard {
  std::string id{};
  std::optional<std::string> key{};  ///< which field of a score is posted; absent is the score itself
};

struct HighScoreCategory {
  std::size_t size = 10;  ///< how many recent and how many best scores are kept
  ScoreOrder sort = kSortDescending;
  std::optional<Leaderboard> leaderboard{};
  std::vector<Value> initialScores{};  ///< of a new category, all of them until the first score is added
};

struct QVHighScoresManagerConfig {
  std::optional<std::string> filename{};                  ///< keeps the scores in a file of their own
  std::string settingsKey = "kHighScoresSettingsKey";     ///< otherwise they are a setting
  std::map<std::string, HighScoreCategory> categories{};  ///< any other category has the defaults
};

/// Keeps the most recent and the best scores of every category. A score is a number, or a record that the category's
/// order understands.
///
///     QVHighScoresManager->addScoreToCategory(level.highScoreCategory, score);
///     const int best = QVHighScoresManager->getHighScoresForCategory(level.highScoreCategory)[1].get(0);
class HighScoresManager : public Counted {
 public:
  /// Goes by the game's `QVHighScoresManagerConfig`.
  HighScoresManager();
  explicit HighScoresManager(QVHighScoresManagerConfig config) : config(std::move(config)) {}

  const HighScoreCategory& getConfigForCategory(const std::string& category) const;
  /// The lists of the category: "scores" and "highScores". A new category is stored at once.
  Record getInfoForCategory(const std::string& category) const;
  /// The newest first.
  Record getScoresForCategory(const std::string& category) const;
  /// The best first.
  Record getHighScoresForCategory(const std::string& category) const;

  void addScoreToCategory(const std::string& category, const Value& score);
  void resetCategory(const std::string& category);

 private:
  Record load() const;  ///< the categories by name
  void store(const std::string& category, const Record& info) const;

  const QVHighScoresManagerConfig config;
  const HighScoreCategory otherCategories{};
};

inline constexpr Handle<HighScoresManager> QVHighScoresManager{"qvenginelibrary.QVHighScoresManager"};

/// What posts scores to the platform's game network.
class Leaderboards : public Counted {
 public:
  virtual void postHighScore(const std::string& boardID, std::optional<double> score) = 0;
};
