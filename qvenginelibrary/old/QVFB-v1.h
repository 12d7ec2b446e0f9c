#pragma once

#include <deque>

#include "Handle.h"
#include "Http.h"
#include "NativeSharing.h"
#include "QVFBConfig.h"
#include "SocialPlatform.h"

/// The first version of `QVFB`. One request goes out at a time, in the order in which they were made; the first one
/// opens the session. It knows no time-outs, and asks for no permissions beyond those of the login.
///
/// The `response` that callbacks hear is what was gathered last: documents and lists as such. When the network reports
/// an error, the player is told, and everybody who waits hears of it. When a session closes, who waits is forgotten.
class SocialNetworkV1 : public Counted {
 public:
  SocialNetworkV1();

  /// No permissions are the usual ones.
  void login(const SocialCallback& callback = {}, const std::vector<std::string>& permissions = {});
  void logout(const SocialCallback& callback = {});
  /// Whether the player logged in, in this run or an earlier one, and has not logged out since.
  bool didLogin() const;

  /// Without a callback, the player is told that it was posted.
  void postToWall(const Record& info, const SocialCallback& callback = {}, const std::string& userId = kPlayer);
  void postPhotoToWall(const Record& info, const SocialCallback& callback = {}, const std::string& userId = kPlayer) {
    postToWall(info, callback, userId);
  }
  void postPhotoToUserAlbum(const std::string& description, const SharedImage& image,
                            const SocialCallback& callback = {});
  void showDialog();

  void getPlatformInfo();
  void getUserInfo(const SocialCallback& callback, const std::string& userId = kPlayer);
  void getUserFriends(const SocialCallback& callback, const std::string& userId = kPlayer);
  /// Only those who play.
  void getUserFriendsWithApp(const SocialCallback& callback, const std::string& userId = kPlayer);
  void likeObject(const std::string& objectId, const SocialCallback& callback = {});

  // These are posted past the queue, with the application's own token. Nobody is called when it is not known who plays.

  void setScore(double score, const Callback<>& callback = {});
  /// An achievement that the player already had counts as complete.
  void completeAchievement(const std::string& achievementURL, const Callback<bool>& didComplete = {});

 private:
  void makeRequest(SocialRequest request);
  void getList(const std::string& path, const Record& filters, const SocialCallback& callback);
  std::function<bool(SocialEvent&)> decoding();

  void listen(SocialEvent& event);
  void changeSession(const SocialEvent& event);
  void failAll(const SocialEvent& event);
  void finish(const SocialEvent& event);

  void whenPlayerIsKnown(const std::function<void()>& post);
  void postAsApp(const std::string& path, const std::function<void(const HttpReply&)>& callback) const;
  void print(const char* what, const Value& content) const;

  const QVFBConfig config;
  SocialPlatform network;
  bool isSessionOpen = false;
  std::string accessToken, playerId;
  std::optional<SocialRequest> currentRequest;
  std::deque<SocialRequest> requestQueue;
  Value responseBuffer = Record();
};

inline constexpr Handle<SocialNetworkV1> QVFB_v1{"qvenginelibrary.old.QVFB-v1"};
