#include "QVFBService.h"

#include <gmock/gmock.h>

#include "FakeSocialNetwork.h"
#include "Http.h"
#include "Json.h"
#include "Stored.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct QVFBServiceTest : Stored {
  QVFBServiceTest() { begin(); }

  void begin() {
    service = {};
    start("device");
    network = FakeSocialNetwork::install();
    configure("QVFBConfig", QVFBConfig{.dontReconnectOnStart = true});
    service = make<QVFBService>();
    QVNotification->register_("kFacebookService", Callable([this](Value value, std::string key) {
                                heard.push_back(key + " " + (value.isAbsent() ? "-" : encodeJson(value)));
                              }));
  }
  void connect() {
    service->start();
    QVFB->login();
    network->logIn();
    network->logIn();
    heard.clear();
  }
  void receive(const std::string& requests) {
    service->fetchInboundRequests(true);
    network->answer({{"response", R"({"data": )" + requests + "}"}});
  }
  std::vector<std::string> takeHeard() { return std::exchange(heard, {}); }

  Ref<FakeSocialNetwork> network;
  Ref<QVFBService> service;
  std::vector<std::string> heard;
};

TEST_F(QVFBServiceTest, KnowsThePlayerAgainAfterARestart) {
  service->connect();
  EXPECT_THAT(network->takeTexts(), IsEmpty()) << "it was not started";
  service->start();
  takeHeard();
  service->connect();
  network->logIn();
  network->logIn();
  EXPECT_THAT(takeHeard(), ElementsAre("loggedIn true"));
  network->answer({{"response", R"({"id": "5", "name": "Ann"})"}});
  EXPECT_THAT(takeHeard(), ElementsAre(R"(userInfo {"id":"5","name":"Ann"})"));
  service->fetchUserFriendsList({"name"});
  network->answer({{"response", R"({"data": []})"}});
  EXPECT_THAT(takeHeard(), ElementsAre("friendsList {}"));
  service->fetchUserInfo();
  network->answer({{"isError", true}});
  service->fetchUserInfo();
  service->stop();
  takeHeard();
  network->answer({{"response", "{\"id\": 6}"}});
  EXPECT_THAT(takeHeard(), IsEmpty()) << "too late";

  begin();
  service->start();
  EXPECT_THAT(takeHeard(), ElementsAre("friendsList -", "inboundRequests -", "pictures -", "userInfo -",
                                       "friendsList {}", R"(userInfo {"id":"5","name":"Ann"})"));
  service->onFacebookLogout();
  EXPECT_EQ(takeHeard().back(), "loggedIn false");
  service->stop();
  service->start();
  EXPECT_TRUE(service->asyncData->getLocalData("userInfo").isAbsent());
}

TEST_F(QVFBServiceTest, StoresNoFriendsWithoutThePlayersLeave) {
  service->start();
  takeHeard();
  service->fetchUserFriendsList();
  network->session("loginCancelled");
  EXPECT_THAT(takeHeard(), IsEmpty());
}

TEST_F(QVFBServiceTest, WhoCancelsAnotherLoginHasLoggedOut) {
  connect();
  network->takeTexts();
  service->connect();
  network->session("loginCancelled");
  EXPECT_THAT(takeHeard(), ElementsAre("loggedIn false"));
  EXPECT_THAT(network->takeTexts(), ElementsAre("login public_profile")) << "he isn't asked again";
}

TEST_F(QVFBServiceTest, KeepsOneRequestOfThoseThatSayTheSame) {
  connect();
  receive(
      R"([{"id": "1", "from": {"id": "a"}, "data": "{\"x\": [1]}"}, {"id": "2", "from": {"id": "b"}, "data": "{\"x\": [1]}"},
              {"id": "3", "from": {"id": "a"}, "data": "{ \"x\":[1]}"}, {"id": "4", "from": {"id": "a"}, "data": "?"},
              {"id": "5", "from": {"id": "a"}, "data": "?"}, {"id": "6", "from": {"id": "a"}}])");
  const auto ids = [this] {
    std::string all;
    for (const Value& request : service->asyncData->getLocalData("inboundRequests").get(Record()).items()) {
      all += request["id"].get("");
    }
    return all;
  };
  EXPECT_EQ(ids(), "1245");
  takePrinted();
  network->takeTexts();
  network->answer({{"isError", true}});
  EXPECT_THAT(takePrinted(), testing::HasSubstr("Delete request ERROR"));
  network->answer({{"response", "true"}});
  EXPECT_THAT(network->takeTexts(), ElementsAre("POST 6?method=delete&access_token=T0KEN&"));
  service->deleteRequest(Record{{"id", "2"}});
  EXPECT_EQ(ids(), "145");
  service->deleteAllInboundRequests();
  EXPECT_EQ(ids(), "");
}

TEST_F(QVFBServiceTest, ForgetsPicturesWhoseFilesAreGone) {
  connect();
  app().http.fake = [](const HttpRequest&) { return HttpReply{.status = 200, .response = "picture"}; };
  service->fetchPicture({.userId = "7", .width = 20});
  network->answer({{"response", R"({"data": {"url": "https://p.test/face.jpg"}})"}});
  advance(50);
  const std::string stored =
      R"(pictures {"7":{"directory":"TemporaryDirectory","filename":"face.jpg","height":40,"width":20}})";
  EXPECT_THAT(takeHeard(), ElementsAre(stored));
  app().files.remove("face.jpg", Directory::kTemporary);
  service->broadcastCurrentState();
  EXPECT_THAT(takeHeard(), testing::Contains("pictures {}"));
}

TEST_F(QVFBServiceTest, WhoHearsOfItMayStopItAndNothingIsLost) {
  connect();
  service->asyncData->writeLocalDataAndSave("userInfo", Record{{"id", "5"}});
  receive(R"([{"id": "1", "data": "?"}])");
  QVNotification->register_("kFacebookService", Callable([this] { service->stop(); }));
  receive(R"([{"id": "1"}, {"id": "2", "data": "?"}])");
  EXPECT_FALSE(service->isActive());
  begin();
  service->start();
  EXPECT_EQ(service->asyncData->getLocalData("userInfo")["id"], Value("5"));
}

TEST_F(QVFBServiceTest, WhoHearsOfItMayLetGoOfIt) {
  for (const auto operation :
       {&QVFBService::stop, &QVFBService::onFacebookLogout, &QVFBService::broadcastCurrentState}) {
    begin();
    service->start();
    service->asyncData->writeLocalData("pictures", Record());
    QVNotification->register_("kFacebookService", Callable([this] { service = {}; }));
    ((*service).*operation)();
    EXPECT_FALSE(service);
  }
}

}  // namespace
