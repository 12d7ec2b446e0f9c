#include "DummyQVFB.h"

#include <gmock/gmock.h>

#include "Json.h"
#include "NativeInterface.h"
#include "PlugIns.h"
#include "QVRegister.h"
#include "Stored.h"

namespace {

using testing::HasSubstr;

struct DummyQVFBTest : Stored {
  DummyQVFBTest() { start("simulator"); }

  SocialCallback note() {
    return [this](const SocialEvent& answer) { heard += answer.isError ? "failed " : "done "; };
  }
  DocumentCallback names() {
    return [this](const Value& users) {
      if (const Value& name = users["name"]; !name.isAbsent()) heard += name.get("").back();
      for (const Value& user : users.get(Record()).items()) heard += user["name"].get("").back();
    };
  }
  std::string takeHeard() {
    advance(1100, 50);
    return std::exchange(heard, {});
  }
  std::string heard;
};

TEST_F(DummyQVFBTest, ADeveloperPlaysOneOfThreeUsers) {
  QVFB->login({.callback = note()});
  EXPECT_EQ(app().native.alert()->message, "Who do you wish to login as?");
  app().native.answerAlert(1);
  EXPECT_EQ(takeHeard(), "failed ");
  QVFB->login({.callback = note()});
  app().native.answerAlert(3);
  EXPECT_EQ(takeHeard(), "done ");
  EXPECT_EQ(QVFB->userAuth.accessToken, "2222222222");

  start("simulator");
  EXPECT_TRUE(QVFB->isLoggedIn());
  EXPECT_EQ(app().native.alert(), nullptr);
  QVFB->getUserInfo({.callback = names()});
  QVFB->getUserFriendsWithApp({.callback = names()});
  EXPECT_EQ(takeHeard(), "213");
  takePrinted();
  QVFB->getScore({.callback = names()});
  EXPECT_THAT(takePrinted(), HasSubstr("doesn't know how to handle"));
  QVFB->logout(note());
  EXPECT_EQ(takeHeard(), "done ");
  EXPECT_FALSE(QVFB->didLogin());
}

TEST_F(DummyQVFBTest, ThePostIsMadeByAnAlert) {
  for (const int button : {1, 2, 0}) {
    QVFB->postToWall({.requestParams = {.name = "Game", .caption = "For %{device_name}", .description = "Text"},
                      .callback = note()});
    EXPECT_EQ(app().native.alert()->title, "For phones and tablets");
    app().native.answerAlert(button);
    EXPECT_EQ(takeHeard(), button == 1 ? "done " : "failed ");
  }
}

TEST_F(DummyQVFBTest, TheInstallIsToldOnceWhereThereIsAnApplication) {
  for (const char* application : {"", "77"}) {
    start("device");
    configure("QVFBConfig", QVFBConfig{.appId = application});
    std::string published;
    app().plugIns.add("facebook", {{"publishInstall", [&](std::string name) { published += name; }}});
    QVRegister->register_();
    EXPECT_EQ(published, "");
    advance(100);
    EXPECT_EQ(published, application);
  }
}

}  // namespace
