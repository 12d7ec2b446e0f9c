#pragma once

#include "QVInteractionManager.h"

/// A rule at work.
class QVInteraction : public Counted {
 public:
  QVInteraction(std::string id, InteractionConfig config, const Record& usageData);

  /// Hears the centre and notes what the criteria ask for.
  void init(NotificationCentre& centre);
  /// Forgets what can be forgotten.
  void reset();
  bool criteriaAreMet() const;
  /// Answers false when its action could not run.
  bool performAction(const Record& params, QVContentStack* contentStack);

  const std::string id;
  const InteractionConfig config;
  const Record usageData;  ///< what the criteria have noted, by their names
};
