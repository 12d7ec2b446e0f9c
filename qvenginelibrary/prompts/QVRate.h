#pragma once

#include "ActionModule.h"

/// Brings the player to where the game is rated.
class Rate : public ActionModule {
 public:
  bool canRate() const;
  /// Answers whether the player was sent there. On Windows Phone nobody knows.
  bool rate() const;
  bool run(const Record&) override { return rate(); }
};

inline constexpr Handle<Rate> QVRate{"qvenginelibrary.QVRate"};
