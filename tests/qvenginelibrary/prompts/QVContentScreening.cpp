#include "QVContentScreening.h"

#include "ContentTest.h"
#include "FakeTags.h"
#include "Json.h"
#include "NativeInterface.h"
#include "QVContentFeedbackStylesheet.h"
#include "QVContentRating.h"
#include "QVInteractionManager.h"
#include "QVRatingConfig.h"
#include "QVServiceHooks.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

/// Somebody who is asked how the game is, and perhaps whether to rate it.
struct PromptTest : ContentTest {
  PromptTest() {
    configure("QVRatingConfig", QVRatingConfig{.message = "Please rate it!",
                                               .rateButton = "Now",
                                               .rateLaterButton = "Not now",
                                               .rateCancelButton = "Never"});
    QVServiceHooks->sendEventHit.replace([this](const EventHit& hit) {
      told.push_back(hit.action + " " + *hit.label + (hit.value ? " " + numberText(*hit.value) : ""));
    });
    for (const char* answer : {"acceptedFeedback", "cancelFeedback", "refusedFeedback", "acceptedRating",
                               "delayedRating", "refusedRating"}) {
      QVInteractionManager->notificationCenter->register_(
          Signal(std::string(answer)), Callable([this, answer](Arguments) { told.emplace_back(answer); }));
    }
  }
  template <class T>
  void open() {
    stack->pushContentAndStart<T>();
    advance(kAppearTime);
  }
  /// The maker says something from afar.
  static void say(const std::string& tag, const std::string& document) {
    QVGTM.bind(make<FakeTags>(Record{{tag, *decodeJson(document)}}));
  }
  void openWith(const std::string& tag, const std::string& document, const Value& params = {}) {
    say(tag, document);
    stack->pushContentAndStart("qvenginelibrary.QVContents.QVContentFeedback.QVContentFeedback", params);
    advance(kAppearTime);
  }
  static Point star(int number, int count = 5) { return {160 + 40 * (number - (count + 1) / 2.0), 225}; }

  /// What has been told since the last call, once all has come and gone.
  std::vector<std::string> settle() {
    advance(2 * kAppearTime);
    return std::exchange(told, {});
  }
  std::vector<std::string> told;
};

TEST_F(PromptTest, StarsFollowTheFinger) {
  open<QVContentScreening>();
  tap("btVoteDisabled");
  app().touches.feed(TouchPhase::kBegan, star(1));
  for (const int number : {3, 5, 2}) app().touches.feed(TouchPhase::kMoved, star(number));
  app().touches.feed(TouchPhase::kEnded, star(2));
  EXPECT_TRUE(isShown("It's okay"));
  tap("btVote");
  EXPECT_THAT(settle(), ElementsAre("acceptedFeedback", "Feedback Confirm 2"));
  EXPECT_TRUE(stack->isEmpty());
  ASSERT_NE(app().native.alert(), nullptr);
  EXPECT_EQ(app().native.alert()->title, "Thank you!");
  app().native.answerAlert(0);
  EXPECT_THAT(settle(), ElementsAre("refusedFeedback"));
}

TEST_F(PromptTest, ADescribedVoteHasItsOwnTextsStarsAndStyleSheet) {
  ContentStylesheet golden = *QVContentFeedbackStylesheet;
  golden.images["StarOff"] = golden.images["StarOn"];
  app().modules.bind("aGame.Golden", golden);
  stack->pushContentAndStart("qvenginelibrary.QVContents.QVContentFeedback.QVContentFeedback", *decodeJson(R"({
      "title": "Well?", "stylesheet": "aGame.Golden", "stars": [
          {"label": "So so", "action": {"config": "qvenginelibrary.QVFeedbackDialogue", "params": {"title": "Oh"}}},
          {"label": "Great", "action": "rateAction"}]})"));
  advance(kAppearTime);
  EXPECT_TRUE(isShown("Well?"));
  EXPECT_FALSE(isShown("ratingstar_off"));
  tap(star(2, 2));
  EXPECT_TRUE(isShown("Great"));
  tap(star(1, 2));
  tap("btVote");
  settle();
  ASSERT_NE(app().native.alert(), nullptr);
  EXPECT_EQ(app().native.alert()->title, "Oh");
}

TEST_F(PromptTest, OnlyAStarThatLeadsToTheRatingSaysHowThatLooks) {
  for (const double width : {100, 200}) {
    ContentStylesheet sheet;
    sheet.boxDimensions.width = width;
    app().modules.bind(width == 100 ? "aGame.Narrow" : "aGame.Wide", sheet);
  }
  QVContentScreeningParams described;
  described.read(decodeJson(R"({"stars": [
      {"action": {"config": "aGame.Thanks", "params": {"stylesheet": "aGame.Narrow"}}},
      {"action": {"config": "qvenginelibrary.QVContents.QVContentRating.QVContentRating",
                  "params": {"stylesheet": "aGame.Wide"}}}]})")
                     ->get(Record()));
  ASSERT_TRUE(described.rateStylesheet);
  EXPECT_EQ(described.rateStylesheet->boxDimensions.width, 200);
}

TEST_F(PromptTest, WhoLikesTheGameIsAskedToRateIt) {
  const struct {
    const char* button;
    bool canRate;
    std::vector<std::string> told;
  } kCases[] = {{"rateButton", true, {"acceptedRating", "Rating Ok"}},
                {"rateButton", false, {"Rating Ok"}},
                {"rateLaterButton", true, {"Rating Later", "delayedRating"}},
                {"rateCancelButton", true, {"refusedRating", "Rating Never"}}};
  for (const auto& [button, canRate, expected] : kCases) {
    app().native.hasFakeRatingPopup = canRate;
    open<QVContentScreening>();
    tap(star(5));
    tap("btVote");
    settle();
    ASSERT_TRUE(isShown("Please rate it!"));
    tap(std::string("bt") + button);
    EXPECT_EQ(settle(), expected) << button;
    EXPECT_TRUE(stack->isEmpty());
  }
}

TEST_F(PromptTest, AStyleSheetOfTheRatingMaySayOnlyWhatDiffers) {
  ContentStylesheet sheet;
  sheet.text = {{"Title", {.color = Colour(1, 0, 0)}}};
  sheet.scales = {{"rateButton", {0.5, 0.5}}};
  stack->pushContentAndStart<QVContentRating>({.stylesheet = sheet});
  advance(kAppearTime);
  EXPECT_TRUE(isShown("Please rate it!"));
  EXPECT_NEAR(placeToTouch("btrateButton").x - placeToTouch("btrateCancelButton").x, 43 + 5 + 55 / 2.0, 0.1);
}

TEST_F(PromptTest, TheBackKeyWaitsForAFingerOnAnAnswer) {
  open<QVContentRating>();
  app().touches.feed(TouchPhase::kBegan, placeToTouch("btrateCancelButton"));
  pressBack();
  EXPECT_THAT(settle(), IsEmpty());
  app().touches.feed(TouchPhase::kEnded, placeToTouch("btrateCancelButton"));
  EXPECT_THAT(settle(), ElementsAre("refusedRating", "Rating Never"));
}

TEST_F(PromptTest, TheBackKeyMeansLater) {
  open<QVContentScreening>();
  pressBack();
  EXPECT_THAT(settle(), ElementsAre("cancelFeedback", "Feedback Later"));
  stack->pushContentAndStart<QVContentRating>();
  pressBack();  // the box is still growing
  EXPECT_THAT(settle(), IsEmpty());
  pressBack();
  EXPECT_THAT(settle(), ElementsAre("Rating Later", "delayedRating"));
  EXPECT_TRUE(stack->isEmpty());
}

TEST_F(PromptTest, TheMakerChoosesTheFirstQuestion) {
  openWith("QVFeedbackConfig", R"({"targetContent": "QVContentRating"})",
           Record{{"rateAlert", Record{{"message", "Do rate it!"}}}});
  EXPECT_TRUE(isShown("Do rate it!"));
}

TEST_F(PromptTest, StarsAreAsTheMakerWantsThem) {
  openWith("QVContentScreeningConfig",
           R"({"message": 7, "starsConfig": [5, {"label": "", "action": "gone"}, {"label": "Fine!", "action": {}}]})");
  tap(star(3, 3));
  EXPECT_TRUE(isShown("Fine!"));
  tap(star(2, 3));
  tap("btVote");
  app().native.hasFakeRatingPopup = true;
  EXPECT_THAT(settle(), ElementsAre("acceptedFeedback", "Feedback Confirm 2", "acceptedRating"));

  std::string many = "{}";
  for (int i = 0; i < 5000; ++i) many += ", {}";
  openWith("QVContentScreeningConfig", R"({"message": "", "starsConfig": [)" + many + "]}");
  EXPECT_THAT(stack->peekContent()->contentWidth(), testing::Le(screenWidth + 16)) << "all of it can be seen";
}

// Whatever the maker's list says, the player gets out of the box.
TEST_F(PromptTest, SomeButtonAlwaysRemains) {
  for (const char* order : {"[]", "5", R"(["nothing", 3, {}])", R"({"a": "rateButton"})"}) {
    say("QVContentRatingConfig",
        std::string(R"({"texts": {"rateButton": 3, "message": ""}, "backKeyClosure": "odd", "buttonsOrder": )") +
            order + "}");
    open<QVContentRating>();
    tap("btrateLaterButton");
    EXPECT_THAT(settle(), ElementsAre("Rating Later", "delayedRating")) << order;
  }
}

}  // namespace
