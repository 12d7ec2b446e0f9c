#include "QVButton.h"

#include "Keys.h"
#include "LibraryModules.h"
#include "QVBackKeyListeners.h"
#include "TestApplication.h"

namespace {

constexpr Point kInside{110, 110}, kEdge{120, 110}, kOutside{10, 10};

/// 40 units wide and 20 high, around (100, 100).
class PlainButton : public Group {
 public:
  explicit PlainButton(std::string& log) {
    x = y = 100;
    const auto logs = [&log](const char* word) { return [&log, word] { log += std::string(word) + " "; }; };
    config = {.width = 40,
              .height = 20,
              .graphics = {.pressed = logs("(pressed)"), .released = logs("(released)")},
              .action = {.onPress = logs("press"),
                         .onDrag = logs("drag"),
                         .onCrossToInBounds = logs("in"),
                         .onCrossToOutBounds = logs("out"),
                         .onReleaseInBounds = logs("release"),
                         .onReleaseOutBounds = logs("leave"),
                         .onCancel = logs("cancel")}};
    qvbutton.setupInteraction();
  }
  ButtonConfig config;
  ButtonTouch qvbutton{*this, config};
};

}  // namespace

class ButtonTouches : public TestApplication {
 protected:
  ButtonTouches() {
    addLibraryModules();
    beneath->addListener("touch", [this] { log += "beneath "; });
    button = app().stage.insert(make<PlainButton>(log));
    QVBackKeyListeners->insertBackKeyListener(*beneath, [this] { log += "back "; });
  }

  std::string touching(TouchPhase phase, Point place) {
    app().touches.feed(phase, place);
    return std::exchange(log, {});
  }
  std::string pressingBack() {
    app().keys.press("back");
    return std::exchange(log, {});
  }

  std::string log;
  Ref<Rect> beneath = app().stage.insert(make<Rect>(160, 240, 320, 480));
  Ref<PlainButton> button;
};

TEST_F(ButtonTouches, CallWhatTheConfigurationSays) {
  struct Step {
    TouchPhase phase;
    Point place;
    const char* calls;
  };
  const auto kBegan = TouchPhase::kBegan, kMoved = TouchPhase::kMoved, kEnded = TouchPhase::kEnded;
  const std::vector<Step> kTouches[] = {
      {{kBegan, kInside, "(pressed) press "}, {kMoved, kEdge, "drag "}, {kEnded, kEdge, "release (released) "}},
      {{kBegan, kInside, "(pressed) press "},
       {kMoved, kOutside, "(released) out "},
       {kMoved, kOutside, "drag "},
       {kMoved, kInside, "(pressed) in "},
       {kEnded, kInside, "release (released) "}},
      {{kBegan, kInside, "(pressed) press "}, {kMoved, kOutside, "(released) out "}, {kEnded, kOutside, "leave "}},
      {{kBegan, kInside, "(pressed) press "}, {TouchPhase::kCancelled, kInside, "cancel (released) "}},
      {{kBegan, kOutside, "beneath "},
       {kMoved, kInside, "(pressed) press drag "},  // it slides onto the button
       {kEnded, kInside, "release (released) "}},
      {{kBegan, kOutside, "beneath "}, {kEnded, kInside, "beneath "}},
  };
  for (const std::vector<Step>& steps : kTouches) {
    for (const auto& [phase, place, calls] : steps) EXPECT_EQ(touching(phase, place), calls);
    EXPECT_FALSE(button->qvbutton.getTouchState());
  }
}

TEST_F(ButtonTouches, HoldTheBackKey) {
  EXPECT_EQ(pressingBack(), "back ");
  touching(TouchPhase::kBegan, kInside);
  EXPECT_EQ(pressingBack(), "");
  touching(TouchPhase::kMoved, kOutside);
  EXPECT_EQ(pressingBack(), "");
  touching(TouchPhase::kEnded, kOutside);
  EXPECT_EQ(pressingBack(), "back ");

  // However the touch ends.
  const std::pair<const char*, std::function<void()>> kEnds[] = {
      {"cancelled", [this] { button->qvbutton.cancelTouch(); }},
      {"made anew", [this] { button->qvbutton.setupInteraction(); }},
      {"failed",
       [this] {
         button->config.action.onReleaseInBounds = [] { throw Error("no such screen"); };
         touching(TouchPhase::kEnded, kInside);
       }},
      {"destroyed", [this] { button->destroy(); }},
  };
  for (const auto& [way, end] : kEnds) {
    touching(TouchPhase::kBegan, kInside);
    EXPECT_EQ(pressingBack(), "") << way;
    end();
    log.clear();
    EXPECT_EQ(pressingBack(), "back ") << way;
    touching(TouchPhase::kEnded, kOutside);
  }
}

TEST_F(ButtonTouches, CanBeCancelled) {
  const auto cancelling = [&] {
    button->qvbutton.cancelTouch();
    return std::exchange(log, {});
  };
  EXPECT_EQ(cancelling(), "cancel ");
  touching(TouchPhase::kBegan, kInside);
  EXPECT_EQ(cancelling(), "cancel (released) ");
  EXPECT_EQ(touching(TouchPhase::kEnded, kInside), "beneath ");
  touching(TouchPhase::kBegan, kInside);
  touching(TouchPhase::kMoved, kOutside);
  EXPECT_EQ(cancelling(), "cancel ");
}

TEST_F(ButtonTouches, ReachAsFarAsTheButtonSays) {
  button->config.width = 300;
  EXPECT_EQ(touching(TouchPhase::kBegan, {200, 100}), "beneath ");
  touching(TouchPhase::kEnded, kOutside);
  button->qvbutton.setupInteraction();
  EXPECT_EQ(touching(TouchPhase::kBegan, {200, 100}), "(pressed) press ");
  touching(TouchPhase::kEnded, kOutside);

  button->qvbutton.setTouchAreaPosition(0, 200);
  EXPECT_EQ(touching(TouchPhase::kBegan, {200, 300}), "(pressed) press ");
  touching(TouchPhase::kEnded, kOutside);
  button->qvbutton.setActive(false);
  button->qvbutton.setupInteraction();
  EXPECT_EQ(touching(TouchPhase::kBegan, kInside), "beneath ");
}

TEST_F(ButtonTouches, LetThroughWhatIsNotTheirs) {
  app().touches.isMultitouch = true;
  touching(TouchPhase::kBegan, kInside);
  app().touches.feed(TouchPhase::kBegan, kInside, 2);
  app().touches.feed(TouchPhase::kEnded, kInside, 2);
  EXPECT_EQ(std::exchange(log, {}), "beneath beneath ");
  touching(TouchPhase::kEnded, kInside);

  button->config.action.onEvent = [](TouchEvent& event) {
    EXPECT_EQ(event.target->kindName(), std::string("group"));
    return false;
  };
  EXPECT_EQ(touching(TouchPhase::kBegan, kInside), "(pressed) press beneath ");
}

TEST_F(ButtonTouches, EndWithTheButton) {
  button->config.action.onReleaseInBounds = [this] { button->destroy(); };
  touching(TouchPhase::kBegan, kInside);
  EXPECT_EQ(touching(TouchPhase::kEnded, kInside), "");
}
