#include "QVTwitter-v1.h"

#include <gmock/gmock.h>

#include "FakeBrowser.h"
#include "Http.h"
#include "Keyring.h"
#include "NativeInterface.h"
#include "QVRequire.h"
#include "QVTableToDisk.h"
#include "SocialTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr char kApi[] = "https://api.test", kReturn[] = "https://game.test/back";
constexpr char kPlainFile[] = "qvtwitter-token.json";

/// The service knows one account, whose token is "ANN".
struct QVTwitterV1Test : SocialTest {
  QVTwitterV1Test() { startAgain(); }

  void startAgain() {
    begin();
    browser.emplace();
    configure("QVTwitterConfig", QVTwitterConfig{.key = "K", .secret = "HUSH", .webURL = kReturn, .apiHost = kApi});
    app().http.fake = [this](const HttpRequest& request) {
      const std::string path = request.url.substr(std::string(kApi).size());
      asked.push_back(path + (request.body.empty() ? "" : " " + request.body));
      const bool isAnn = request.headers.at("Authorization").find("oauth_token=\"ANN\"") != std::string::npos;
      if (path == "/oauth/request_token") return HttpReply{.status = 200, .response = requestAnswer};
      if (path == "/oauth/access_token") return HttpReply{.status = 200, .response = accessAnswer};
      if (path.starts_with("/1.1/account")) {
        return HttpReply{.status = 200, .response = isAnn ? R"({"screen_name": "ann"})" : R"({"errors": [{}]})"};
      }
      return HttpReply{.status = 403, .response = postAnswer};
    };
  }
  void addKeyring() {
    app().plugIns.add(
        kKeyringPlugIn,
        {{"read", [this](std::string, Callable answer) { app().native.answerLater([this, answer] { answer(kept); }); }},
         {"write", [this](std::string, Value text) {
            if (!isLocked) kept = text;
          }}});
  }
  TwitterCallback hear() {
    return [this](const TwitterResult& result) {
      told.push_back(result.isError ? "failed " + result.message + (result.expected ? "!" : "") : "done");
    };
  }
  void answerPage(const std::string& address) {
    advance(100);
    ASSERT_TRUE(browser->view);
    browser->view->asks(address);
    advance(100);
  }
  void logIn() {
    QVTwitter_v1->login({.callback = hear()});
    answerPage(std::string(kReturn) + "?oauth_token=REQ&oauth_verifier=V");
  }
  std::vector<std::string> takeAsked() { return std::exchange(asked, {}); }

  std::optional<FakeBrowser> browser;
  std::string requestAnswer = "oauth_token=REQ&oauth_token_secret=S1&oauth_callback_confirmed=true";
  std::string accessAnswer = "oauth_token=ANN&oauth_token_secret=S2==&user_id=5&screen_name=ann";
  std::string postAnswer = "{}";
  std::vector<std::string> asked;
  bool isLocked = false;  ///< then the keyring keeps nothing
  Value kept;             ///< by the keyring
};

TEST_F(QVTwitterV1Test, LogsInOnThePageAndRemembersItInTheKeyring) {
  addKeyring();
  QVRequire.load();
  ASSERT_TRUE(app().modules.require("QVTwitter-v1").as<Ref<MicroblogV1>>());
  logIn();
  EXPECT_THAT(takeTold(), ElementsAre("done"));
  EXPECT_THAT(takeAsked(), ElementsAre("/oauth/request_token", "/oauth/access_token"));
  EXPECT_THAT(browser->view->addresses, ElementsAre("https://api.test/oauth/authenticate?oauth_token=REQ"));
  EXPECT_TRUE(browser->view->isRemoved);
  EXPECT_EQ(QVTwitter_v1->getScreenName(), "ann");
  EXPECT_EQ(kept, Value(R"({"secret":"S2==","token":"ANN"})"));

  startAgain();
  addKeyring();
  QVTwitter_v1->login({.callback = hear()});
  advance(100);
  EXPECT_THAT(takeTold(), ElementsAre("done"));
  EXPECT_FALSE(browser->view);
  EXPECT_FALSE(app().native.isActivityIndicatorShown());

  QVTwitter_v1->restoreSavedAccessToken({.callback = hear()});
  QVTwitter_v1->logout();  // while the token is being checked
  advance(100);
  EXPECT_THAT(takeTold(), ElementsAre("failed "));
  EXPECT_FALSE(QVTwitter_v1->isLoggedIn() || !kept.isAbsent());
}

TEST_F(QVTwitterV1Test, APlainTokenMovesIntoTheKeyring) {
  enum class Keyring { kOpen, kLocked, kNone };
  for (const Keyring keyring : {Keyring::kOpen, Keyring::kLocked, Keyring::kNone}) {
    startAgain();
    kept = {};
    isLocked = keyring == Keyring::kLocked;
    if (keyring != Keyring::kNone) addKeyring();
    QVTableToDisk->write({{"token", "ANN"}, {"secret", "S2"}}, kPlainFile);
    QVTwitter_v1->restoreSavedAccessToken({.callback = hear()});
    advance(100);
    EXPECT_THAT(takeTold(), ElementsAre("done"));
    const bool hasMoved = keyring == Keyring::kOpen;
    EXPECT_EQ(kept.isAbsent(), !hasMoved);
    EXPECT_EQ(QVTableToDisk->read(kPlainFile)->isEmpty(), hasMoved) << "else the next start finds it there";
    QVTwitter_v1->login({.callback = hear()});  // without a keyring, the program still remembers it
    advance(100);
    EXPECT_THAT(takeTold(), ElementsAre("done"));
  }
}

TEST_F(QVTwitterV1Test, OnlyAReturnWithOurTokenAndAVerifierCounts) {
  const std::string kCancelling[] = {std::string(kReturn) + "?denied=REQ",
                                     std::string(kReturn) + "?oauth_token=0THER&oauth_verifier=V",
                                     std::string(kReturn) + "?oauth_token=REQ",
                                     "https://game.test/backdoor?oauth_token=REQ&oauth_verifier=V",
                                     "https://evil.test/?https://game.test/back&oauth_token=REQ&oauth_verifier=V",
                                     "https://evil.test/https://api.test/oauth"};
  for (const std::string& address : kCancelling) {
    QVTwitter_v1->login({.skipRestore = true, .callback = hear()});
    advance(100);
    EXPECT_TRUE(browser->view->asks("https://api.test/oauth/authorize"));
    answerPage(address);
    EXPECT_THAT(takeTold(), ElementsAre("failed User cancelled login.")) << address;
    EXPECT_THAT(takeAsked(), ElementsAre("/oauth/request_token"));
    EXPECT_TRUE(browser->view->isRemoved);
  }
  app().native.fakeWebView = {};
  QVTwitter_v1->login({.skipRestore = true, .callback = hear()});
  advance(200);
  EXPECT_THAT(takeTold(), ElementsAre("failed User cancelled login."));
}

TEST_F(QVTwitterV1Test, FailedLoginsTellNoSecrets) {
  accessAnswer = "oauth_token=ANN&user_id=5";
  logIn();
  const std::string message =
      "Request -> Access Token conversion response in unexpect format: oauth_token=***&user_id=5";
  EXPECT_THAT(takeTold(), ElementsAre("QVTwitter - requestAccessToken onError: " + message, "failed " + message));
  EXPECT_FALSE(QVTwitter_v1->isLoggedIn());
  requestAnswer = "oauth_token_secret=S1";
  QVTwitter_v1->login({.skipRestore = true, .callback = hear()});
  advance(100);
  EXPECT_THAT(takeTold().back(), "failed Missing request token in oAuth request. Got: oauth_token_secret=***");
  app().http.fake = [](const HttpRequest&) { return HttpReply{.status = 503}; };
  QVTwitter_v1->login({.skipRestore = true, .callback = hear()});
  advance(100);
  EXPECT_THAT(takeTold().back(), "failed Network error getting Request Token. Status: 503, Content: nil");
  configure("QVTwitterConfig", QVTwitterConfig());
  begin();
  EXPECT_THROW(QVTwitter_v1->login(), Error);
}

TEST_F(QVTwitterV1Test, PostsWhatThePlayerAgreesTo) {
  logIn();
  takeTold();
  takeAsked();
  QVTwitter_v1->tweet("Hello & bye", hear());
  ASSERT_TRUE(app().native.alert());
  EXPECT_EQ(app().native.alert()->message, "The following message will be posted to ann's timeline:\nHello & bye");
  app().native.answerAlert(1);
  advance(100);
  EXPECT_THAT(takeTold(), ElementsAre("failed User refused Tweet."));
  EXPECT_THAT(takeAsked(), IsEmpty());

  const struct {
    const char* answer;
    std::vector<std::string> told;
  } kAnswers[] = {
      {R"({"id": 1})", {"done"}},
      {R"({"errors": [{"code": 999, "message": "odd"}, {"code": 187}]})",
       {"Twitter-Error: 999 -- odd", "failed You've already recently shared this message.!"}},
      {R"({"errors": [{"code": 999, "message": "odd"}]})", {"Twitter-Error: 999 -- odd", "failed "}},
      {"<html>", {"QVTwitter - send_request failed: <html>", "failed "}},
  };
  for (const auto& [answer, expected] : kAnswers) {
    postAnswer = answer;
    QVTwitter_v1->tweet("Hello & bye", hear());
    app().native.answerAlert(2);
    advance(100);
    EXPECT_THAT(takeAsked(), ElementsAre("/1.1/statuses/update.json status=Hello%20%26%20bye"));
    std::vector<std::string> all = takeTold();
    EXPECT_EQ(all.front(), "Twitter QV-Send Tweet");
    all.erase(all.begin());
    EXPECT_EQ(all, expected);
    const bool isExplained = app().native.alert() != nullptr;
    EXPECT_EQ(isExplained, expected.back().ends_with("!"));
    app().native.answerAlert(1);
    EXPECT_FALSE(app().native.isActivityIndicatorShown());
  }
}

TEST_F(QVTwitterV1Test, TheReturnAddressMayHaveAQuery) {
  configure("QVTwitterConfig",
            QVTwitterConfig{.key = "K", .secret = "HUSH", .webURL = "https://game.test/back?game=1", .apiHost = kApi});
  QVTwitter_v1->login({.skipRestore = true, .callback = hear()});
  answerPage("https://game.test/back?game=1&oauth_token=REQ&oauth_verifier=V");
  EXPECT_THAT(takeTold(), ElementsAre("done"));
}

}  // namespace
