#pragma once

#include <optional>
#include <string>

#include "QVRatingConfig.h"
#include "QVSettings.h"

class QVContentStack;

/// Asks a player who is happy whether to rate the game, until one agrees or refuses. A new version may ask again.
///
///     QVRating->logEvent("levelWin", 16);
class RatingPrompt : public Counted {
 public:
  RatingPrompt();
  ~RatingPrompt() override;

  /// Notes what happened, with its number or counted, and asks when the configuration names it. Answers what made it
  /// ask: the event, "kEventDays" or "kEventUses".
  std::optional<std::string> logEvent(const std::string& name, const Value& value = {});
  std::optional<std::string> checkConditionsAndDisplay();

  /// Brings the player to the store at once.
  void rate();
  /// Absent as long as the player never had to decide.
  std::optional<bool> didRate() const;
  void cancelRate();
  /// Begins anew, as a new version does.
  void reset();
  void resetEvent(const std::string& name);
  void resetDaysEvent();

  const Ref<QVContentStack> contentStack;

 private:
  void resetOlderVersion();
  void listen();
  void decide(const char* decision);
  std::optional<std::string> dueCondition() const;

  const QVRatingConfig config;
  Record status;  // the settings' own: what changes here is stored by their next save
};

inline constexpr Handle<RatingPrompt> QVRating{"qvenginelibrary.QVRating"};
