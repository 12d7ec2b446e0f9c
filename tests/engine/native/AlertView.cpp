// Alerts and the activity indicator: what they keep from the program, and how they look.
#include "Keys.h"
#include "NativeInterface.h"
#include "PictureComparison.h"
#include "Shapes.h"
#include "TestApplication.h"
#include "Touches.h"

namespace {

class Alerts : public TestApplication {
 protected:
  // Writes down the action and the button's number, as in "clicked 2", where buttons count from 1
  // and 0 stands for none.
  NativeInterface::AlertListener note() {
    return [this](const AlertEvent& event) { heard.push_back(event.action + " " + std::to_string(event.index)); };
  }
  void touch(TouchPhase phase, Point place) { application->touches.feed(phase, place); }
  void tap(Point place) {
    touch(TouchPhase::kBegan, place);
    touch(TouchPhase::kEnded, place);
  }
  // True means that the key is kept from the program.
  bool key(const std::string& name, const std::string& phase) { return native().takeKey(name, phase); }
  NativeInterface& native() { return application->native; }

  std::vector<std::string> heard;
};

using Strings = std::vector<std::string>;

}  // namespace

TEST_F(Alerts, ShowInTurnAndAnswerLater) {
  native().showAlert("First", "", {"Yes", "No"}, note());
  native().showAlert("Second", "", {"OK"}, note());
  EXPECT_EQ(native().alert()->title, "First");
  // There are only two buttons, so 3 is refused and the alert stays. 0 is valid and means that the
  // alert was dismissed.
  EXPECT_FALSE(native().answerAlert(3));
  EXPECT_TRUE(native().answerAlert(2));
  EXPECT_EQ(native().alert()->title, "Second");
  EXPECT_TRUE(native().answerAlert(0));
  EXPECT_EQ(native().alert(), nullptr);
  EXPECT_FALSE(native().answerAlert(0));
  // Answers are held back until the next frame, so a listener isn't called from within
  // answerAlert().
  EXPECT_EQ(heard, Strings());
  advance(16);
  EXPECT_EQ(heard, (Strings{"clicked 2", "cancelled 0"}));
}

TEST_F(Alerts, TakeAllTouches) {
  std::string phases;
  // Covers the whole area that is touched below, so it would hear whatever the alert lets through.
  const auto game = application->stage.insert(make<Rect>(160, 240, 320, 480));
  game->addListener("touch", [&](TouchEvent& event) {
    phases += nameOf(event.phase) + std::string(" ");
    return true;
  });

  touch(TouchPhase::kBegan, {160, 100});
  native().showAlert("Question", "", {"Left", "Right"}, note());
  touch(TouchPhase::kEnded, {220, 254});  // the finger that was down before answers nothing
  // The alert cancels the touch that was under way, and the game doesn't hear its real end.
  EXPECT_EQ(phases, "began cancelled ");
  tap({160, 20});  // nor does a tap beside the alert
  touch(TouchPhase::kBegan, {220, 254});
  touch(TouchPhase::kEnded, {100, 254});  // nor a finger that leaves the button
  EXPECT_NE(native().alert(), nullptr);
  // Only now does a finger come down and go up on the same button, the second one.
  tap({220, 254});
  EXPECT_EQ(native().alert(), nullptr);
  advance(16);
  EXPECT_EQ(heard, Strings{"clicked 2"});
  EXPECT_EQ(phases, "began cancelled ");
  // With the alert gone, the same place belongs to the game again.
  tap({220, 254});
  EXPECT_EQ(phases, "began cancelled began ended ");
}

TEST_F(Alerts, TakeAllKeysAndEndByTheBackKey) {
  native().showAlert("Question", "", {"OK"}, note());
  EXPECT_TRUE(key("a", "down"));
  EXPECT_TRUE(key("back", "down"));
  EXPECT_EQ(native().alert(), nullptr);
  // The program must not see the end of a key that it did not see pressed.
  EXPECT_TRUE(key("back", "up"));
  // The end of the earlier press has been taken, so a new press goes to the program.
  EXPECT_FALSE(key("back", "down"));
  // The alert took the earlier press of "a", but its "up" was never fed. A fresh "down" must not
  // be swallowed because of that.
  EXPECT_FALSE(key("a", "down")) << "its end got lost, as when the window is minimised";
  advance(16);
  EXPECT_EQ(heard, Strings{"cancelled 0"});
}

TEST_F(Alerts, CanBeAnsweredWhileTheIndicatorBlocksTheProgram) {
  int touched = 0;
  const auto game = application->stage.insert(make<Rect>(160, 240, 320, 480));
  game->addListener("touch", [&] { ++touched; });
  native().setActivityIndicator(true);
  // Turning the indicator on twice is the same as once: a single false below ends it.
  native().setActivityIndicator(true);
  tap({160, 240});
  EXPECT_EQ(touched, 0);
  EXPECT_TRUE(key("back", "down"));
  native().showAlert("Buy?", "", {"Buy", "Cancel"}, note());
  // The alert lies above the indicator, so its first button can be tapped although the program
  // itself gets no touches.
  tap({100, 254});
  advance(16);
  EXPECT_EQ(heard, Strings{"clicked 1"});
  native().setActivityIndicator(false);
  // "back" went down while the program was blocked, so its end is kept from it as well, even
  // though nothing blocks it any more.
  EXPECT_TRUE(key("back", "up"));
  EXPECT_FALSE(key("back", "down"));
  tap({160, 240});
  EXPECT_GT(touched, 0);
}

TEST_F(Alerts, AnErrorInAListenerStopsNobodyElse) {
  // The error is printed when the answers are handed out, and the listener of the second alert
  // still gets its turn.
  native().showAlert("One", "", {}, [](const AlertEvent&) { throw Error("no luck"); });
  native().showAlert("Two", "", {}, note());
  tap({1, 1});  // an alert without buttons ends by any tap
  native().answerAlert(0);
  advance(16);
  EXPECT_EQ(heard, Strings{"cancelled 0"});
  EXPECT_NE(takePrinted().find("no luck"), std::string::npos);
}

TEST_F(Alerts, LookFriendly) {
  ApplicationSettings settings = testSettings();
  settings.facts->windowWidth = 640;
  settings.facts->windowHeight = 960;
  // Started anew with a window of 640 by 960, twice the 320 by 480 of the content. Anything taken
  // from the earlier application must be fetched again after this.
  restart(settings);
  const std::string expected = TEST_DATA_FOLDER "/engine/native/expected/";
  application->stage.insert(make<Rect>(160, 240, 320, 480))->fill = {0.4, 0.2, 0.6};
  native().showAlert("No more lives", "Wait for new ones, or ask your friends for help.", {"Later", "Ask friends"});
  native().showAlert("Do you like it?", "", {"Yes, it is great!", "Remind me later", "No, thanks"});
  advance(400);
  // The finger comes down and isn't lifted, so the picture shows the alert while it is being
  // touched.
  native().takeTouch(TouchPhase::kBegan, {220, 275});
  expectScreen(expected + "alert.png");
  native().answerAlert(1);
  advance(400);
  expectScreen(expected + "many-buttons.png");
  // Answers the last alert, so the indicator is pictured alone.
  native().answerAlert(1);
  native().setActivityIndicator(true);
  expectScreen(expected + "indicator.png");
}
