#include "QVFB-v2.h"

#include "QVAnalytics.h"

namespace {

SocialManners secondManners() {
  return {.basicPermissions = {"basic_info"},
          .loginPermissions = {"basic_info", "user_likes", "friends_likes", "publish_stream", "publish_actions"},
          .furtherPermissions = {{"setScore", "publish_actions"},
                                 {"deleteScore", "publish_actions"},
                                 {"deleteRequest", "publish_actions"},
                                 {"showDialog", "publish_stream"},
                                 {"showMessageDialog", "publish_stream"},
                                 {"postPhotoToUserAlbum", "photo_upload"},
                                 {"getUserFriends", "user_friends"},
                                 {"getUserInfo", ""}},
          .timeoutTime = 300'000,
          .dialogsTimeOut = true,
          .asksAgain = true,
          .printsErrors = true};
}

void count(const std::string& action) { QVAnalytics->sendSocialHit({.network = "Facebook", .action = action}); }

/// The same under the name that this version counts it by.
SocialDialogParams named(SocialDialogParams params, const char* analytics) {
  params.analytics = analytics;
  params.blockInterface = false;
  return params;
}

}  // namespace

SocialNetworkV2::SocialNetworkV2() : SocialNetwork(secondManners()) {}

void SocialNetworkV2::postToWall(const SocialDialogParams& params) {
  SocialNetwork::showDialog(named(params, "Post to Wall"));
}

void SocialNetworkV2::showDialog(const SocialDialogParams& params) {
  SocialNetwork::showDialog(named(params, "Show Dialog"));
}

void SocialNetworkV2::showMessageDialog(const SocialDialogParams& params) {
  SocialNetwork::showMessageDialog(named(params, "Send Message"));
}

void SocialNetworkV2::postPhotoToUserAlbum(const SocialDialogParams& params) {
  SocialNetwork::postPhotoToUserAlbum({.requestParams = params.requestParams,
                                       .analytics = "Post Photo to Album",
                                       .blockInterface = false,
                                       .callback = params.callback});
}

void SocialNetworkV2::showRequestDialog(const Record& requestParams, const DocumentCallback& callback) {
  SocialNetwork::showRequestDialog(requestParams, callback);
  count("App Request");
}

void SocialNetworkV2::getUserFriendsWithApp(FriendsParams params) {
  params.fields.insert({"name", "installed"});
  params.filters = {{"installed", true}};
  getUserFriends(params);
}

void SocialNetworkV2::makeRequest(SocialRequest request) {
  const std::string action = std::exchange(request.analytics, {});
  request.callsBackLast = !request.queuePush;  // the permissions after a login must be known before anything goes on
  SocialNetwork::makeRequest(std::move(request));
  if (!action.empty()) count(action);
}

/// One entry tells of all that were given.
std::map<std::string, bool> SocialNetworkV2::extractPermissions(const Record& data) const {
  std::map<std::string, bool> permissions;
  for (const auto& [name, isGiven] : data[1].get(Record()).entries()) permissions[name.toText()] = isGiven.holds();
  return permissions;
}

/// Sessions may also open or close by themselves.
void SocialNetworkV2::takeUnasked(SocialEvent& event) {
  if (event.type == "session") {
    changeSession(event);
    if (hasClosedSession(event)) endWithoutAnswer();
  } else if (event.isError) {
    reportRefusal(event, {});
  }
}

void SocialNetworkV2::reportRefusal(const SocialEvent& event, const std::string&) const {
  if (event.type != "session") reportError("FB-Error: " + textOf(event));
}
