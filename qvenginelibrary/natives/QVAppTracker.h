#pragma once

#include <string>

#include "Handle.h"
#include "NativeBridge.h"
#include "QVServiceHooks.h"

struct QVAppTrackerConfig {
  std::string developerKey{};  ///< of the maker's account at the service; without one, nothing is reported
};

/// Finds out which advert brought the player, and tells whoever paid for it what that player buys. Debug builds don't.
class PurchaseTracker : public Counted {
 public:
  PurchaseTracker();

  /// Answers whether it was reported.
  bool logPurchase(const PurchaseHit& hit) const;

 private:
  NativeBridge bridge;
};

inline constexpr Handle<PurchaseTracker> QVAppTracker{"qvenginelibrary.QVNatives.QVAppTracker"};
