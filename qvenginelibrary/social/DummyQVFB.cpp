#include "DummyQVFB.h"

#include "Console.h"
#include "Format.h"
#include "NativeInterface.h"
#include "QVSettings.h"
#include "QVUtil.h"

namespace {

using enum SocialRequestType;

constexpr struct {
  const char *name, *id;
  int score;
} kDummyUsers[] = {
    {"Fake Facebook User #1", "fake-1111111111", 2},
    {"Fake Facebook User #2", "fake-2222222222", 2},
    {"Fake Facebook User #3", "fake-3333333333", 3},
};

constexpr char kName[] = "DummyQVFB";
constexpr char kDummyQVFBCurrentUser[] = "kDummyQVFBCurrentUser";
constexpr double kLogoutTime = 100, kAnswerTime = 1000;
constexpr std::size_t kTokenLength = 10;
constexpr int kShareButton = 1;

Record userRecord(std::size_t user) {
  const auto& [name, id, score] = kDummyUsers[user - 1];
  return {{"name", name}, {"id", id}, {"score", Record{{"data", Record::list({Record{{"score", score}}})}}}};
}

Record friendsWithoutApp() {
  return Record::list({Record{{"id", "fake-88123123123"}, {"name", "Without App Friend #1"}}});
}

Record friendsOf(std::optional<std::size_t> player) {
  Record friends;
  for (std::size_t user = 1; user <= std::size(kDummyUsers); ++user) {
    if (user != player) friends.append(userRecord(user));
  }
  return friends;
}

void printUnknown(const SocialRequest& request) {
  app().console.print(std::string(kName) + " doesn't know how to handle this request:");
  printTable(recordOf(request));
}

}  // namespace

// --- sessions ------------------------------------------------------------------------------------------------------

bool DummyQVFB::didLogin() {
  const auto saved = QVSettings->read(kDummyQVFBCurrentUser).as<std::size_t>();
  if (saved && *saved >= 1 && *saved <= std::size(kDummyUsers)) setCurrentUser(saved);
  return currentUser.has_value();
}

void DummyQVFB::setCurrentUser(std::optional<std::size_t> user) {
  currentUser = user;
  userAuth.accessToken = user ? std::string(kTokenLength, static_cast<char>('0' + *user)) : std::string();
}

void DummyQVFB::login(const SocialLoginParams& params) {
  if (didLogin()) return params.callback({});
  std::vector<std::string> buttons = {"Abort"};
  for (const auto& user : kDummyUsers) buttons.emplace_back(user.name);
  app().native.showAlert(kName, "Who do you wish to login as?", buttons,
                         [self = Weak<DummyQVFB>(this), callback = params.callback](const AlertEvent& answer) {
                           if (!self) return;
                           const bool isUser = answer.index > 1;
                           self->saveCurrentUser(isUser ? std::optional(answer.index - 1) : std::nullopt);
                           callback({.isError = !isUser});
                         });
}

void DummyQVFB::saveCurrentUser(std::optional<std::size_t> user) {
  setCurrentUser(user);
  QVSettings->write(kDummyQVFBCurrentUser, user);
}

void DummyQVFB::logout(const SocialCallback& callback) {
  callAfter(kLogoutTime, [this, callback] {
    saveCurrentUser({});
    callback({});
  });
}

// --- requests ------------------------------------------------------------------------------------------------------

void DummyQVFB::makeRequest(SocialRequest request) {
  const bool isAboutFriends = request.path.find("me/friends") != std::string::npos ||
                              request.path.find("me/invitable_friends") != std::string::npos;
  if (request.type == FB_LOGIN || request.type == FB_LOGOUT) {
    app().console.print(std::string(kName) + " received request of type LOGIN or LOGOUT. This shouldn't happen!");
  } else if (request.type == FB_REQUEST && (request.path == kPlayer || isAboutFriends)) {
    callAfter(kAnswerTime, [this, request] { answerGraph(request); });
  } else if (request.type == FB_SHOW_DIALOG && request.action == "feed") {
    confirmPost(request);
  } else {
    printUnknown(request);
  }
}

void DummyQVFB::answerGraph(const SocialRequest& request) {
  if (request.path != kPlayer) {
    const bool areInvitable = request.path.find("me/invitable_friends") != std::string::npos;
    return request.callback(
        {.response = Record{{"data", areInvitable ? friendsWithoutApp() : friendsOf(currentUser)}}});
  }
  if (!didLogin()) return request.callback({.isError = true});
  request.callback({.response = userRecord(*currentUser)});
}

void DummyQVFB::confirmPost(const SocialRequest& request) {
  const auto settle = [label = request.analytics, callback = request.callback](const AlertEvent& answer) {
    const bool isShared = answer.index == kShareButton;
    const char* const hit = isShared ? "DummyQVFB: would send a '%s' analytics."
                                     : "DummyQVFB: would send a 'FB-Error (%s): <err msg>' analytics.";
    app().console.print(formatText(hit, label));
    callback({.isError = !isShared});
  };
  app().native.showAlert(request.params["caption"].get(kName), request.params["description"].get(""), {"Share!", "No"},
                         settle);
}
