#include "Gallery.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "Keys.h"
#include "Motion.h"
#include "NativeInterface.h"
#include "QVBackKeyListeners.h"
#include "Random.h"
#include "TestApplication.h"
#include "TextInput.h"
#include "Timers.h"
#include "TouchablePlace.h"
#include "Touches.h"
#include "Transitions.h"

namespace {

constexpr std::size_t kVisits = 3;  // of each page
constexpr const char* kTexts[] = {"7", "Zoë", "a longer text that fits nowhere", "\n", " "};
constexpr const char* kKeys[] = {"back", "return", "backspace", "left", "down", "b"};
constexpr const char* kProgramEvents[] = {"frame",  "key",           "touch",       "system",
                                          "resize", "accelerometer", "orientation", "unhandledError"};

/// Somebody who does anything to a page, with two fingers, and leaves it at any moment.
class GalleryWalk : public TestApplication {
 protected:
  GalleryWalk() { start(); }

  void start() {
    application->start(startGallery);
    app().random.fix(1);
    gallery = findTopmost<Gallery>(app().stage);
    app().events.addListener("unhandledError", [this](const UnhandledErrorEvent& event) {
      errors += event.errorMessage + "\n" + event.stackTrace + "\n";
      return true;
    });
    for (auto* operation : {&app().transitions.to, &app().transitions.from}) {
      const auto start = operation->replace({});
      operation->replace([this, start](DisplayObject& target, const TransitionParams& params) {
        return transitions.emplace_back(start(target, params));
      });
    }
    advance(1000);
  }

  void walk(const GalleryPage& page, int steps) {
    for (int i = 0; i < steps && errors.empty(); ++i) {
      if (!isOpen()) gallery->open(page);
      const Deed& deed = pick();
      trail += std::string(", ") + deed.name;
      (this->*deed.act)();
      advance(dice.whole(0, 4) == 0 ? 50.0 * static_cast<double>(dice.whole(1, 14)) : 17);
      startAgainIfLeft();
    }
  }

  /// What is left of a page that was closed, when nobody does anything any more.
  struct Rest {
    std::string stage;
    std::size_t timers;
    std::vector<std::size_t> listeners;
    bool operator==(const Rest&) const = default;
  };
  Rest rest() {
    for (int i = 0; i < 10 && app().native.alert(); ++i) app().native.answerAlert(0), advance(100);
    app().resume();
    advance(kLongestTimer, 50);
    std::vector<std::size_t> listeners;
    for (const char* const event : kProgramEvents) listeners.push_back(app().events.listeners(event).size());
    return {app().stage.describe(), app().timers.pendingCount(), listeners};
  }

  /// A page opens and closes by a finger and by the back key, whatever happened before.
  void expectUsable() {
    EXPECT_FALSE(QVBackKeyListeners->isLocked());
    EXPECT_FALSE(app().native.typedInto());
    EXPECT_FALSE(app().native.isActivityIndicatorShown());
    EXPECT_TRUE(std::ranges::all_of(transitions, &Transition::hasEnded));
    for (const TouchId finger : {1, 2}) {
      tap("btPlainButtons", finger);
      EXPECT_TRUE(isOpen());
      tap("btGallery", finger);
      EXPECT_FALSE(isOpen());
    }
    tap("btPlainButtons", 1);
    app().keys.press("back");
    EXPECT_FALSE(isOpen());
  }

  void liftAll() {
    while (!fingers.empty()) lift();
  }

  /// Some questions can only be answered or left with the program.
  void startAgainIfLeft() {
    if (!app().isExitRequested()) return;
    transitions.clear();
    fingers.clear();
    restart();
    start();
  }

  Random dice;
  Gallery* gallery;
  std::string errors, trail;
  std::vector<Ref<Transition>> transitions;

 private:
  static constexpr double kLongestTimer = 12000;

  struct Deed {
    const char* name;
    int chance;
    void (GalleryWalk::*act)();
  };
  const Deed& pick() {
    static constexpr Deed kDeeds[] = {
        {"button", 30, &GalleryWalk::tapButton}, {"press", 12, &GalleryWalk::press},
        {"drag", 20, &GalleryWalk::drag},        {"lift", 12, &GalleryWalk::lift},
        {"throw", 8, &GalleryWalk::throwThings}, {"pinch", 4, &GalleryWalk::pinch},
        {"type", 5, &GalleryWalk::type},         {"key", 3, &GalleryWalk::pressKey},
        {"tilt", 3, &GalleryWalk::tilt},         {"suspend", 1, &GalleryWalk::suspendAndResume},
        {"answer", 2, &GalleryWalk::answer},
    };
    const auto* deed = std::begin(kDeeds);
    for (std::int64_t left = dice.whole(1, 100) - deed->chance; left > 0; left -= deed->chance) ++deed;
    return *deed;
  }

  bool isOpen() const { return findNamed("btGallery"); }
  static bool findNamed(const std::string& name) {
    const std::vector<std::string> names = namesOnStage("bt");
    return std::ranges::find(names, name) != names.end();
  }

  // --- deeds ---
  double some(double least, double most) {
    return static_cast<double>(dice.whole(std::lround(least), std::lround(most)));
  }
  template <class T, std::size_t N>
  const T& someOf(const T (&choice)[N]) {
    return choice[dice.whole(0, N - 1)];
  }
  Point somePlace() { return {some(-20, 340), some(-20, 500)}; }
  Point someButton() {
    const std::vector<std::string> buttons = namesOnStage("bt");
    for (int tries = 0; tries < 5 && !buttons.empty(); ++tries) {
      const std::string& id = buttons[static_cast<std::size_t>(dice.whole(1, std::ssize(buttons)) - 1)];
      if (id == "btGallery" && dice.whole(0, 3) > 0) continue;
      try {
        const Point place = placeToTouch(id);
        trail += " " + id;
        return place;
      } catch (const Error&) {  // it is covered
      }
    }
    return somePlace();
  }
  void feed(TouchPhase phase, Point place, TouchId finger) { app().touches.feed(phase, place, finger); }
  void tap(const std::string& id, TouchId finger) {
    const Point place = placeToTouch(id);
    feed(TouchPhase::kBegan, place, finger);
    feed(TouchPhase::kEnded, place, finger);
    advance(50);
  }
  void tapButton() {
    const Point place = someButton();
    const TouchId finger = fingers.contains(1) ? 2 : 1;
    if (fingers.contains(finger)) return;
    feed(TouchPhase::kBegan, place, finger);
    if (dice.whole(0, 3) == 0) advance(50);
    feed(TouchPhase::kEnded, place, finger);
  }
  void press() { pressAt(dice.whole(0, 2) == 0 ? someButton() : somePlace()); }
  void pressAt(Point place) {
    const TouchId finger = fingers.contains(1) ? 2 : 1;
    if (fingers.contains(finger)) return;
    fingers[finger] = place;
    feed(TouchPhase::kBegan, place, finger);
  }
  void moveBy(TouchId finger, Point way) {
    const auto found = fingers.find(finger);
    if (found == fingers.end()) return;
    found->second = {found->second.x + way.x, found->second.y + way.y};
    feed(TouchPhase::kMoved, found->second, finger);
  }
  void drag() {
    if (fingers.empty()) press();
    const Point way{some(-30, 30), some(-30, 30)};
    for (std::int64_t moves = dice.whole(1, 8); moves > 0; --moves) {
      for (const TouchId finger : {1, 2}) moveBy(finger, way);
      advance(17);
    }
  }
  void lift() {
    if (fingers.empty()) return;
    const auto finger = fingers.extract(dice.whole(0, 1) == 0 ? fingers.begin() : std::prev(fingers.end()));
    feed(dice.whole(0, 9) == 0 ? TouchPhase::kCancelled : TouchPhase::kEnded, finger.mapped(), finger.key());
  }
  void throwThings() {
    press();
    drag();
    lift();
  }
  void pinch() {
    const Point middle = somePlace();
    pressAt({middle.x - 40, middle.y});
    pressAt({middle.x + 40, middle.y});
    const double step = some(-12, 12);
    for (int i = 0; i < 6; ++i) {
      moveBy(1, {-step, 0});
      moveBy(2, {step, 0});
      advance(17);
    }
  }
  void type() {
    if (const Ref<TextInput> input = app().native.typedInto()) input->type(someOf(kTexts));
  }
  void pressKey() {
    const char* const key = someOf(kKeys);
    trail += std::string(" ") + key;
    app().keys.press(key);
  }
  void tilt() { app().native.motion->feed({some(-1, 1), some(-1, 1)}, {some(-2, 2), 0}); }
  void suspendAndResume() {
    fingers.clear();  // the system takes them away
    app().suspend();
    advance(some(0, 100000));
    app().resume();
  }
  void answer() {
    if (app().native.alert()) app().native.answerAlert(static_cast<int>(dice.whole(0, 2)));
  }

  std::map<TouchId, Point> fingers;  // that are down
};

TEST_F(GalleryWalk, LeavesNothingOfAnyPage) {
  // Others: --gtest_random_seed=N, or with --gtest_repeat=100 a hundred from there on
  static auto next = static_cast<std::uint64_t>(GTEST_FLAG_GET(random_seed));
  dice.seed(next++);
  const Rest before = rest();
  for (std::size_t visit = 0; visit < kVisits * galleryPages().size(); ++visit) {
    const GalleryPage& page = galleryPages()[visit / kVisits];
    SCOPED_TRACE(page.name);
    walk(page, static_cast<int>(dice.whole(1, 50)));
    gallery->openIndex();
    if (dice.whole(0, 1) == 0) advance(300);  // fingers may stay longer than the page
    liftAll();
    const Rest after = rest();
    ASSERT_FALSE(app().isExitRequested());
    EXPECT_EQ(after.stage, before.stage);
    EXPECT_EQ(after.timers, before.timers);
    EXPECT_EQ(after.listeners, before.listeners);
    EXPECT_EQ(errors, "");
    expectUsable();
    ASSERT_FALSE(HasFailure()) << trail;
    trail.clear();
    transitions.clear();
  }
}

}  // namespace
