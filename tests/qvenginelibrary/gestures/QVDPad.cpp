#include "QVDPad.h"

#include "LibraryModules.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

DPadButtonParams buttonAt(double x, double y, std::string id = {}) {
  return {.imageSheet = "assets/General/General-sheet.png",
          .defaultImageName = "star_off",
          .overImageName = "star_on",
          .xButtonOffset = x,
          .yButtonOffset = y,
          .id = std::move(id)};
}

}  // namespace

class DPads : public TestApplication {
 protected:
  DPads() {
    addLibraryModules();
    app().touches.isMultitouch = true;
    app().events.addListener(kDPadEvent, [this](const DPadEvent& event) {
      heard += std::string(nameOf(event.phase)) + " " + event.button + " ";
      if (onEvent) onEvent(event);
    });
  }
  Ref<QVDPad> newPad(std::optional<double> holdDelay = {}) {
    return app().stage.insert(make<QVDPad>({.x = 160,
                                            .y = 240,
                                            .padding = 10,
                                            .holdDelayTime = holdDelay,
                                            .left = buttonAt(-60, 0, "left"),
                                            .up = buttonAt(0, -60, "up"),
                                            .right = buttonAt(60, 0, "right"),
                                            .down = std::nullopt}));
  }
  void touch(TouchPhase phase, Point place, TouchId finger = 1) { app().touches.feed(phase, place, finger); }
  std::string takeHeard() { return std::exchange(heard, {}); }

  std::string heard;
  std::function<void(const DPadEvent&)> onEvent;
};

TEST_F(DPads, ShareTheirAreaInTriangles) {
  const Ref<QVDPad> pad = newPad();
  const Point middle = pad->localToContent({0, 0});
  const double width = pad->width() / 2, height = pad->height() / 2;
  const struct {
    double right, down;  // in halves of the pad
    const char* id;
  } kCases[] = {{0, 0, "up"},      {0.5, -0.5, "up"}, {0.5, -0.4, "right"}, {0, 0.5, ""},
                {-0.9, 0, "left"}, {1.1, 0, ""},      {0, -0.99, "up"}};
  for (const auto& [right, down, id] : kCases) {
    const Ref<DPadButton> button = pad->buttonAt(middle.x + right * width, middle.y + down * height);
    EXPECT_EQ(button ? button->id : "", id) << right << " " << down;
  }
  EXPECT_EQ(pad->buttons().at(kDPadUp)->id, "up");
  EXPECT_THROW(make<QVDPad>(QVDPad::Params()), Error) << "buttons without pictures";
}

TEST_F(DPads, FollowAFingerFromButtonToButton) {
  const Ref<QVDPad> pad = newPad();
  const Point middle = pad->localToContent({0, 0});
  const Point left{middle.x - 50, middle.y}, up{middle.x, middle.y - 50}, down{middle.x, middle.y + 20};
  touch(TouchPhase::kBegan, left);
  EXPECT_TRUE(pad->buttons().at(kDPadLeft)->isPressed());
  touch(TouchPhase::kMoved, up);
  touch(TouchPhase::kMoved, {up.x + 1, up.y});
  EXPECT_EQ(takeHeard(), "pressed left released left pressed up moved up ");
  touch(TouchPhase::kMoved, down);
  touch(TouchPhase::kMoved, {5, 5});
  EXPECT_EQ(takeHeard(), "") << "the last one stays held";
  advance(2000);
  touch(TouchPhase::kEnded, {5, 5});
  EXPECT_EQ(takeHeard(), "released up ") << "without repeating";
  EXPECT_FALSE(pad->buttons().at(kDPadUp)->isPressed());
}

TEST_F(DPads, RepeatTheButtonThatWasPressedLast) {
  const Ref<QVDPad> pad = newPad(300);
  const Point middle = pad->localToContent({0, 0});
  const Point left{middle.x - 50, middle.y}, right{middle.x + 50, middle.y};
  const DisplayObject* target = nullptr;
  onEvent = [&](const DPadEvent& event) { target = &event.target; };
  touch(TouchPhase::kBegan, left, 1);
  EXPECT_EQ(target, pad.get());
  touch(TouchPhase::kBegan, right, 2);
  takeHeard();
  advance(370, 10);
  EXPECT_EQ(takeHeard(), "");
  advance(90, 10);
  EXPECT_EQ(takeHeard(), "pressed right pressed right ");
  EXPECT_EQ(target, pad->buttons().at(kDPadRight).get());
  touch(TouchPhase::kEnded, right, 2);
  EXPECT_EQ(takeHeard(), "released right ");
  advance(370, 10);
  EXPECT_EQ(takeHeard(), "");
  advance(20, 10);
  EXPECT_EQ(takeHeard(), "pressed left ");
  pad->releaseAllButtons();
  advance(1000);
  EXPECT_EQ(takeHeard(), "");
}

TEST_F(DPads, CountTheFingersOnAButton) {
  const Ref<QVDPad> pad = newPad(300);
  const Point middle = pad->localToContent({0, 0});
  const Point left{middle.x - 50, middle.y}, beside{middle.x - 45, middle.y};
  touch(TouchPhase::kBegan, left, 1);
  touch(TouchPhase::kBegan, left, 2);
  EXPECT_EQ(takeHeard(), "pressed left ") << "the second finger counts once it moves";
  touch(TouchPhase::kMoved, beside, 2);
  EXPECT_EQ(takeHeard(), "pressed left ");
  advance(380, 10);
  EXPECT_EQ(takeHeard(), "pressed left ");
  touch(TouchPhase::kEnded, left, 1);
  advance(80, 10);
  EXPECT_EQ(takeHeard(), "pressed left ") << "it goes on repeating";
  EXPECT_TRUE(pad->buttons().at(kDPadLeft)->isPressed());
  touch(TouchPhase::kEnded, beside, 2);
  advance(1000);
  EXPECT_EQ(takeHeard(), "released left ");
}

TEST_F(DPads, LoseAFingerBetweenTwoButtons) {
  const Ref<QVDPad> pad = newPad(100);
  const Point middle = pad->localToContent({0, 0});
  onEvent = [](const DPadEvent& event) {
    if (event.phase == DPadPhase::kReleased) app().touches.cancelAll();
  };
  touch(TouchPhase::kBegan, {middle.x - 50, middle.y});
  touch(TouchPhase::kMoved, {middle.x + 50, middle.y});
  EXPECT_FALSE(pad->buttons().at(kDPadRight)->isPressed());
  advance(1000);
  EXPECT_EQ(takeHeard(), "pressed left released left ");
}

TEST_F(DPads, ArePausedBetweenTwoButtons) {
  const Ref<QVDPad> pad = newPad(100);
  const Point middle = pad->localToContent({0, 0});
  pad->gameObject_start();
  onEvent = [&pad = *pad](const DPadEvent& event) {
    if (event.phase == DPadPhase::kReleased) pad.gameObject_pause();
  };
  touch(TouchPhase::kBegan, {middle.x - 50, middle.y});
  touch(TouchPhase::kMoved, {middle.x + 50, middle.y});
  touch(TouchPhase::kEnded, {middle.x + 50, middle.y});
  advance(1000);
  EXPECT_EQ(takeHeard(), "pressed left released left ");
}

TEST_F(DPads, LeaveNothingHeldWhenTheyEnd) {
  Ref<QVDPad> pad = newPad(100);
  const Point middle = pad->localToContent({0, 0}), left{middle.x - 50, middle.y}, right{middle.x + 50, middle.y};
  pad->gameObject_start();
  touch(TouchPhase::kBegan, left);
  pad->gameObject_pause();
  touch(TouchPhase::kMoved, right);
  advance(1000);
  EXPECT_EQ(takeHeard(), "pressed left released left ") << "paused";
  pad->gameObject_resume();
  touch(TouchPhase::kMoved, left);
  EXPECT_EQ(takeHeard(), "pressed left ");
  const Ref<DisplayObject> detached = pad->detach();
  touch(TouchPhase::kMoved, right);
  advance(1000);
  EXPECT_EQ(takeHeard(), "released left ") << "detached";
  app().stage.insert(pad);
  touch(TouchPhase::kEnded, left);

  onEvent = [&](const DPadEvent&) {
    onEvent = {};
    pad->destroy();
  };
  touch(TouchPhase::kBegan, left);
  touch(TouchPhase::kMoved, right);
  advance(1000);
  EXPECT_EQ(takeHeard(), "pressed left released left ") << "destroyed by whoever heard it";
}
