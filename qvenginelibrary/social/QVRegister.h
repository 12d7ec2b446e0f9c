#pragma once

#include "Handle.h"

/// Tells the social network that the game is installed here.
class InstallRegistration : public Counted {
 public:
  /// On the next frame. Without the network's client, or without an application there, nothing happens.
  void register_() const;
};

inline constexpr Handle<InstallRegistration> QVRegister{"qvenginelibrary.QVRegister"};
