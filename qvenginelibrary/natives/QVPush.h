#pragma once

#include <string>

#include "Handle.h"
#include "LocalNotifier.h"

/// The account at the service that sends messages to the players' devices. An empty address is none.
struct QVPushConfig {
  std::string appKey{}, appSecret{};
  std::string service{};      ///< where devices are made known; with the encrypted scheme, without a slash at the end
  std::string linkBaseURL{};  ///< where the links lead that a message only hints at
  /// Finds such a hint: what the first brackets hold is the link.
  std::string linkRegex = "([Tt][Rr][Yy] [^[:punct:]]+)";
};

/// Messages from afar. One may hold a link, which opens when the player opens the message, or wants to see more of one
/// that came into the running game.
class PushMessages : public Counted {
 public:
  /// Without the keys of the account it can't be loaded.
  PushMessages();

  void receivedNotification(const NotificationEvent& notification) const;

 private:
  void hear(const NotificationEvent& notification);
  void registerDevice(const std::string& token) const;
  void follow(const std::string& message) const;

  QVPushConfig config;
};

inline constexpr Handle<PushMessages> QVPush{"qvenginelibrary.QVPush"};
