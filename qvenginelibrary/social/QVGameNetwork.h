#pragma once

#include <map>
#include <string>

#include "Callback.h"
#include "QVHighScoresManager.h"

/// What each network of the platforms knows an achievement or a leaderboard by. One without an identifier is not known
/// there.
struct GameNetworkAchievement {
  std::string gamecenterID{}, gpgsID{};
  Record further{};  ///< stored with it
};
struct GameNetworkBoard {
  std::string gamecenterID{}, gpgsID{};
  double multiplier = 1;  ///< of scores on Google Play Games
};

struct QVGameNetworkConfig {
  std::map<std::string, GameNetworkAchievement> achievements{};
  std::map<std::string, GameNetworkBoard> leaderboards{};
};

/// Unlocks achievements and posts scores on Game Center or Google Play Games, whichever belongs to the store of this
/// build. What the network has not answered is sent again at the next start or login. Where there is no such network,
/// nothing here does anything.
class GameNetwork : public Leaderboards {
 public:
  using AnswerCallback = Callback<const Value&>;

  GameNetwork();

  void init();
  bool isConnected() const;
  void login(const AnswerCallback& callback = {});
  void logout(const Callback<>& callback = {});

  // An achievement's `showBanner` says whether the network tells the player of it.

  void unlockAchievement(const std::string& id, const Callback<>& extraCallback = {}, bool showBanner = false);
  bool isAchievementUnlocked(const std::string& id) const;
  const std::map<std::string, GameNetworkAchievement>& getAchievementsArray() const { return config.achievements; }
  /// The player starts anew. Only Game Center can do that.
  void resetAchievements();
  void showAchievements() const;

  void postHighScore(const std::string& boardID, std::optional<double> score) override;
  /// One board where the network can show one, else all of them.
  void showLeaderboard(const std::string& boardID = {}) const;

  // What earlier games call.

  const std::map<std::string, GameNetworkAchievement>& getAchievArray() const { return getAchievementsArray(); }
  bool isAchievUnlocked(const std::string& id) const { return isAchievementUnlocked(id); }
  void loadAchievements() const {}  ///< they are there from the start on

 private:
  enum class Provider { kNone, kGameCenter, kGooglePlay };

  template <class... Given>
  Value call(const char* operation, const Given&... arguments) const;
  void synchronise();
  void save() const;
  /// Calls the method with an answer if this is still there.
  Callable whenAnswered(std::function<void(const Value& answer)> receive);

  Value operations;  ///< of the plug-in "gameNetwork"; absent where there is no network
  QVGameNetworkConfig config;
  Provider provider = Provider::kNone;
  Record stored;  ///< by identifier; it is live in the settings
};

inline constexpr Handle<GameNetwork> QVGameNetwork{"qvenginelibrary.QVGameNetwork"};
