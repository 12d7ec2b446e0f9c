#include "QVFB-v2.h"

#include <gmock/gmock.h>

#include "Json.h"
#include "QVRequire.h"
#include "QVSettings.h"
#include "SocialTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kBasic[] = R"({"basic_info": 1})";
constexpr char kAll[] = R"({"basic_info": 1, "publish_stream": 1, "publish_actions": 1, "user_friends": 1})";

struct QVFBv2Test : SocialTest {
  DocumentCallback keep() {
    return [this](const Value& given) { told.push_back(given.isAbsent() ? "nothing" : encodeJson(given)); };
  }
  void logIn(const char* permissions) {
    QVFB_v2->getPlatformInfo();
    network->logIn(permissions);
    network->answer({{"response", "{}"}});
    network->takeTexts();
  }
};

TEST_F(QVFBv2Test, StandsBesideTheCurrentOneAndAsksForMore) {
  QVRequire.load();
  ASSERT_TRUE(app().modules.require("QVFB-v2").as<Ref<SocialNetworkV2>>());
  EXPECT_FALSE(QVFB.isLoaded());
  QVFB_v2->login({.callback = note("login")});
  network->logIn(kBasic);
  network->logIn(kAll);
  EXPECT_THAT(
      network->takeTexts(),
      ElementsAre("login basic_info", "GET me/permissions",
                  "login basic_info user_likes friends_likes publish_stream publish_actions", "GET me/permissions"));
  EXPECT_THAT(takeTold(), ElementsAre("login done"));
  EXPECT_TRUE(QVFB_v2->didLogin());
  EXPECT_TRUE(QVSettings->read("kQVFBData").isAbsent());
}

TEST_F(QVFBv2Test, AsksForAPermissionUntilItIsGivenOrThePlayerCancels) {
  logIn(kBasic);
  QVFB_v2->postToWall({.requestParams = {{"name", "Game"}}, .callback = note("post")});
  for (int i = 0; i < 3; ++i) network->logIn(kBasic);
  EXPECT_EQ(network->takeTexts().size(), 7u);
  network->session("loginCancelled");
  EXPECT_THAT(takeTold(), ElementsAre("Facebook Post to Wall", "post failed"));

  logIn(kBasic);
  QVFB_v2->postToWall({.requestParams = {{"name", "Game"}}, .callback = note("post")});
  network->logIn(kAll);
  EXPECT_EQ(network->questions.back().text, "dialog feed");
  EXPECT_EQ(encodeJson(network->questions.back().params), R"({"name":"Game"})");
  network->answer({{"response", "fb://success"}});
  EXPECT_THAT(takeTold(), ElementsAre("Facebook Post to Wall", "post failed"));
}

TEST_F(QVFBv2Test, AnAnswerHasFiveMinutes) {
  logIn(kAll);
  QVFB_v2->showDialog({.callback = note("dialogue")});
  QVFB_v2->getScore({.callback = keep()});
  advance(299'000, 1000);
  EXPECT_THAT(takeTold(), ElementsAre("Facebook Show Dialog"));
  advance(2000, 1000);
  EXPECT_THAT(takeTold(), ElementsAre("dialogue failed"));
  network->answer({{"isError", true}, {"response", "T0KEN has expired"}});
  EXPECT_THAT(takeTold(), ElementsAre("FB-Error: *** has expired", "nothing"));
}

TEST_F(QVFBv2Test, TheNextRequestIsOnItsWayWhenACallbackIsCalled) {
  logIn(kAll);
  std::vector<std::string> asked;
  QVFB_v2->getScore({.callback = [&] {
    asked = network->takeTexts();
    QVFB_v2->getUserInfo({});
  }});
  QVFB_v2->getReceivedRequests({});
  network->answer({{"response", "{}"}});
  EXPECT_THAT(asked, ElementsAre("GET me/scores", "GET me/apprequests"));
  network->answer({{"response", "{}"}});
  EXPECT_THAT(network->takeTexts(), ElementsAre("GET me"));
}

TEST_F(QVFBv2Test, OneLoginServesAllWhoWaitedForItInTheirOrder) {
  QVFB_v2->getReceivedRequests({});
  QVFB_v2->getUserInfo({});
  QVFB_v2->getUserInfo({.userId = "ann"});
  network->logIn(kBasic);
  for (int i = 0; i < 3; ++i) network->answer({{"response", "{}"}});
  EXPECT_THAT(network->takeTexts(),
              ElementsAre("login basic_info", "GET me/permissions", "GET me/apprequests", "GET me", "GET ann"));
}

TEST_F(QVFBv2Test, FollowsSessionsThatCloseByThemselves) {
  logIn(kAll);
  QVFB_v2->getScore({.callback = keep()});
  QVFB_v2->postToWall({.callback = note("post")});
  takeTold();
  network->tellsNumbers = false;  // it answers no request
  network->answer(0, {{"phase", "logout"}});
  EXPECT_THAT(takeTold(), ElementsAre("post failed", "nothing"));
  EXPECT_FALSE(QVFB_v2->isLoggedIn() || QVFB_v2->didLogin());
}

TEST_F(QVFBv2Test, OperationsAskInTheirOwnWay) {
  logIn(kAll);
  QVFB_v2->getUserFriendsWithApp({.callback = keep()});
  network->answer({{"response", R"({"data": [{"id": 1, "installed": true}, {"id": 2}]})"}});
  QVFB_v2->getUserInfo({.callback = keep()});
  EXPECT_TRUE(network->questions.back().params.isEmpty());
  network->answer({{"response", R"({"name": "Ann"})"}});
  QVFB_v2->setScore({.score = 12, .callback = [] { throw Error("broken"); }});
  network->answer({{"response", "true"}});
  EXPECT_EQ(takePrinted(), "Failed on request callback: broken\n");
  QVFB_v2->deleteRequest(Record(), keep());
  QVFB_v2->showRequestDialog({}, keep());
  network->answer({{"response", "sent"}});
  EXPECT_THAT(network->takeTexts(), ElementsAre("GET me/friends?fields=installed,name&access_token=T0KEN&", "GET me",
                                                "POST me/scores?score=12&access_token=T0KEN&", "dialog apprequests"));
  EXPECT_THAT(takeTold(), ElementsAre(R"([{"id":1,"installed":true}])", R"({"name":"Ann"})", "nothing",
                                      "Facebook App Request", "\"sent\""));
}

}  // namespace
