#include "QVRating.h"

#include "QVBuildSettingsInfo.h"
#include "QVContentStack.h"
#include "Stored.h"

namespace {

struct RatingTest : Stored {
  RatingTest() { startVersion(8); }
  void startVersion(int version) {
    if (application) application->suspend();
    start("simulator");
    QVBuildSettingsInfo->versionCode = version;
    configure("QVRatingConfig", QVRatingConfig{.customEvents = {{"win", {2, 5}}}, .daysToPrompt = 3});
    QVRating.load();
  }
  static std::string log(const char* event, const Value& value = {}) {
    return QVRating->logEvent(event, value).value_or("");
  }
  void pass(double days) {
    app().suspend();
    advance(days * 24 * 3600 * 1000, 1e9);
    app().resume();
  }
};

TEST_F(RatingTest, AsksWhenTheConfigurationSaysSo) {
  EXPECT_EQ(log("win"), "");
  EXPECT_EQ(log("win"), "win");
  EXPECT_EQ(QVRating->contentStack->getAmountContents(), 1u);
  EXPECT_EQ(log("win"), "");
  EXPECT_EQ(log("win", 5), "win");
  pass(2.9);
  EXPECT_EQ(log("win", 6), "");
  pass(0.2);
  EXPECT_EQ(log("win", 6), "kEventDays");
  EXPECT_EQ(log("win", 6), "") << "the days begin anew";
}

TEST_F(RatingTest, ADecisionHoldsForItsVersion) {
  QVRating->cancelRate();
  EXPECT_EQ(log("win", 5), "");
  startVersion(8);
  EXPECT_EQ(log("win", 5), "");
  startVersion(9);
  EXPECT_EQ(log("win", 5), "win");
}

}  // namespace
