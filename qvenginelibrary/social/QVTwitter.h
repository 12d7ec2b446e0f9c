#pragma once

#include <string>
#include <vector>

#include "Callback.h"
#include "Handle.h"

struct TweetResult {
  bool isError = false;
  bool traceable = false;  ///< whether anybody can tell what the player did
};

struct TweetParams {
  std::string message{}, url{};
  std::vector<std::string> hashtags{};
  Callback<const TweetResult&> callback{};
};

/// Lets the player post a message on the microblogging service: in the system's window for it, or on a page of the web.
class Microblog : public Counted {
 public:
  void tweet(const TweetParams& params) const;
  bool canTraceTweet() const;
};

inline constexpr Handle<Microblog> QVTwitter{"qvenginelibrary.QVTwitter"};
