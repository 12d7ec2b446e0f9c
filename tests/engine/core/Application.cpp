// The order of a frame, what happens while the program is away, and its end.
#include "Application.h"

#include <gmock/gmock.h>

#include "Audio.h"
#include "Http.h"
#include "Keys.h"
#include "Modules.h"
#include "NativeInterface.h"
#include "Scenes.h"
#include "Shapes.h"
#include "TestApplication.h"
#include "Timers.h"
#include "Touches.h"
#include "Transitions.h"

namespace {

class Frames : public TestApplication {
 protected:
  void note(const std::string& what) { diary += what + " "; }
  std::string diary;
};

struct Changing : Scene {
  explicit Changing(std::string& written) : diary(written) {}
  void create(const Value&) override { diary += "scene "; }
  std::string& diary;
};

}  // namespace

TEST_F(Frames, RunInOrder) {
  application->modules.add("changing", [this] { return Value(make<Changing>(diary)); });
  const auto box = application->stage.insert(make<Rect>(0, 0, 1, 1));
  application->events.addListener("frame", [this] { note("frame"); });
  application->events.addListener("key", [this] { note("key"); });
  application->scenes.gotoScene("changing");
  application->transitions.to(*box, {.x = 5, .time = 3, .onComplete = [this] { note("transition"); }});
  application->timers.schedule(
      10, [this] { note("timer10"); }, 1);
  application->timers.schedule(
      2, [this] { note("timer2"); }, 1);
  application->step(16, [this] { application->keys.feed("a", "down"); });
  EXPECT_EQ(diary, "key timer2 timer10 transition frame scene ");
}

/// All that the program is called for ends with what was put off in it, also when something fails.
TEST_F(Frames, EndWithWhatWasPutOff) {
  const auto putOff = [this] {
    application->afterStep([this] {
      application->afterStep([this] { note("last"); });
      throw Error("lost");
    });
    note("listener");
  };
  const auto took = [this] { return std::exchange(diary, {}); };
  application->events.addListener("system", putOff);
  application->start(putOff);
  EXPECT_EQ(took(), "listener listener last last ");
  application->step(16, [&] {
    putOff();
    application->suspend();
    note("suspended");
  });
  EXPECT_EQ(took(), "listener listener last last suspended ");
  application->resume();
  EXPECT_EQ(took(), "listener last ");
  EXPECT_THROW(application->step(16, [&] { putOff(), throw Error("broken"); }), Error);
  EXPECT_EQ(took(), "listener last ");
  application->afterStep([this] { note("atOnce"); });
  application->end();
  EXPECT_EQ(took(), "atOnce listener last ");
}

/// What input starts begins in the next frame, like everything else.
TEST_F(Frames, DoNotFireWhatTheirInputStarts) {
  application->step(16, [this] {
    application->timers.schedule(
        0, [this] { note("timer"); }, 1);
  });
  EXPECT_EQ(diary, "");
  application->step(16);
  EXPECT_EQ(diary, "timer ");
}

TEST_F(Frames, AddUpToTheTimeThatWasAskedFor) {
  for (const double milliseconds : {250, 1000, 700, 2000, 10}) {
    application->timers.schedule(
        milliseconds, [this] { note("timer"); }, 1);
    advance(milliseconds);
    EXPECT_EQ(std::exchange(diary, {}), "timer ") << milliseconds;
  }
}

TEST_F(Frames, StopWhileSuspended) {
  const auto box = application->stage.insert(make<Rect>(50, 50, 100, 100));
  box->addListener("touch", [this](TouchEvent& event) { note(nameOf(event.phase)); });
  application->events.addListener("system", [this](SystemEvent& event) { note(event.type); });
  application->events.addListener("frame", [this] { note("frame"); });
  application->timers.schedule(
      5, [this] { note("timer"); }, 1);

  application->touches.feed(TouchPhase::kBegan, {50, 50});
  const double before = application->clock.now(), wall = application->clock.wall();
  application->suspend();
  application->suspend();
  advance(1000);
  application->touches.feed(TouchPhase::kEnded, {50, 50});
  application->keys.press("back");
  EXPECT_EQ(application->clock.now(), before);
  EXPECT_NEAR(application->clock.wall(), wall + 1, 1e-6);
  EXPECT_EQ(diary, "began cancelled suspend ");

  diary.clear();
  application->resume();
  application->step(16);
  EXPECT_EQ(diary, "resume timer frame ");
  diary.clear();
  application->suspend();
  application->end();
  application->end();
  EXPECT_EQ(diary, "suspend exit ");
}

TEST_F(Frames, EndWhatIsStillRunningBeforeTheModules) {
  struct Last : Counted {
    std::string& diary;
    explicit Last(std::string& written) : diary(written) {}
    ~Last() override { diary += app().modules.isLoaded("module") ? "inTime " : "late "; }
  };
  application->modules.add("module", [] { return Value(1); });
  application->modules.load("module");
  const auto holder = [this] { return [last = make<Last>(diary)] { (void)last; }; };
  application->timers.schedule(5, holder(), 0);
  application->events.addListener("frame", holder());
  const auto box = application->stage.insert(make<Rect>(0, 0, 1, 1));
  application->transitions.to(*box, {.x = 1, .onComplete = holder()});
  application->http.request({}, holder());
  application->native.answerLater(holder());
  const Ref<Sound> sound = application->audio.loadSound("assets/Sounds/snd_menu_button_generic.ogg");
  application->audio.play(sound, {.onComplete = holder()});
  application.reset();
  EXPECT_EQ(diary, "inTime inTime inTime inTime inTime inTime ");
}

TEST_F(Frames, ReportErrorsOfTheStartAndGoOn) {
  application->events.addListener("system", [this](SystemEvent& event) { note(event.type); });
  application->start([] { throw std::runtime_error("late"); });
  EXPECT_THAT(takePrinted(), testing::StartsWith("Runtime error\nlate"));
  application->end();
  EXPECT_EQ(diary, "start exit ");
}
