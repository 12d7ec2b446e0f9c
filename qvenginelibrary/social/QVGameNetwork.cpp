#include "QVGameNetwork.h"

#include "Console.h"
#include "PlugIns.h"
#include "QVConfigSelectorByStore.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVSettings.h"
#include "QVTable.h"
#include "QVTimer.h"

namespace {

constexpr char kPlugIn[] = "gameNetwork";
constexpr char kGameNetworkAchievementsKey[] = "kGameNetworkAchievementsKey";
constexpr char kGameCenter[] = "gamecenter", kGooglePlayGames[] = "google";

// Of a stored achievement, beside what is configured.
constexpr char kUnlocked[] = "unlocked", kSent[] = "sent", kShowBanner[] = "showBanner";
constexpr char kGameCenterId[] = "gamecenterID", kGooglePlayId[] = "gpgsID";

constexpr int kWholeAchievement = 100;  // percent

bool isFailure(const Value& answer) { return answer["isError"].holds() || answer["errorCode"].holds(); }

Record recordOf(const GameNetworkAchievement& achievement) {
  Record record = copy(achievement.further);
  if (!achievement.gamecenterID.empty()) record.set(kGameCenterId, achievement.gamecenterID);
  if (!achievement.gpgsID.empty()) record.set(kGooglePlayId, achievement.gpgsID);
  return record;
}

}  // namespace

GameNetwork::GameNetwork() {
  if (!platform->simulator) operations = app().plugIns.find(kPlugIn);
  init();
}

template <class... Given>
Value GameNetwork::call(const char* operation, const Given&... arguments) const {
  const auto called = operations[operation].as<Callable>();
  return called ? (*called)(arguments...) : Value();
}

Callable GameNetwork::whenAnswered(std::function<void(const Value&)> receive) {
  return [self = Weak<GameNetwork>(this), receive = std::move(receive)](const Value& answer) {
    if (const auto living = self.lock()) receive(answer);
  };
}

// --- the session ---------------------------------------------------------------------------------------------------

/// What is stored already keeps its identifiers, whatever the configuration says now.
void GameNetwork::init() {
  if (operations.isAbsent()) return;
  config = gameConfiguration<QVGameNetworkConfig>("QVGameNetworkConfig").value_or(QVGameNetworkConfig());
  stored = Record();
  for (const auto& [id, record] : QVSettings->read(kGameNetworkAchievementsKey, Record()).entries()) {
    stored.set(id.toText(), record);  // a list comes back with numbers
  }
  for (const auto& [id, achievement] : config.achievements) {
    insertDefaultKeys(stored, Record{{id, recordOf(achievement)}});
  }
  save();

  const auto store = QVConfigSelectorByStore->getCurrentStore();
  if (store == Store::kApple) {
    provider = Provider::kGameCenter;
    call("init", kGameCenter, whenAnswered([this](const Value& answer) {
           if (!isFailure(answer)) synchronise();
         }));
  } else if (store == Store::kGoogle) {
    provider = Provider::kGooglePlay;
    call("init", kGooglePlayGames, whenAnswered([this](const Value&) { login(); }));
  }
}

void GameNetwork::save() const { QVSettings->write(kGameNetworkAchievementsKey, stored); }

bool GameNetwork::isConnected() const { return call("isConnected").holds(); }

void GameNetwork::login(const AnswerCallback& callback) {
  constexpr bool kIsWantedByPlayer = true;
  call("login", kIsWantedByPlayer, whenAnswered([this, callback](const Value& answer) {
         if (!isFailure(answer)) synchronise();
         callback(answer);
       }));
}

void GameNetwork::logout(const Callback<>& callback) {
  if (operations.isAbsent()) return;
  call("logout");
  if (callback) delayedCall(1, [callback] { callback(); });
}

// --- achievements --------------------------------------------------------------------------------------------------

/// Sends what the network has not answered yet.
void GameNetwork::synchronise() {
  for (const auto& [id, record] : stored.entries()) {
    if (record[kUnlocked].holds()) unlockAchievement(id.toText(), {}, record[kShowBanner].holds());
  }
}

void GameNetwork::unlockAchievement(const std::string& id, const Callback<>& extraCallback, bool showBanner) {
  auto achievement = stored[id].as<Record>();
  if (!achievement) return;
  achievement->set(kShowBanner, showBanner);
  achievement->set(kUnlocked, true);
  save();
  const Value identifier = provider == Provider::kNone
                               ? Value()
                               : (*achievement)[provider == Provider::kGameCenter ? kGameCenterId : kGooglePlayId];
  if ((*achievement)[kSent].holds() || !identifier.isText()) return;
  call("unlockAchievement", identifier, kWholeAchievement, showBanner,
       whenAnswered([this, sent = *achievement, extraCallback](const Value&) mutable {
         sent.set(kSent, true);
         save();
         extraCallback();
       }));
}

bool GameNetwork::isAchievementUnlocked(const std::string& id) const { return stored[id][kUnlocked].holds(); }

void GameNetwork::resetAchievements() {
  if (provider != Provider::kGameCenter) return;
  const auto forget = [this](const char* what) {
    for (const auto& [id, record] : stored.entries()) {
      if (auto achievement = record.as<Record>()) achievement->set(what, false);
    }
    save();
  };
  forget(kSent);
  call("resetAchievements", whenAnswered([forget](const Value& answer) {
         if (!isFailure(answer)) forget(kUnlocked);
       }));
}

void GameNetwork::showAchievements() const { call("showAchievements"); }

// --- scores --------------------------------------------------------------------------------------------------------

void GameNetwork::postHighScore(const std::string& boardID, std::optional<double> score) {
  if (operations.isAbsent()) return;
  if (!score) {
    return app().console.print("WARNING : QVGameNetwork : trying to post nil score to Game Center");
  }
  check(!boardID.empty(), "ERROR : QVGameNetwork : postHighScore - boardID cannot be nil");
  const auto found = config.leaderboards.find(boardID);
  check(found != config.leaderboards.end(),
        "ERROR : QVGameNetwork : postHighScore - No leaderboard was found with boardID " + boardID);
  const GameNetworkBoard& board = found->second;
  if (provider == Provider::kGameCenter && !board.gamecenterID.empty()) {
    call("setHighScore", board.gamecenterID, *score);
  } else if (provider == Provider::kGooglePlay && !board.gpgsID.empty()) {
    call("setHighScore", board.gpgsID, *score * board.multiplier);
  }
}

void GameNetwork::showLeaderboard(const std::string& boardID) const {
  const auto found = config.leaderboards.find(boardID);
  const bool canShowOne = provider == Provider::kGameCenter && found != config.leaderboards.end();
  if (canShowOne && !found->second.gamecenterID.empty()) {
    call("showLeaderboards", found->second.gamecenterID, "Week");
  } else {
    call("showLeaderboards");
  }
}
