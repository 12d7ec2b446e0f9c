#pragma once

#include <string>

#include "Handle.h"

/// What stores know an app by. Each asks for its own.
struct StorePage {
  std::string appleID{};     ///< the number in the App Store
  std::string bundleID{};    ///< the name of the package
  std::string nookAppEAN{};  ///< the number in the Nook store
};

struct QVStoreRedirectorConfig {
  std::string amazonHost{};  ///< of the Appstore's web pages; without one, they are never opened
};

/// Brings the player to the page of an app in the store that this build serves.
class StoreRedirector : public Counted {
 public:
  void redirect(const StorePage& page) const;
  /// The page of this game.
  void redirect() const;
};

inline constexpr Handle<StoreRedirector> QVStoreRedirector{"qvenginelibrary.QVStoreRedirector"};
