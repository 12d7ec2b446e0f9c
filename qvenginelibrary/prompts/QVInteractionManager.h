#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "ActionModule.h"
#include "QVNotification.h"

class QVInteraction;

// What becomes of the prompts. They tell it on the manager's own centre, whoever showed them. Times are in seconds
// since 1970.
inline constexpr Notification<double> kDisplayedFeedbackContent{"displayedFeedbackContent"};
inline constexpr Notification<> kAcceptedFeedback{"acceptedFeedback"};
inline constexpr Notification<> kCancelFeedback{"cancelFeedback"};
inline constexpr Notification<> kRefusedFeedback{"refusedFeedback"};
inline constexpr Notification<double> kDisplayedRateDialogue{"displayedRateDialogue"};
inline constexpr Notification<bool> kAcceptedRating{"acceptedRating"};
inline constexpr Notification<bool> kDelayedRating{"delayedRating"};
inline constexpr Notification<bool> kRefusedRating{"refusedRating"};
inline constexpr Notification<double> kDisplayedMailDialogue{"displayedMailDialogue"};
inline constexpr Notification<Record> kAcceptedMail{"acceptedMail"};  ///< with the texts that the player read
inline constexpr Notification<Record> kRefusedMail{"refusedMail"};

/// What a rule asks of one kind of event. All of it may be left out: nothing is recorded, it always holds, it cannot be
/// forgotten.
struct InteractionCriterion {
  /// Notes an event under the criterion's name.
  std::function<void(Record usage, const std::string& criterion, Arguments payload)> update{};
  std::function<bool(const Record& usage, const std::string& criterion, const Value& target)> condition{};
  Value target{};  ///< what the condition compares with
  std::function<void(Record usage, const std::string& criterion)> reset{};
};

struct InteractionConfig {
  std::map<std::string, InteractionCriterion> criteria{};  ///< by the names of the notifications that they note
  std::optional<InteractionAction> action{};               ///< whoever performs the rule may give other parameters
  std::function<void(QVInteraction&)> beforeAction{}, afterAction{};
};

struct QVInteractionConfig {
  std::map<std::string, InteractionConfig> interactions{};
};

/// Rules that note what happens in the game, and act when the game asks and all their criteria hold. What they note
/// outlasts the program.
///
///     QVInteractionManager->addInteraction("askForMail", {
///         .criteria = {{"acceptedRating", {.update = QVInteractionCommonActions->update.at("flag"),
///                                          .condition = QVInteractionCommonActions->condition.at("flag"),
///                                          .target = true}}},
///         .action = InteractionAction{.config = "qvenginelibrary.QVMailDialogue"}});
///     QVInteractionManager->perform("askForMail");
class InteractionManager : public Counted {
 public:
  InteractionManager();
  ~InteractionManager() override;

  /// Replaces one of the same name. Its notes stay.
  void addInteraction(const std::string& id, InteractionConfig config);
  /// Answers whether its criteria held and its action, if it has one, ran. A content needs a stack to go onto.
  bool perform(const std::string& id, const Record& params = {}, QVContentStack* contentStack = nullptr);
  /// Forgets what the rule has noted, as far as its criteria say how.
  void reset(const std::string& id);

  const Ref<NotificationCentre> notificationCenter = make<NotificationCentre>();

 private:
  QVInteraction* find(const std::string& id) const;
  void save() const;

  Record usageData;  // by the rules' names
  std::map<std::string, Ref<QVInteraction>> interactions;
};

inline constexpr Handle<InteractionManager> QVInteractionManager{"qvenginelibrary.QVInteraction.QVInteractionManager"};
