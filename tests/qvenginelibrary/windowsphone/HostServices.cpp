#include "HostServices.h"

#include "HostTest.h"
#include "NativeInterface.h"
#include "QVBuildSettingsInfo.h"
#include "QVNativeLocalNotifications.h"
#include "QVRate.h"
#include "QVShare.h"
#include "SocialPlatform.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct HostServicesTest : HostTest {};

TEST_F(HostServicesTest, TheSocialNetworkAnswersTheLastLogin) {
  serve("WP8-WPFacebookWrapper.login", true);
  serve("WP8-WPFacebookWrapper.request");
  SocialPlatform network;
  std::string heard;
  const auto logIn = [&](const std::string& listener) {
    network.login("app", [&heard, listener](SocialEvent& event) { heard += listener + event.phase + " "; },
                  {"friends"});
  };
  const auto answer = [] { report("WP8-WPFacebookWrapper.listener", {{"type", "session"}, {"phase", "login"}}); };
  logIn("1:");
  answer();
  logIn("2:");
  answer();
  EXPECT_EQ(heard, "1:login 2:login ");
  network.request("me", "GET", {{"fields", "name"}});
  EXPECT_EQ(asked.back(),
            R"(WP8-WPFacebookWrapper.request {"httpMethod":"GET","params":{"fields":"name"},"path":"me"})");
}

TEST_F(HostServicesTest, EachLoginFailsUntilTheHostHasTheSocialNetwork) {
  SocialPlatform network;
  std::string phase;
  const auto logIn = [&] { network.login("app", [&](SocialEvent& event) { phase = event.phase; }, {}); };
  logIn();
  advance(20);
  EXPECT_EQ(std::exchange(phase, ""), "loginFailed");
  serve("WP8-WPFacebookWrapper.login", true);
  logIn();
  advance(20);
  EXPECT_THAT(takeAsked(), testing::SizeIs(1));
  EXPECT_EQ(phase, "") << "the host answers in its time";
}

TEST_F(HostServicesTest, RemindersCarryTheNameOfTheGame) {
  serve("WP8-scheduleNotification", 7);
  serve("WP8-cancelNotification");
  QVBuildSettingsInfo->appName = "Wendrel";
  EXPECT_TRUE(QVNativeLocalNotifications->isAvailable());
  const Record options{{"alert", "Come back"}, {"badge", 1}, {"sound", "default"}};
  EXPECT_EQ(QVNativeLocalNotifications->scheduleNotification(604800, options), Value(7));
  QVNativeLocalNotifications->scheduleNotification(Record{{"year", 2030}}, options);
  QVNativeLocalNotifications->cancelNotification();
  EXPECT_THAT(
      takeAsked(),
      ElementsAre(
          R"(WP8-scheduleNotification {"alert":"Come back","secondsFromNow":604800,"title":"Wendrel"})",
          R"(WP8-scheduleNotification {"alert":"Come back","coordinatedUniversalTime":{"year":2030},"title":"Wendrel"})",
          "WP8-cancelNotification"));
  EXPECT_THROW(QVNativeLocalNotifications->scheduleNotification("soon", options), Error);
}

TEST_F(HostServicesTest, SharingAndRating) {
  app().native.hasFakeRatingPopup = true;
  EXPECT_FALSE(QVRate->rate()) << "nobody is there";
  serve("WP8-QVShare");
  serve("WP8-rateApp", true);
  EXPECT_TRUE(QVRate->rate());
  QVShare->share({.message = "Play", .url = "https://x.test"});
  QVShare->share({.message = "Play", .url = "https://x.test", .image = SharedImage{"board.png"}});
  advance(20);
  EXPECT_THAT(takeAsked(),
              ElementsAre("WP8-rateApp", R"(WP8-QVShare {"filename":"","message":"Play","url":"https://x.test"})",
                          R"(WP8-QVShare {"filename":"board.png","message":"Play","url":"https://x.test"})"));
}

}  // namespace
