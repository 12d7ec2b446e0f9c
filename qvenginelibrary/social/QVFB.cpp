#include "QVFB.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "Console.h"
#include "DummyQVFB.h"
#include "Http.h"
#include "NativeInterface.h"
#include "QVConfigSelectorByStore.h"
#include "QVDevices.h"
#include "QVI18n.h"
#include "QVSettings.h"
#include "QVTable.h"
#include "QVUtil.h"
#include "Screen.h"

namespace {

using enum SocialRequestType;

constexpr char kQVFBData[] = "kQVFBData", kEnabledScoreSync[] = "enabledScoreSync";
constexpr int kFirstErrorStatus = 400;
constexpr std::size_t kLongestName = 100;
constexpr char kCancelledCode[] = "4201";

std::map<std::string, std::string> furtherPermissions() {
  return {{"setScore", "publish_actions"},
          {"deleteScore", "publish_actions"},
          {"showDialog", "publish_actions"},
          {"showMessageDialog", "publish_actions"},
          {"postPhotoToUserAlbum", "publish_actions"},
          {"getUserFriends", "user_friends"},
          {"showRequestDialog", ""},
          {"deleteRequest", ""},
          {"postToWall", ""},
          {"getUserInfo", ""}};
}

/// The keys of what the texts of a post call the player's store and machines.
struct StoreTexts {
  const char *store, *devices;
};
constexpr StoreTexts kAmazonTexts = {"QVFB Store Amazon", "QVFB Device Amazon"};
constexpr StoreTexts kMicrosoftTexts = {"QVFB Store Microsoft", "QVFB Device Microsoft"};
constexpr StoreTexts kOtherTexts = {"QVFB Store Default", "QVFB Device Default"};

StoreTexts textsOfStore() {
  const auto store = QVConfigSelectorByStore->getCurrentStore();
  if (store == Store::kAmazon) return kAmazonTexts;
  return store == Store::kMicrosoft ? kMicrosoftTexts : kOtherTexts;
}

std::string fieldsQuery(const std::set<std::string>& fields) {
  std::string query;
  for (const std::string& field : fields) query += (query.empty() ? "fields=" : ",") + escapeUrl(field);
  return query;
}

std::string tokenQuery(const std::string& token) { return "access_token=" + escapeUrl(token) + "&"; }

/// Hands on what the answer holds, or nothing after a failure.
SocialCallback documentTo(const DocumentCallback& callback) {
  return [callback](const SocialEvent& answer) { callback(answer.isError ? Value() : answer.response); };
}
SocialCallback dataTo(const DocumentCallback& callback) {
  return [callback](const SocialEvent& answer) { callback(answer.isError ? Value() : answer.response["data"]); };
}

/// The parameters of a post in the player's language.
Record localised(const QVFBConfig::Post& post) {
  Record params = copy(post.further);
  for (const auto& [name, text] : {std::pair("name", &post.name),
                                   {"caption", &post.caption},
                                   {"link", &post.link},
                                   {"description", &post.description}}) {
    if (!text->empty()) params.set(name, *text);
  }
  const auto complete = [](const Record& options, const char* name, const std::string& key) {
    return insertDefaultKeys(copy(options), {{name, QVI18n->t(key)}});
  };
  params.set("captionOptions", complete(post.captionOptions, "device_name", SocialNetwork::getSupportedDevices()));
  params.set("descriptionOptions", complete(post.descriptionOptions, "store_name", SocialNetwork::getStoreName()));
  return QVI18n->lt(kFacebookShareFormat, params);
}

/// The dialogue's answer is a text that names an error, or tells of success.
void checkInvitation(SocialEvent& answer) {
  constexpr std::string_view kCode = "error_code=";
  const std::string text = answer.response.get("");
  if (answer.isError || !answer.response.isText()) return;
  const std::size_t start = text.find(kCode);
  const std::size_t digits = start == std::string::npos ? start : start + kCode.size();
  const std::string code =
      digits == std::string::npos ? "" : text.substr(digits, text.find_first_not_of("0123456789", digits) - digits);
  if (code == kCancelledCode) {
    answer.error = {.code = code, .message = "User cancelled the Dialog flow"};
  } else if (!code.empty()) {
    answer.error = {.code = code, .message = "See error code"};
  } else if (text.find("success") == std::string::npos) {
    answer.error = {.message = "Unknown error"};
  }
  answer.isError = answer.error.has_value();
}

/// What an address is known by as a file; empty when that could lead astray.
std::string plainNameOf(const std::string& url) {
  const std::string path = url.substr(0, url.find_first_of("?#"));
  const std::string name = path.substr(path.rfind('/') + 1);
  const bool isPlain = std::ranges::all_of(name, [](char letter) {
    return std::isalnum(static_cast<unsigned char>(letter)) || letter == '.' || letter == '_' || letter == '-';
  });
  return isPlain && !name.starts_with('.') && name.size() <= kLongestName ? name : std::string();
}

/// Which of a user's pictures is meant, in content units.
std::string pictureKeyOf(const Record& wanted) {
  const Value &type = wanted["type"], &width = wanted["width"], &height = wanted["height"];
  if (!type.isAbsent()) return "pictureURL_" + type.toText();
  if (width.isAbsent() || height.isAbsent()) return "pictureURL";
  return "pictureURL_" + width.toText() + "x" + height.toText();
}

/// The network counts in pixels.
std::string picturePathOf(const std::string& userId, const Record& wanted) {
  std::string path = escapeUrl(userId) + "/picture?redirect=false";
  for (const auto& [key, value] : wanted.entries()) {
    const std::string name = key.toText();
    const double unitsPerPixel = name == "width"    ? app().screen.unitsPerPixelX
                                 : name == "height" ? app().screen.unitsPerPixelY
                                                    : 0;
    const auto size = unitsPerPixel > 0 ? value.as<double>() : std::nullopt;
    path +=
        "&" + escapeUrl(name) + "=" + escapeUrl(size ? numberText(std::round(*size / unitsPerPixel)) : value.toText());
  }
  return path + "&";
}

}  // namespace

Ref<SocialNetwork> newSocialNetwork() {
  const auto network = platform->simulator ? Ref<SocialNetwork>(make<DummyQVFB>()) : make<SocialNetwork>();
  network->reconnect();
  return network;
}

SocialNetwork::SocialNetwork() : SocialNetwork(SocialManners{.furtherPermissions = furtherPermissions()}) {
  if (const auto saved = QVSettings->read(kQVFBData).as<Record>()) {
    savedData = *saved;
  } else {
    QVSettings->write(kQVFBData, savedData);
  }
}

std::string SocialNetwork::getStoreName() { return textsOfStore().store; }
std::string SocialNetwork::getSupportedDevices() { return textsOfStore().devices; }

// --- dialogues -----------------------------------------------------------------------------------------------------

void SocialNetwork::postToWall(const WallPostParams& params) {
  const QVFBConfig::Post& post = params.requestParams;
  check(!post.name.empty() && !post.caption.empty() && !post.description.empty(),
        "ERROR : QVFB : postToWall - missing at least one of the required fields 'name', 'caption' and 'description'.");
  makeRequest({.type = FB_SHOW_DIALOG,
               .action = "feed",
               .params = localised(post),
               .permissions = getPermissionsForRequest("postToWall"),
               .analytics = params.analytics,
               .blockInterface = params.blockInterface,
               .processResponse = processPostToWallResponse,
               .callback = params.callback});
}

void SocialNetwork::postPhotoToUserAlbum(const PhotoParams& params) {
  makeRequest({.path = "me/photos",
               .httpMethod = "POST",
               .params = params.requestParams,
               .permissions = getPermissionsForRequest("postPhotoToUserAlbum"),
               .analytics = params.analytics,
               .blockInterface = params.blockInterface,
               .processResponse = processResponse,
               .callback = params.callback});
}

void SocialNetwork::showDialog(const SocialDialogParams& params) {
  makeRequest({.type = FB_SHOW_DIALOG,
               .action = "feed",
               .params = params.requestParams,
               .permissions = getPermissionsForRequest("showDialog"),
               .analytics = params.analytics,
               .blockInterface = params.blockInterface,
               .processResponse = processPostToWallResponse,
               .callback = params.callback});
}

void SocialNetwork::showMessageDialog(const SocialDialogParams& params) {
  makeRequest({.type = FB_SHOW_DIALOG,
               .action = "send",
               .params = params.requestParams,
               .permissions = getPermissionsForRequest("showMessageDialog"),
               .analytics = params.analytics.empty() ? "QV-Send Message" : params.analytics,
               .blockInterface = params.blockInterface,
               .processResponse = processPostToWallResponse,
               .callback = params.callback});
}

void SocialNetwork::showInviteFriendsWithoutAppDialog(const Record& requestParams, const SocialCallback& callback) {
  Record invitation = copy(requestParams);
  invitation.set("app_id", config.appId);
  invitation.set("filters", "app_non_users");
  makeRequest({.type = FB_SHOW_DIALOG,
               .action = "apprequests",
               .params = invitation,
               .callback = [callback](SocialEvent answer) {
                 checkInvitation(answer);
                 callback(answer);
               }});
}

void SocialNetwork::showRequestDialog(const Record& requestParams, const DocumentCallback& callback) {
  makeRequest(
      {.type = FB_SHOW_DIALOG, .action = "apprequests", .params = requestParams, .callback = documentTo(callback)});
}

// --- people --------------------------------------------------------------------------------------------------------

void SocialNetwork::getPlatformInfo() { makeRequest({.path = "platform", .cleanbuffer = true}); }

void SocialNetwork::getUserInfo(const UserParams& params, const Record& requestParams) {
  makeRequest({.path = escapeUrl(params.userId),
               .params = requestParams,
               .permissions = getPermissionsForRequest("getUserInfo"),
               .cleanbuffer = true,
               .processResponse = processResponse,
               .callback = documentTo(params.callback)});
}

void SocialNetwork::getUserFriends(const FriendsParams& params) {
  const auto build = [this, params](const std::string& token) -> SocialRequest {
    const std::string fields = params.fields.empty() ? "" : fieldsQuery(params.fields) + "&";
    return {.path = escapeUrl(params.userId) + (params.friendsWithoutApp ? "/invitable_friends?" : "/friends?") +
                    fields + tokenQuery(token),
            .httpMethod = "GET",
            .permissions = getPermissionsForRequest("getUserFriends"),
            .cleanbuffer = true,
            .processResponse = processResponseData(params.filters),
            .callback = dataTo(params.callback)};
  };
  makeRequestWithToken("getUserFriends", build, [callback = params.callback] { callback(Record{{"isError", true}}); });
}

void SocialNetwork::getUserFriendsWithoutApp(FriendsParams params) {
  params.friendsWithoutApp = true;
  getUserFriends(params);
}

/// The token stands in the path. Who has none, or lacks a permission, logs in first; and so does who has logged out, as
/// the last token may be somebody else's.
void SocialNetwork::makeRequestWithToken(const char* operation, const RequestBuilder& build, const Callback<>& fail) {
  const auto attempt = [this, operation, build] {
    const bool isReady = isLoggedIn() && hasPermissionsForRequest(operation) && !userAuth.accessToken.empty();
    if (isReady) makeRequest(build(userAuth.accessToken));
    return isReady;
  };
  if (attempt()) return;
  SocialClient::login(
      {.permissions = getPermissionsForRequest(operation), .callback = [attempt, fail](const SocialEvent& answer) {
         if (answer.isError || !attempt()) fail();
       }});
}

// --- pictures ------------------------------------------------------------------------------------------------------

void SocialNetwork::getPicture(const PictureParams& params) {
  const std::string key = pictureKeyOf(params.requestParams);
  auto& addresses = pictureAddresses[params.userId];
  if (params.invalidateCache) addresses.erase(key);
  if (const auto known = addresses.find(key); known != addresses.end()) {
    return downloadPictureURL(std::string(known->second), params);
  }
  makeRequest({.path = picturePathOf(params.userId, params.requestParams),
               .httpMethod = "GET",
               .cleanbuffer = true,
               .processResponse = processResponseData(),
               .callback = [this, key, params](const SocialEvent& answer) {
                 const std::string url = answer.isError ? "" : answer.response["data"]["url"].get("");
                 if (!url.empty()) pictureAddresses[params.userId][key] = url;
                 downloadPictureURL(url, params);
               }});
}

void SocialNetwork::downloadPictureURL(const std::string& url, const PictureParams& params) {
  const auto answer = [callback = params.callback](const std::optional<SocialPicture>& picture) {
    try {
      callback(picture);
    } catch (...) {
      app().console.print("Failed in downloadPictureCallback callback: " + maskTokens(caughtError().message));
    }
  };
  if (url.empty()) return answer({});
  if (params.invalidateCache) picturesCache.erase(url);
  if (const auto known = picturesCache.find(url); known != picturesCache.end()) {
    const SocialPicture picture = known->second;
    if (doesFileExist(picture.filename, picture.baseDirectory)) return answer(picture);
  }
  app().http.request({.url = url}, [self = Weak<SocialNetwork>(this), url, answer](const HttpReply& reply) {
    if (!self) return;
    const bool isPicture = !reply.isError && reply.status < kFirstErrorStatus && !reply.response.empty();
    const SocialPicture picture{.filename = isPicture ? self->nameForPicture(url) : ""};
    if (!isPicture || !app().files.write(picture.filename, picture.baseDirectory, reply.response)) return answer({});
    self->picturesCache[url] = picture;
    answer(picture);
  });
}

/// Of two addresses that end alike, the second gets another name: it may show somebody else.
std::string SocialNetwork::nameForPicture(const std::string& url) {
  std::string& name = pictureNames[url];
  if (!name.empty()) return name;
  const auto isFree = [this](const std::string& wanted) {
    const auto isTaken = [&](const auto& entry) { return entry.second == wanted; };
    return !wanted.empty() && std::ranges::none_of(pictureNames, isTaken) &&
           !app().files.exists(wanted, Directory::kTemporary);
  };
  std::string wanted = plainNameOf(url);
  for (std::size_t number = pictureNames.size(); !isFree(wanted); ++number) wanted = "picture" + std::to_string(number);
  return name = wanted;
}

struct SocialNetwork::PictureList : Counted {
  explicit PictureList(UserListPicturesParams wanted) : params(std::move(wanted)) {}
  const UserListPicturesParams params;
  std::vector<UserPicture> pictures;
};

void SocialNetwork::getUserListPictures(const UserListPicturesParams& params) { goOnWith(make<PictureList>(params)); }

void SocialNetwork::goOnWith(const Ref<PictureList>& list) {
  const std::vector<Value>& users = list->params.userList.items();
  if (list->pictures.size() >= users.size()) return list->params.callback(list->pictures);
  const Value user = users[list->pictures.size()];
  getPicture({.userId = user["id"].toText(),
              .requestParams = list->params.requestParams,
              .callback = [this, list, user](const std::optional<SocialPicture>& picture) {
                list->pictures.push_back({user, picture});
                callAfter(0, [this, list] { goOnWith(list); });
              }});
}

// --- scores --------------------------------------------------------------------------------------------------------

void SocialNetwork::setEnableScoreSync(bool enabled, const Callback<bool>& callback) {
  const auto settle = [this](bool isAllowed) {
    savedData.set(kEnabledScoreSync, isAllowed);
    return isAllowed;
  };
  if (!enabled || hasPermissionsForRequest("setScore")) {
    settle(enabled);
    callAfter(0, [callback, enabled] { callback(enabled); });
    return;
  }
  SocialClient::login({.permissions = getPermissionsForRequest("setScore"), .callback = [this, settle, callback] {
                         callback(settle(hasPermissionsForRequest("setScore")));
                       }});
}

bool SocialNetwork::getEnableScoreSync() const {
  return savedData[kEnabledScoreSync].get(hasPermissionsForRequest("setScore"));
}

void SocialNetwork::setScore(const ScoreParams& params) {
  if (!getEnableScoreSync()) return;
  postScore(params);
}

void SocialNetwork::postScore(const ScoreParams& params) {
  changeScore("setScore", params, "score=" + numberText(params.score));
}

void SocialNetwork::deleteScore(const ScoreParams& params) { changeScore("deleteScore", params, "method=delete"); }

void SocialNetwork::changeScore(const char* operation, const ScoreParams& params, const std::string& change) {
  const auto build = [this, operation, params, change](const std::string& token) -> SocialRequest {
    return {.path = escapeUrl(params.userId) + "/scores?" + change + "&" + tokenQuery(token),
            .httpMethod = "POST",
            .permissions = getPermissionsForRequest(operation),
            .cleanbuffer = true,
            .callback = params.callback};
  };
  makeRequestWithToken(operation, build, [callback = params.callback] { callback({.isError = true}); });
}

void SocialNetwork::getScore(const UserParams& params) {
  makeRequest({.path = escapeUrl(params.userId) + "/scores",
               .httpMethod = "GET",
               .cleanbuffer = true,
               .processResponse = processResponseData(),
               .callback = dataTo(params.callback)});
}

// --- what other players have sent ----------------------------------------------------------------------------------

void SocialNetwork::getReceivedRequests(const ReceivedRequestsParams& params) {
  const std::string query = params.fields.empty() ? "" : "?" + fieldsQuery(params.fields);
  makeRequest({.path = escapeUrl(params.userId) + "/apprequests" + query,
               .httpMethod = "GET",
               .cleanbuffer = true,
               .processResponse = processResponseData(),
               .callback = dataTo(params.callback)});
}

void SocialNetwork::deleteRequest(const Value& request, const DocumentCallback& callback) {
  const Value& id = request["id"];
  if (id.isAbsent()) return callback(Value());
  const auto build = [this, path = escapeUrl(id.toText()), callback](const std::string& token) -> SocialRequest {
    return {.path = path + "?method=delete&" + tokenQuery(token),
            .httpMethod = "POST",
            .permissions = getPermissionsForRequest("deleteRequest"),
            .cleanbuffer = true,
            .callback = documentTo(callback)};
  };
  makeRequestWithToken("deleteRequest", build, [callback] { callback(Value()); });
}

// --- the maker's page ----------------------------------------------------------------------------------------------

void SocialNetwork::openQarvelFBPage() const {
  if (!platform->android && !platform->ios && !platform->winphone) return;
  const std::string kind = platform->android ? "page" : "profile";
  const bool mayHaveApp = !platform->winphone && !config.makersPageId.empty();
  if (mayHaveApp && app().native.openUrl("fb://" + kind + "/" + escapeUrl(config.makersPageId))) return;
  if (!config.makersPage.empty()) app().native.openUrl(config.makersPage);
}
