#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "Callback.h"
#include "Handle.h"

/// The game's application at the microblogging service. The secret is never shown.
struct QVTwitterConfig {
  std::string key{}, secret{};
  std::string webURL{};   ///< where the service sends the player back to, as it is registered there
  std::string apiHost{};  ///< of the service, with scheme
};

struct TwitterLoginCallbacks {
  using Fields = std::map<std::string, std::string>;
  Callback<const Fields&> onSuccess{};  ///< "oauth_token", "oauth_token_secret", "user_id" and "screen_name"
  Callback<const std::string&> onError{};
  Callback<> onCancel{};
};

/// The document that a request brought. Where there is none it has failed, and `body` is what came instead.
struct TwitterAnswer {
  Record result{};
  bool failed = false;
  std::string body{};
};

struct TwitterRequest {
  std::string path{};  ///< "statuses/update.json"
  std::string method = "GET";
  std::vector<std::pair<std::string, std::string>> values{};
  std::string access_token{}, access_token_secret{};
  Callback<const TwitterAnswer&> callback{};
};

/// The first version of the way to the microblogging service: its login on a page of the web, and signed requests.
class TwitterProtocolV1 : public Counted {
 public:
  /// One of the callbacks is called, once.
  void login(const QVTwitterConfig& configuration, const TwitterLoginCallbacks& callbacks) const;
  void send_request(const QVTwitterConfig& configuration, const TwitterRequest& request) const;
};

inline constexpr Handle<TwitterProtocolV1> Twitter_v1{"qvenginelibrary.old.ExternalLibraries.Twitter-v1"};
