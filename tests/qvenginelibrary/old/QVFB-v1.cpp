#include "QVFB-v1.h"

#include <gmock/gmock.h>

#include "Http.h"
#include "Json.h"
#include "NativeInterface.h"
#include "QVRequire.h"
#include "SocialTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct QVFBv1Test : SocialTest {
  SocialCallback keep() {
    return [this](const SocialEvent& answer) { told.push_back(encodeJson(answer.response)); };
  }
};

TEST_F(QVFBv1Test, OpensASessionAndServesEverybodyInTurn) {
  QVRequire.load();
  const auto client = app().modules.require("QVFB-v1").as<Ref<SocialNetworkV1>>();
  ASSERT_TRUE(client);
  EXPECT_FALSE(QVFB.isLoaded());
  (*client)->logout(note("logout"));
  (*client)->getUserFriendsWithApp(keep());
  (*client)->getUserInfo(keep(), "a/b");
  network->session("login");
  EXPECT_TRUE((*client)->didLogin());
  network->session("other");
  network->answer({{"response", R"({"data": [{"id": 1, "installed": true}, {"id": 2}],
                                    "paging": {"next": "https://graph.test/me/friends?after=1"}})"}});
  network->answer({{"response", R"({"data": [{"id": 3, "installed": true}]})"}});
  network->answer({{"response", R"({"name": "Ann", "access_token": "0ther"})"}});
  EXPECT_THAT(network->takeTexts(),
              ElementsAre("login basic_info publish_stream user_likes friends_likes publish_actions", "logout",
                          "GET me/friends?fields=name,installed", "GET me/friends?after=1", "GET a%2Fb"));
  EXPECT_THAT(takeTold(), ElementsAre("logout done", R"([{"id":1,"installed":true},{"id":3,"installed":true}])",
                                      R"({"access_token":"0ther","name":"Ann"})"));
  const std::string printed = takePrinted();
  EXPECT_THAT(printed, HasSubstr("MAKING REQUEST OLD\t{"));
  EXPECT_THAT(printed, HasSubstr("FB LISTENER\t{"));
  EXPECT_THAT(printed, HasSubstr("FINISH currentRequest\t{"));
  EXPECT_THAT(printed, Not(testing::AnyOf(HasSubstr("0ther"), HasSubstr(network->kToken))));
}

TEST_F(QVFBv1Test, ASessionThatClosesForgetsWhoWaitsAndAnErrorTellsThem) {
  QVFB_v1->login(note("login"));
  QVFB_v1->likeObject("x", note("like"));
  network->session("loginCancelled");
  EXPECT_THAT(takeTold(), ElementsAre("login done"));
  EXPECT_FALSE(QVFB_v1->didLogin());

  QVFB_v1->login(note("login"));
  QVFB_v1->postToWall({{"message", "Hello"}});
  QVFB_v1->likeObject("x", note("like"));
  network->session("login");
  network->answer({{"isError", true}, {"response", "T0KEN has expired"}});
  ASSERT_TRUE(app().native.alert());
  EXPECT_EQ(app().native.alert()->title + app().native.alert()->message, "FB-Error*** has expired");
  app().native.answerAlert(1);
  EXPECT_THAT(takeTold(), ElementsAre("login done", "like failed"));
  EXPECT_FALSE(app().native.alert());  // that nothing was posted
  network->takeTexts();
  QVFB_v1->postToWall({{"message", "Hello"}});
  network->answer({{"response", "{}"}});
  EXPECT_THAT(network->takeTexts(), ElementsAre("POST me/feed"));
  EXPECT_EQ(app().native.alert()->message, "Message posted!");
}

TEST_F(QVFBv1Test, WhoAsksWhileASessionClosesIsServedInTurnByTheNext) {
  QVFB_v1->logout([] {
    for (const char* name : {"a", "b", "c"}) QVFB_v1->likeObject(name);
  });
  for (const char* phase : {"login", "logout", "login"}) network->session(phase);
  network->takeTexts();
  for (int i = 0; i < 2; ++i) network->answer({{"response", "{}"}});
  EXPECT_THAT(network->takeTexts(), ElementsAre("POST b/likes", "POST c/likes"));
}

TEST_F(QVFBv1Test, ScoresAndAchievementsArePostedForThePlayer) {
  std::vector<std::string> posts;
  std::string answer = "true";
  app().http.fake = [&](const HttpRequest& request) {
    posts.push_back(request.method + " " + request.url);
    return HttpReply{.status = 400, .response = answer};
  };
  QVFB_v1->setScore(12, [this] { told.push_back("score"); });
  network->session("login");
  network->answer({{"response", R"({"id": "5 5"})"}});
  advance(50);
  EXPECT_THAT(takeTold(), ElementsAre("score"));
  QVFB_v1->getUserInfo({}, "friend");
  network->answer({{"response", R"({"id": "6"})"}});
  const std::pair<const char*, bool> kAnswers[] = {
      {"true", true}, {R"({"error": {"code": 3501}})", true}, {R"({"error": {"code": 100}})", false}};
  for (const auto& [text, isExpected] : kAnswers) {
    answer = text;
    std::optional<bool> didComplete;
    QVFB_v1->completeAchievement("https://a.test/b?c=d%20e&f#g", [&](bool isComplete) { didComplete = isComplete; });
    advance(50);
    EXPECT_EQ(didComplete, isExpected) << text;
  }
  ASSERT_EQ(posts.size(), 4u);
  EXPECT_EQ(posts[0], "POST https://graph.test/5%205/scores?score=12&access_token=APP");
  EXPECT_EQ(posts[1],
            "POST https://graph.test/5%205/achievements?achievement=https://a.test/b?c=d%20e%26f%23g&access_token=APP");
  QVFB_v1->logout();
  network->session("logout");
  QVFB_v1->setScore(1);  // whose it is would have to be asked anew
  EXPECT_EQ(posts.size(), 4u);
}

}  // namespace
