#include "QVPush.h"

#include "Http.h"
#include "NativeInterface.h"
#include "Stored.h"

namespace {

struct QVPushTest : Stored {
  QVPushTest() {
    addLibraryModules();
    app().native.fakeOpenUrl = [this](const std::string& url) { return opened = url, true; };
  }
  void start() {
    configure("QVPushConfig", QVPushConfig{.appKey = "key",
                                           .appSecret = "secret",
                                           .service = "https://push.test",
                                           .linkBaseURL = "https://link.test/"});
    QVPush.load();
  }
  /// What the message opens.
  std::string receive(const std::string& message, const std::string& state = "inactive") {
    opened.clear();
    NotificationEvent event("remote");
    event.alert = message;
    event.applicationState = state;
    app().events.dispatch(event);
    advance(20);
    return opened;
  }
  std::string opened;
};

TEST_F(QVPushTest, LinksInMessages) {
  start();
  const struct {
    const char *message, *link;
  } kCases[] = {
      {"Try Rado Dida now.", "https://link.test/try-rado-dida-now"},
      {"See http://a.test/b?c=1 and try this", "http://a.test/b?c=1"},
      {"See https://a.test", ""},
      {"country roads", "https://link.test/try-roads"},
      {"http:// is no address", ""},
      {"Just try.", ""},
  };
  for (const auto& [message, link] : kCases) EXPECT_EQ(receive(message), link) << message;
  EXPECT_NE(receive("try " + std::string(1'000'000, 'x')), "") << "long ones do no harm";
}

TEST_F(QVPushTest, WhoeverIsPlayingIsAskedFirst) {
  start();
  for (const int button : {1, 2}) {
    EXPECT_EQ(receive("try it", "active"), "");
    ASSERT_TRUE(app().native.alert());
    EXPECT_EQ(app().native.alert()->title, "Push Alert");
    app().native.answerAlert(button);
    advance(20);
    EXPECT_EQ(opened, button == 2 ? "https://link.test/try-it" : "");
  }
}

TEST_F(QVPushTest, TheDeviceIsMadeKnown) {
  HttpRequest sent;
  app().http.fake = [&](const HttpRequest& request) { return sent = request, std::nullopt; };
  start();
  NotificationEvent event("remoteRegistration");
  event.token = "a/b c";
  app().events.dispatch(event);
  advance(20);
  EXPECT_EQ(sent.method, "PUT");
  EXPECT_EQ(sent.url, "https://push.test/api/device_tokens/a%2Fb%20c");
  EXPECT_EQ(sent.headers["Authorization"], "Basic a2V5OnNlY3JldA==");
  EXPECT_EQ(takePrinted(), "");
}

TEST_F(QVPushTest, WithoutAnAccountThereIsNone) { EXPECT_THROW(QVPush.load(), Error); }

}  // namespace
