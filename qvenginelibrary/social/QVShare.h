#pragma once

#include "Handle.h"
#include "NativeSharing.h"

/// Where shared messages lead. An empty address is none.
struct QVShareConfig {
  std::string homePage{};   ///< of the maker; taken where a message names no other page
  std::string microblog{};  ///< the microblogging service, without a slash at the end
};

struct ShareParams {
  std::string message{};    ///< a key of the string tables
  Record messageOptions{};  ///< fills its places; `store_name` is known
  std::string caption{};    ///< of a post on the social network
  std::string url{};
  std::optional<SharedImage> image{};
  std::string appName{};      ///< empty is the game's
  std::string serviceName{};  ///< on Android; empty lets the player choose
  std::vector<std::string> hashtags{};
};

/// Lets the player send a message out of the game, in the system's own window. Where there is none, it becomes a post
/// on the social network.
class Sharing : public Counted {
 public:
  /// On the next frame. There must be a message or an image.
  void share(const ShareParams& params) const;
};

inline constexpr Handle<Sharing> QVShare{"qvenginelibrary.QVShare"};
