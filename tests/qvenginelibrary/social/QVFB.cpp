#include "QVFB.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "Http.h"
#include "Json.h"
#include "NativeInterface.h"
#include "QVSettings.h"
#include "Random.h"
#include "Screen.h"
#include "SocialTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct QVFBTest : SocialTest {
  void ask(const std::string& name) { QVFB->makeRequest({.path = name, .callback = note(name)}); }
};

const Record kEmptyAnswer{{"response", "{}"}};
const QVFBConfig::Post kPost{.name = "Game", .caption = "For %{device_name}", .description = "On %{store_name}"};

// --- sessions and the queue ----------------------------------------------------------------------------------------

TEST_F(QVFBTest, LogsInBeforeTheFirstRequestAndServesTheOthersInTurn) {
  for (const char* name : {"a", "b", "c"}) ask(name);
  EXPECT_THAT(network->takeTexts(), ElementsAre("login public_profile"));
  network->logIn();
  EXPECT_TRUE(QVFB->isLoggedIn() && QVFB->didLogin());
  for (int i = 0; i < 3; ++i) network->answer(kEmptyAnswer);
  EXPECT_THAT(network->takeTexts(), ElementsAre("GET me/permissions", "GET a", "GET b", "GET c"));
  EXPECT_THAT(takeTold(), ElementsAre("a done", "b done", "c done"));

  begin();  // and again at the next start
  QVFB.load();
  EXPECT_THAT(network->takeTexts(), ElementsAre("login public_profile"));
  begin({.dontReconnectOnStart = true});
  QVFB.load();
  EXPECT_THAT(network->takeTexts(), IsEmpty());
}

TEST_F(QVFBTest, ALoginThatFailsFailsAllWhoWait) {
  ask("first");
  QVFB->makeRequest({.path = "b", .analytics = "Label", .callback = note("b")});
  QVFB->makeRequest({.path = "c", .callback = [&](const SocialEvent&) { ask("meanwhile"); }});
  network->session("loginCancelled");
  EXPECT_THAT(takeTold(), ElementsAre("FB-Error (Login): loginCancelled", "FB-Request Failed (Login Failure): Label",
                                      "b failed", "first failed"));
  EXPECT_FALSE(QVFB->didLogin());
  EXPECT_THAT(network->takeTexts(), ElementsAre("login public_profile", "login public_profile"));
  network->logIn();
  network->answer(kEmptyAnswer);
  EXPECT_THAT(takeTold(), ElementsAre("meanwhile done"));
}

TEST_F(QVFBTest, AsksOnceForMissingPermissions) {
  ask("a");
  network->session("login");
  network->answer({{"response", R"({"data": [{"permission": "publish_actions", "status": "declined"}]})"}});
  network->answer(kEmptyAnswer);
  network->takeTexts();
  QVFB->postPhotoToUserAlbum({.callback = note("photo")});
  network->session("login");
  network->answer({{"response", "{}"}});
  EXPECT_THAT(network->takeTexts(),
              ElementsAre("login public_profile publish_actions", "GET me/permissions", "POST me/photos"));
  network->answer(kEmptyAnswer);
  EXPECT_THAT(takeTold(), ElementsAre("a done", "Facebook QV-Post Photo to Album", "photo done"));
}

TEST_F(QVFBTest, AnAnswerThatDoesNotComeIsAFailureAndALateOneCountsForNobody) {
  for (const bool tellsNumbers : {true, false}) {
    begin({.appId = "77", .dontReconnectOnStart = true});
    network->tellsNumbers = tellsNumbers;
    ask("a");
    ask("b");
    network->logIn();
    const std::size_t first = network->questions.size() - 1;
    advance(29900, 50);
    EXPECT_THAT(takeTold(), IsEmpty());
    advance(200, 50);
    EXPECT_THAT(takeTold(), ElementsAre("a failed"));
    network->answer(first, kEmptyAnswer);
    // Without a number, nobody can tell whose answer it is.
    if (tellsNumbers) {
      EXPECT_THAT(takeTold(), IsEmpty());
      network->answer(kEmptyAnswer);
    }
    EXPECT_THAT(takeTold(), ElementsAre("b done"));
  }
  begin({.appId = "77", .dontReconnectOnStart = true});
  ask("a");
  ask("b");
  advance(30100, 50);  // the first one's login
  EXPECT_THAT(takeTold(), ElementsAre("a failed"));
  network->logIn();
  network->answer(kEmptyAnswer);
  EXPECT_THAT(takeTold(), ElementsAre("b done"));
}

TEST_F(QVFBTest, ErrorsAreCountedWithoutTokensAndStopNothing) {
  QVFB->makeRequest({.path = "a", .callback = [] { throw Error("broken"); }});
  ask("b");
  network->logIn();
  network->answer(kEmptyAnswer);
  network->answer({{"isError", true}, {"response", "T0KEN has expired: ?access_token=0ther&x"}});
  EXPECT_THAT(takeTold(), ElementsAre("FB-Error (Unk): *** has expired: ?access_token=***&x", "b failed"));
  EXPECT_EQ(maskTokens(R"({"access_token": "abc", "id": 5})"), R"({"access_token": "***", "id": 5})");
  EXPECT_EQ(maskTokens("no access_token was given"), "no access_token was given");
}

TEST_F(QVFBTest, WithoutANetworkEveryLoginFails) {
  app().plugIns.add(SocialPlatform::kPlugIn, {});
  QVFB->postToWall({.requestParams = kPost, .callback = note("post")});
  advance(50);
  EXPECT_THAT(takeTold(), ElementsAre("FB-Error (Login): loginFailed",
                                      "FB-Request Failed (Login Failure): QV-Post to Wall", "post failed"));
}

TEST_F(QVFBTest, EveryCallbackComesOnceWhateverTheNetworkDoes) {
  for (const bool tellsNumbers : {true, false}) {
    begin();
    network->tellsNumbers = tellsNumbers;
    std::vector<int> calls;
    const auto count = [&] {
      calls.push_back(0);
      return [&, call = calls.size() - 1] { ++calls[call]; };
    };
    const std::function<void()> kAsked[] = {
        [&] { QVFB->postToWall({.requestParams = kPost, .callback = count()}); },
        [&] { QVFB->getUserFriends({.callback = count()}); },
        [&] { QVFB->deleteScore({.callback = count()}); },
        [&] { QVFB->showMessageDialog({.callback = count()}); },
        [&] { QVFB->login({.blockInterface = true, .callback = count()}); },
        [&] { QVFB->logout(count()); },
    };
    const Record kAnswers[] = {{{"phase", "login"}, {"token", "T"}},
                               {{"phase", "login"}, {"token", "T"}},
                               {{"phase", "logout"}},
                               {{"phase", "loginCancelled"}},
                               {{"isError", true}},
                               {{"response", "success?post_id"}},
                               {{"response", "nonsense"}},
                               {{"response", R"({"data": [{"permission": "public_profile", "status": "granted"},
                                                          {"permission": "user_friends", "status": "granted"}]})"}}};
    const auto any = [](std::size_t size) {
      return static_cast<std::size_t>(app().random.whole(0, static_cast<std::int64_t>(size) - 1));
    };
    app().random.fix(5);
    for (int i = 0; i < 1000; ++i) {
      const std::size_t choice = any(20);
      const std::size_t questions = network->questions.size();
      if (choice < 4) kAsked[any(std::size(kAsked))]();
      if (choice == 4) advance(31000, 31000);
      if (choice > 4 && questions > 0)
        network->answer(questions - 1 - any(std::min<std::size_t>(questions, 2)), kAnswers[any(std::size(kAnswers))]);
    }
    for (int i = 0; i < 2000 && std::ranges::count(calls, 0) > 0; ++i) {  // the player closes what is still open
      advance(31000, 31000);
      network->answer({{"response", ""}});
    }
    EXPECT_GT(calls.size(), 150u);
    EXPECT_THAT(calls, testing::Each(1));
    EXPECT_FALSE(app().native.isActivityIndicatorShown());
    EXPECT_THAT(takePrinted(), Not(HasSubstr("error")));
  }
}

// --- dialogues -----------------------------------------------------------------------------------------------------

TEST_F(QVFBTest, PostsAreMadeOrNot) {
  const struct {
    Record answer;
    std::vector<std::string> told;
  } kOutcomes[] = {
      {{{"response", R"(fb://success?post_id=1)"}}, {"Facebook QV-Post to Wall", "post done"}},
      {{{"response", "fb://success"}}, {"post failed"}},
      {{{"isError", true}, {"response", "down"}}, {"FB-Error (QV-Post to Wall): down", "post failed"}},
  };
  QVFB->login();
  network->logIn();
  network->session("login");
  network->answer({{"response", R"({"data": [{"permission": "public_profile", "status": "granted"}]})"}});
  for (const auto& [answer, expected] : kOutcomes) {
    QVFB->postToWall({.requestParams = kPost, .callback = note("post")});
    EXPECT_EQ(network->questions.back().text, "dialog feed");
    EXPECT_EQ(encodeJson(network->questions.back().params),
              R"({"caption":"For phones and tablets","description":"On your app store","name":"Game"})");
    EXPECT_TRUE(app().native.isActivityIndicatorShown());
    network->answer(answer);
    network->answer(answer);  // it was counted already
    EXPECT_EQ(takeTold(), expected);
    EXPECT_FALSE(app().native.isActivityIndicatorShown());
  }
}

TEST_F(QVFBTest, APostNeedsItsThreeTexts) {
  for (const auto text : {&QVFBConfig::Post::name, &QVFBConfig::Post::caption, &QVFBConfig::Post::description}) {
    QVFBConfig::Post post = kPost;
    (post.*text).clear();
    EXPECT_THROW(QVFB->postToWall({.requestParams = post}), Error);
  }
}

TEST_F(QVFBTest, ADialogueWaitsForThePlayer) {
  ask("a");
  network->logIn();
  network->answer(kEmptyAnswer);
  takeTold();
  QVFB->postToWall({.requestParams = kPost, .callback = note("post")});
  ask("b");
  advance(600'000, 1000);
  EXPECT_THAT(takeTold(), IsEmpty());
  EXPECT_TRUE(app().native.isActivityIndicatorShown());
  network->answer({{"response", "success?post_id"}});
  network->answer(kEmptyAnswer);
  EXPECT_THAT(takeTold(), ElementsAre("Facebook QV-Post to Wall", "post done", "b done"));
  EXPECT_FALSE(app().native.isActivityIndicatorShown());
}

TEST_F(QVFBTest, InvitationsTellWhyTheyFailed) {
  const std::pair<const char*, const char*> kAnswers[] = {{"?error_code=4201&x", "4201 User cancelled the Dialog flow"},
                                                          {"?error_code=12", "12 See error code"},
                                                          {"nothing", " Unknown error"},
                                                          {"success", ""}};
  QVFB->login();
  network->logIn();
  network->logIn();
  for (const auto& [answer, expected] : kAnswers) {
    std::string reason;
    QVFB->showInviteFriendsWithoutAppDialog({{"message", "Come"}}, [&](const SocialEvent& event) {
      EXPECT_EQ(event.isError, event.error.has_value());
      if (event.error) reason = event.error->code + " " + event.error->message;
    });
    EXPECT_EQ(encodeJson(network->questions.back().params),
              R"({"app_id":"77","filters":"app_non_users","message":"Come"})");
    network->answer({{"response", answer}});
    EXPECT_EQ(reason, expected);
  }
}

// --- people and scores ---------------------------------------------------------------------------------------------

struct LoggedIn : QVFBTest {
  LoggedIn() {
    QVFB->login();
    network->logIn();
    network->logIn();
    network->takeTexts();
  }
  DocumentCallback keep() {
    return [this](const Value& given) { heard = given.isAbsent() ? "nothing" : encodeJson(given); };
  }
  std::string heard;
};

TEST_F(LoggedIn, FriendsComeFromAllPagesOfTheGraph) {
  QVFB->getUserFriends(
      {.userId = "a/b", .fields = {"x&y", "name"}, .filters = {{"installed", true}}, .callback = keep()});
  network->answer({{"response", R"({"data": [{"id": 1, "installed": true}, {"id": 2}],
                                    "paging": {"next": "https://graph.test/v2.3/me/friends?after=1"}})"}});
  network->answer({{"response", R"({"data": [{"id": 3, "installed": true}],
                                    "paging": {"next": "https://graph.test.elsewhere/me/friends"}})"}});
  EXPECT_THAT(network->takeTexts(),
              ElementsAre("GET a%2Fb/friends?fields=name,x%26y&access_token=T0KEN&", "GET me/friends?after=1&"));
  EXPECT_EQ(heard, R"([{"id":1,"installed":true},{"id":3,"installed":true}])");
  QVFB->getUserFriendsWithoutApp({.callback = keep()});
  EXPECT_THAT(network->takeTexts(), ElementsAre("GET me/invitable_friends?access_token=T0KEN&"));
  network->answer({{"isError", true}});
  EXPECT_EQ(heard, "nothing");
}

TEST_F(QVFBTest, FriendsAreToldOnlyWithThePlayersLeave) {
  std::string heard;
  QVFB->getUserFriends({.callback = [&](const Value& friends) { heard = encodeJson(friends); }});
  network->session("loginCancelled");
  EXPECT_EQ(heard, R"({"isError":true})");
}

TEST_F(LoggedIn, OperationsAskForWhatTheyNeed) {
  QVFB->getUserInfo({.callback = keep()});
  network->answer({{"response", R"({"name": "Ann"})"}});
  EXPECT_EQ(heard, R"({"name":"Ann"})");
  QVFB->setScore({.score = 12, .callback = note("score")});
  network->answer({{"response", "true"}});
  QVFB->deleteScore({.callback = note("score")});
  network->answer({{"response", "true"}});
  QVFB->getReceivedRequests({.fields = {"from", "data"}, .callback = keep()});
  network->answer({{"response", R"({"data": []})"}});
  EXPECT_EQ(heard, "{}");
  QVFB->deleteRequest(Record{{"id", "5?x"}}, keep());
  network->answer({{"response", "true"}});
  EXPECT_EQ(heard, "\"true\"");
  QVFB->deleteRequest(Record(), keep());
  EXPECT_EQ(heard, "nothing");
  EXPECT_THAT(network->takeTexts(),
              ElementsAre("GET me", "POST me/scores?score=12&access_token=T0KEN&",
                          "POST me/scores?method=delete&access_token=T0KEN&", "GET me/apprequests?fields=data,from",
                          "POST 5%3Fx?method=delete&access_token=T0KEN&"));
}

TEST_F(LoggedIn, TheNextPlayerActsInHisOwnName) {
  QVFB->logout();
  network->session("logout");
  QVFB->deleteScore({});
  for (int i = 0; i < 2; ++i) {
    network->answer({{"phase", "login"}, {"token", "B0B"}});
    network->answer({{"response", R"({"data": [{"permission": "public_profile", "status": "granted"},
                                               {"permission": "publish_actions", "status": "granted"}]})"}});
  }
  EXPECT_EQ(network->questions.back().text, "POST me/scores?method=delete&access_token=B0B&");
}

TEST_F(QVFBTest, ScoresArePostedOnlyWithThePlayersLeave) {
  QVFB->setScore({.score = 1, .callback = note("score")});
  EXPECT_THAT(network->takeTexts(), IsEmpty());
  QVFB->setEnableScoreSync(true, [&](bool isOn) { told.push_back(isOn ? "on" : "off"); });
  network->session("loginCancelled");
  EXPECT_THAT(takeTold(), ElementsAre("FB-Error (Login): loginCancelled", "off"));
  QVFB->setEnableScoreSync(true, [&](bool isOn) { told.push_back(isOn ? "on" : "off"); });
  network->logIn();
  network->logIn();
  EXPECT_THAT(takeTold(), ElementsAre("on"));
  QVFB->setEnableScoreSync(false);
  EXPECT_FALSE(QVFB->getEnableScoreSync());
}

// --- pictures ------------------------------------------------------------------------------------------------------

TEST_F(LoggedIn, PicturesOfTwoPlayersNeverShareAFile) {
  std::vector<std::string> downloads;
  app().http.fake = [&](const HttpRequest& request) {
    downloads.push_back(request.url);
    return HttpReply{.status = request.url.ends_with("missing") ? 404 : 200, .response = request.url};
  };
  const auto users =
      Record::list({Record{{"id", "ann"}}, Record{{"id", "bob"}}, Record{{"id", "cat"}}, Record{{"id", "dan"}}});
  const char* kAddresses[] = {"https://p.test/1/face.jpg", "https://p.test/2/face.jpg?x", "https://p.test/..",
                              "https://p.test/missing"};
  std::vector<UserPicture> pictures;
  const auto list = [&] {
    QVFB->getUserListPictures({.userList = users,
                               .requestParams = {{"width", 40}, {"height", 40}},
                               .callback = [&](const std::vector<UserPicture>& given) { pictures = given; }});
  };
  list();
  const int pixels = static_cast<int>(std::round(40 / app().screen.unitsPerPixelX));
  for (const char* address : kAddresses) {
    EXPECT_THAT(network->questions.back().text, HasSubstr("/picture?redirect=false&height=" + std::to_string(pixels)));
    network->answer({{"response", encodeJson(Record{{"data", Record{{"url", address}}}})}});
    advance(100);
  }
  ASSERT_EQ(pictures.size(), 4u);
  for (std::size_t i = 0; i < 3; ++i) {
    ASSERT_TRUE(pictures[i].picture);
    EXPECT_EQ(app().files.read(pictures[i].picture->filename, Directory::kTemporary), kAddresses[i]);
  }
  EXPECT_FALSE(pictures[3].picture);

  network->takeTexts();
  for (const bool areFilesLost : {false, true}) {
    downloads.clear();
    for (std::size_t i = 0; i < 2 && areFilesLost; ++i) {
      app().files.remove(pictures[i].picture->filename, Directory::kTemporary);
    }
    list();
    advance(200);
    const std::vector<std::string> failed = {kAddresses[3]}, lost = {kAddresses[0], kAddresses[1], kAddresses[3]};
    EXPECT_EQ(downloads, areFilesLost ? lost : failed);
    EXPECT_NE(pictures[0].picture->filename, pictures[1].picture->filename);
  }
  EXPECT_THAT(network->takeTexts(), IsEmpty());
}

// --- the maker's page ----------------------------------------------------------------------------------------------

TEST_F(QVFBTest, TheMakersPageOpensInTheNetworksAppOrInTheBrowser) {
  const struct {
    const char* machine;
    bool hasApp;
    std::vector<std::string> opened;
  } kCases[] = {{"android", true, {"fb://page/42"}},
                {"iphone", false, {"fb://profile/42", "https://n.test/maker"}},
                {"windowsphone", true, {"https://n.test/maker"}}};
  for (const auto& [machine, hasApp, expected] : kCases) {
    ApplicationSettings settings = testSettings();
    settings.facts = SystemFacts::ofMachine(machine);
    restart(settings);
    addLibraryModules();
    configure("QVFBConfig", QVFBConfig{.makersPageId = "42", .makersPage = "https://n.test/maker"});
    std::vector<std::string> opened;
    app().native.fakeOpenUrl = [&, mayOpen = hasApp](const std::string& url) {
      opened.push_back(url);
      return mayOpen;
    };
    QVFB->openQarvelFBPage();
    EXPECT_EQ(opened, expected) << machine;
  }
}

}  // namespace
