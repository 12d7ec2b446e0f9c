#include "QVShare.h"

#include <gmock/gmock.h>

#include "FakeSocialNetwork.h"
#include "Json.h"
#include "NativeInterface.h"
#include "QVTwitter.h"
#include "Stored.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// A phone whose windows for sharing write down what they show.
struct QVShareTest : Stored {
  void restartAs(const char* machine, bool hasPopups = true) {
    ApplicationSettings settings = testSettings();
    settings.facts = SystemFacts::ofMachine(machine);
    restart(settings);
    addLibraryModules();
    configure("QVShareConfig", QVShareConfig{.homePage = "https://maker.test", .microblog = "https://blog.test"});
    app().native.fakeOpenUrl = [this](const std::string& url) { return shown.push_back(url), true; };
    if (!hasPopups) return;
    const auto show = [this](Record content) {
      listener = content["listener"].as<Callable>();
      content.set("listener", nullptr);
      shown.push_back(encodeJson(content));
    };
    app().plugIns.add(NativeSharing::kPlugIn, {{"showShareSheet", show}, {"showSocialPopup", show}});
  }
  std::string share(const ShareParams& params) {
    QVShare->share(params);
    advance(50);
    return shown.empty() ? "" : std::exchange(shown, {}).front();
  }

  std::vector<std::string> shown;
  std::optional<Callable> listener;
};

TEST_F(QVShareTest, OpensTheWindowOfThePhone) {
  const ShareParams message{.message = "Play on %{store_name}", .hashtags = {"a", "b"}};
  restartAs("iphone");
  EXPECT_EQ(share(message),
            R"({"items":[{"type":"string","value":"Play on your app store #a #b"},)"
            R"({"type":"url","value":"https://maker.test"}],"permittedArrowDirections":["up","down"]})");
  restartAs("android");
  EXPECT_THAT(share(message), HasSubstr(R"("message":"Play on your app store #a #b")"));
  takePrinted();
  share({.url = "https://x.test"});
  EXPECT_THAT(takePrinted(), HasSubstr("[ERROR - QVShare] Configure 'message' or 'image' on 'QVShare params'."));
  EXPECT_EQ(share({.image = SharedImage{}}), "");
  EXPECT_THAT(takePrinted(), HasSubstr("[ERROR - QVShare] Image table must have fields 'filename' and 'baseDir'."));
}

TEST_F(QVShareTest, PostsOnTheNetworkWhereThereIsNoWindow) {
  restartAs("android", false);
  const auto network = make<FakeNetwork>();
  QVFB.bind(network);
  takePrinted();
  share({.message = "Hello"});
  EXPECT_THAT(takePrinted(), HasSubstr("Error :: QVShare :: postToWall is missing field 'caption'"));
  share({.message = "Hello", .caption = "Caption", .appName = "Game"});
  share({.message = "Hello", .image = SharedImage{"a.png"}});
  ASSERT_EQ(network->requests.size(), 2u);
  EXPECT_EQ(encodeJson(network->requests[0].params),
            R"({"caption":"Caption","description":"Hello","link":"https://maker.test","name":"Game"})");
  EXPECT_EQ(network->requests[1].path, "me/photos");
  for (const bool isDone : {true, false}) {
    network->answer(0, isDone);
    EXPECT_EQ(app().native.alert()->message, isDone ? "Facebook shared sucessfully." : "Error sharing on Facebook");
    app().native.answerAlert(1);
  }
}

TEST_F(QVShareTest, TweetsInAWindowOrOnAPage) {
  std::string results;
  const Callback<const TweetResult&> note = [&](const TweetResult& result) {
    results += result.isError ? "failed" : result.traceable ? "sent" : "?";
  };
  restartAs("android");
  EXPECT_FALSE(QVTwitter->canTraceTweet());
  QVTwitter->tweet({.message = "a b", .callback = note});
  QVTwitter->tweet({.url = "https://x", .hashtags = {"c&d", "e"}, .callback = note});
  QVTwitter->tweet({});
  EXPECT_THAT(std::exchange(shown, {}),
              ElementsAre("https://blog.test/intent/tweet?text=a%20b",
                          "https://blog.test/intent/tweet?url=https%3A%2F%2Fx&hashtags=c%26d,e",
                          "https://blog.test/intent/tweet"));
  EXPECT_EQ(std::exchange(results, {}), "??");
  restartAs("ipad");
  EXPECT_TRUE(QVTwitter->canTraceTweet());
  for (const char* action : {"sent", "cancelled"}) {
    QVTwitter->tweet({.message = "a", .callback = note});
    (*listener)(Record{{"action", action}});
  }
  EXPECT_EQ(results, "sentfailed");
}

}  // namespace
