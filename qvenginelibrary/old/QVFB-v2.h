#pragma once

#include "QVFB.h"

/// The second version of `QVFB`. It asks for permissions until the player gives them or cancels, gives every answer
/// five minutes, and shows no activity indicator. What players do is counted when they are asked, not when it is done.
/// The next request is on its way when a callback hears of the last one. What is not listed here is as in `QVFB`.
class SocialNetworkV2 final : public SocialNetwork {
 public:
  SocialNetworkV2();

  // What they post is in the network's own words. `isError` is false only when it was posted.

  void postToWall(const SocialDialogParams& params);
  void postPhotoToWall(const SocialDialogParams& params) { postToWall(params); }
  void postPhotoToUserAlbum(const SocialDialogParams& params);
  void showDialog(const SocialDialogParams& params);
  void showMessageDialog(const SocialDialogParams& params);
  void showRequestDialog(const Record& requestParams, const DocumentCallback& callback = {});

  /// All that the network tells of a user.
  void getUserInfo(const UserParams& params) { SocialNetwork::getUserInfo(params, {}); }
  /// Only those who play.
  void getUserFriendsWithApp(FriendsParams params);
  void setScore(const ScoreParams& params) { postScore(params); }

  void makeRequest(SocialRequest request) override;

 private:
  std::map<std::string, bool> extractPermissions(const Record& data) const override;
  void takeUnasked(SocialEvent& event) override;
  void reportRefusal(const SocialEvent& event, const std::string& label) const override;
};

inline constexpr Handle<SocialNetworkV2> QVFB_v2{"qvenginelibrary.old.QVFB-v2"};
