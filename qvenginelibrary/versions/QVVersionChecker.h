#pragma once

#include <string>

#include "Callback.h"
#include "Handle.h"

/// Blocks the game when the maker has raised the lowest version that may be played above this one. It looks once, when
/// it loads.
class VersionChecker : public Counted {
 public:
  VersionChecker();

  /// 0 when it cannot be told.
  double getMinimumVersionCode() const;
  bool validateAppVersion() const;
  /// The callback hears "later" or "update".
  void showBlockedVersionPopup(Callback<const std::string&> callback = {}) const;
};

inline constexpr Handle<VersionChecker> QVVersionChecker{"qvenginelibrary.QVVersionChecker"};
