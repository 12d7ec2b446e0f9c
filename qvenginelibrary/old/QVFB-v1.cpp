#include "QVFB-v1.h"

#include "Console.h"
#include "Json.h"
#include "NativeInterface.h"
#include "QVSettings.h"

namespace {

using enum SocialRequestType;

constexpr char kQVFBDidLogin[] = "kQVFBDidLogin";
constexpr int kAlreadyCompleted = 3501;

const std::vector<std::string> kUsualPermissions = {"basic_info", "publish_stream", "user_likes", "friends_likes",
                                                    "publish_actions"};

void tellThatItWasPosted(const SocialEvent& answer) {
  if (!answer.isError) app().native.showAlert("Share on Facebook", "Message posted!", {"Ok"});
}

/// An address as the value of a query: what would end the value is encoded, and all else stands as it is.
std::string valueOf(const std::string& address) {
  std::string value;
  for (const char letter : address) {
    const bool endsValue = letter == '&' || letter == '#' || (letter >= 0 && letter <= ' ');
    value += endsValue ? escapeUrl({&letter, 1}) : std::string(1, letter);
  }
  return value;
}

}  // namespace

SocialNetworkV1::SocialNetworkV1() : config(socialNetworkConfiguration()) {}

// --- what is asked of it -------------------------------------------------------------------------------------------

void SocialNetworkV1::login(const SocialCallback& callback, const std::vector<std::string>& permissions) {
  makeRequest(
      {.type = FB_LOGIN, .permissions = permissions.empty() ? kUsualPermissions : permissions, .callback = callback});
}

void SocialNetworkV1::logout(const SocialCallback& callback) { makeRequest({.type = FB_LOGOUT, .callback = callback}); }

bool SocialNetworkV1::didLogin() const { return QVSettings->read(kQVFBDidLogin, false); }

void SocialNetworkV1::postToWall(const Record& info, const SocialCallback& callback, const std::string& userId) {
  makeRequest({.path = escapeUrl(userId) + "/feed",
               .httpMethod = "POST",
               .params = info,
               .processResponse = decoding(),
               .callback = callback ? callback : tellThatItWasPosted});
}

void SocialNetworkV1::postPhotoToUserAlbum(const std::string& description, const SharedImage& image,
                                           const SocialCallback& callback) {
  Record source = recordOf(image);
  source.set("type", "image");
  makeRequest({.path = "me/photos",
               .httpMethod = "POST",
               .params = {{"source", source}, {"message", description}},
               .processResponse = decoding(),
               .callback = callback});
}

void SocialNetworkV1::showDialog() { makeRequest({.type = FB_SHOW_DIALOG, .action = "stream.publish"}); }

void SocialNetworkV1::getPlatformInfo() { makeRequest({.path = "platform", .cleanbuffer = true}); }

void SocialNetworkV1::getUserInfo(const SocialCallback& callback, const std::string& userId) {
  makeRequest({.path = escapeUrl(userId),
               .cleanbuffer = true,
               .processResponse = decoding(),
               .callback = [this, callback, isPlayer = userId == kPlayer](const SocialEvent& answer) {
                 const Value& id = answer.response["id"];
                 if (isPlayer && !answer.isError && !id.isAbsent()) playerId = id.toText();
                 callback(answer);
               }});
}

void SocialNetworkV1::getUserFriends(const SocialCallback& callback, const std::string& userId) {
  getList(escapeUrl(userId) + "/friends", {}, callback);
}

void SocialNetworkV1::getUserFriendsWithApp(const SocialCallback& callback, const std::string& userId) {
  getList(escapeUrl(userId) + "/friends?fields=name,installed", {{"installed", true}}, callback);
}

void SocialNetworkV1::getList(const std::string& path, const Record& filters, const SocialCallback& callback) {
  const auto gather = [this, filters](const SocialEvent& answer) {
    const Record page = decodeJson(textOf(answer)).value_or(Value()).get(Record());
    const std::string next = gatherPage(page, filters, config.graphAddress, responseBuffer.get(Record()));
    if (next.empty()) return true;
    SocialRequest further = *std::exchange(currentRequest, std::nullopt);
    further.path = next;
    further.cleanbuffer = false;
    makeRequest(std::move(further));
    return false;
  };
  makeRequest({.path = path, .cleanbuffer = true, .processResponse = gather, .callback = callback});
}

void SocialNetworkV1::likeObject(const std::string& objectId, const SocialCallback& callback) {
  makeRequest(
      {.path = escapeUrl(objectId) + "/likes", .httpMethod = "POST", .cleanbuffer = true, .callback = callback});
}

std::function<bool(SocialEvent&)> SocialNetworkV1::decoding() {
  return [this](const SocialEvent& answer) {
    responseBuffer = decodeJson(textOf(answer)).value_or(Value());
    return true;
  };
}

// --- one request after the other -----------------------------------------------------------------------------------

void SocialNetworkV1::makeRequest(SocialRequest request) {
  const bool needsSession = !isSessionOpen && request.type != FB_LOGIN;
  if (currentRequest || needsSession) {
    requestQueue.push_back(std::move(request));
    if (!currentRequest) login();
    return;
  }
  if (request.cleanbuffer) responseBuffer = Record();
  print("MAKING REQUEST OLD", recordOf(request));
  currentRequest = std::move(request);
  network.send(*currentRequest, config.appId, [client = Weak<SocialNetworkV1>(this)](SocialEvent& event) {
    if (const auto living = client.lock()) living->listen(event);
  });
}

void SocialNetworkV1::listen(SocialEvent& event) {
  print("FB LISTENER",
        Record{{"type", event.type}, {"phase", event.phase}, {"isError", event.isError}, {"response", textOf(event)}});
  if (network.isLate(event)) return;
  const bool isAwaited = currentRequest && isAnswerTo(*currentRequest, event);
  if (event.isError) return isAwaited ? failAll(event) : void();
  if (event.type == "session") changeSession(event);
  if (!isAwaited) {
    if (currentRequest && hasClosedSession(event)) finish({.isError = true});  // nobody will answer it
    return;
  }
  const auto process = currentRequest->processResponse;  // the request may go out again meanwhile
  if (process && !process(event)) return;
  event.response = responseBuffer;
  finish(event);
}

void SocialNetworkV1::changeSession(const SocialEvent& event) {
  if (event.phase == "login") {
    isSessionOpen = true;
    accessToken = event.token;
    QVSettings->write(kQVFBDidLogin, true);
  } else if (hasClosedSession(event)) {
    isSessionOpen = false;
    playerId.clear();  // the next one may be somebody else
    requestQueue.clear();
    QVSettings->write(kQVFBDidLogin, false);
  }
}

void SocialNetworkV1::failAll(const SocialEvent& event) {
  app().native.showAlert("FB-Error", maskTokens(textOf(event), accessToken), {"OK"});
  for (const SocialRequest& waiting : std::exchange(requestQueue, {})) {
    app().guard([&] { waiting.callback(event); });
  }
  finish(event);
}

/// What the callback asks for waits, and comes after all others.
void SocialNetworkV1::finish(const SocialEvent& event) {
  print("FINISH currentRequest", event.response);
  app().guard([&, callback = currentRequest->callback] { callback(event); });
  currentRequest.reset();
  if (requestQueue.empty()) return;
  if (!isSessionOpen && requestQueue.front().type != FB_LOGIN) return login();  // all others keep their places
  SocialRequest next = std::move(requestQueue.front());
  requestQueue.pop_front();
  makeRequest(std::move(next));
}

void SocialNetworkV1::print(const char* what, const Value& content) const {
  app().console.print(what, maskTokens(encodeJson(content), accessToken));
}

// --- scores and achievements ---------------------------------------------------------------------------------------

void SocialNetworkV1::setScore(double score, const Callback<>& callback) {
  whenPlayerIsKnown([this, score, callback] {
    postAsApp("/scores?score=" + numberText(score), [callback](const HttpReply&) { callback(); });
  });
}

void SocialNetworkV1::completeAchievement(const std::string& achievementURL, const Callback<bool>& didComplete) {
  whenPlayerIsKnown([this, achievementURL, didComplete] {
    postAsApp("/achievements?achievement=" + valueOf(achievementURL), [didComplete](const HttpReply& reply) {
      const Value error = decodeJson(reply.response).value_or(Value())["error"];
      didComplete(!reply.isError && (error.isAbsent() || numberOf(error["code"]) == kAlreadyCompleted));
    });
  });
}

void SocialNetworkV1::whenPlayerIsKnown(const std::function<void()>& post) {
  if (!playerId.empty()) return post();
  getUserInfo([this, post] {
    if (!playerId.empty()) post();
  });
}

void SocialNetworkV1::postAsApp(const std::string& path, const std::function<void(const HttpReply&)>& callback) const {
  const std::string address = config.graphAddress + "/" + escapeUrl(playerId) + path;
  app().http.request({.url = address + "&access_token=" + escapeUrl(config.appToken), .method = "POST"}, callback);
}
