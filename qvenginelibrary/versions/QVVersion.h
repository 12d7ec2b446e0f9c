#pragma once

#include <functional>
#include <vector>

#include "Handle.h"

/// The setting that holds the version of the player's data.
inline constexpr char kQVVersionNumber[] = "QVVersionNumber";

struct QVVersionConfig {
  int version = 1;  ///< of the data that this build expects
  /// The n-th brings data of version n - 1 to version n, and answers whether it could.
  std::vector<std::function<bool()>> fixtures{};
  std::vector<std::function<void()>> initialSetup{};  ///< run at the very first start
};

/// Brings the player's data to the version of this build when it loads, and has new installs and updates counted.
class DataVersion : public Counted {
 public:
  DataVersion() { init(); }

  /// Answers whether there were data already.
  bool init();
  /// Runs one fixture after the other, and stops at one that fails: it runs again at the next start.
  void forwardToVersion(int targetVersion);
};

inline constexpr Handle<DataVersion> QVVersion{"qvenginelibrary.QVVersion"};
