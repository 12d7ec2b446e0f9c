#pragma once

#include <string>

#include "Handle.h"

/// What kind of machine the program runs on, settled once at the start.
struct Platform {
  Platform();

  std::string name;                       ///< the system's name in lower case
  bool android, ios, win, mac, winphone;  ///< at most one of them
  bool iPad;
  bool kindle;
  bool tablet;
  bool simulator;
  bool shouldEnableHighP;  ///< whether high shader precision is worth it
  int majorVersion;        ///< of the system; 0 when unknown
};

inline constexpr Handle<Platform> platform{"qvenginelibrary.QVDevices"};
