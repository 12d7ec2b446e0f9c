// The order in which scenes come and go.
#include "Scenes.h"

#include "Callback.h"
#include "Modules.h"
#include "PictureComparison.h"
#include "Shapes.h"
#include "TestApplication.h"
#include "Touches.h"

namespace {

std::string* diary = nullptr;

/// Writes down what it is told, and shows one colour.
struct Written : Scene {
  Written(std::string title, Colour filled) : name(std::move(title)), colour(filled) {}
  void note(const char* what) { *diary += name + "." + what + " "; }

  void create(const Value& params) override {
    note("create");
    check(!isBroken, "it can't be built");
    given = params;
    const auto box = view->insert(make<Rect>(160, 240, 320, 480));
    box->fill = colour;
    box->addListener("touch", [this] { note("touch"); });
  }
  void willEnter(const Value&) override { note("willEnter"); }
  void enter(const Value&) override { note("enter"), onEnter(); }
  void exit() override { note("exit"), view->empty(); }
  void didExit() override { note("didExit"); }
  void destroy() override { note(view ? "destroy" : "destroyWithoutView"); }
  void overlayBegan(const std::string& overlay) override { note(("began:" + overlay).c_str()); }
  void overlayEnded(const std::string& overlay) override { note(("ended:" + overlay).c_str()); }

  std::string name;
  bool isBroken = false;
  Colour colour;
  Value given;
  Callback<> onEnter;
};

class SceneChanges : public TestApplication {
 protected:
  SceneChanges() {
    diary = &written;
    application->modules.add("a", [this] { return Value(a); });
    application->modules.add("b", [this] { return Value(b); });
    application->modules.add("none", [] { return Value(5); });
  }
  std::string takeDiary() { return std::exchange(written, {}); }
  void enter(const std::string& name) {
    application->scenes.gotoScene(name, {.time = 0});
    application->step(10);
    takeDiary();
  }
  void touch() {
    application->touches.feed(TouchPhase::kBegan, {160, 240});
    application->touches.feed(TouchPhase::kEnded, {160, 240});
  }

  std::string written;
  Scenes& scenes = application->scenes;
  Ref<Written> a = make<Written>("a", Colour(1, 0, 0)), b = make<Written>("b", Colour(0, 0, 1));
};

}  // namespace

TEST_F(SceneChanges, RunTheirStepsInOrder) {
  scenes.gotoScene("a", {.time = 500, .params = 7});
  EXPECT_EQ(takeDiary(), "");
  application->step(10);
  EXPECT_EQ(takeDiary(), "a.create a.willEnter a.enter ");  // there is nothing to fade from
  EXPECT_EQ(a->given, Value(7));
  EXPECT_EQ(scenes.currentName(), "a");

  scenes.gotoScene("b", {.time = 100});
  application->step(10);
  EXPECT_EQ(takeDiary(), "b.create b.willEnter a.exit ");
  EXPECT_EQ(scenes.current(), a.get());
  application->step(50);
  const Colour mixed = colourAt(160, 240);
  EXPECT_NEAR(mixed.r, 0.5, 0.02);  // from a picture of the old scene, which has emptied its view
  EXPECT_NEAR(mixed.b, 0.5, 0.02);
  EXPECT_EQ(takeDiary(), "");
  application->step(50);
  EXPECT_EQ(takeDiary(), "a.didExit b.enter a.destroy ");
  EXPECT_EQ(scenes.current(), b.get());
  EXPECT_EQ(application->stage.scenes->numChildren(), 1u);
  a->view->insert(make<Rect>(0, 0, 10, 10));  // a late answer may still reach a scene that was left
  EXPECT_EQ(a->view->numChildren(), 0u);
}

TEST_F(SceneChanges, LockTouchesAndFurtherChanges) {
  enter("a");
  const auto above = application->stage.insert(make<Rect>(160, 240, 10, 10));
  above->addListener("touch", [this] { written += "above "; });
  application->events.addListener("touch", [this] { written += "free "; });
  touch();
  EXPECT_EQ(takeDiary(), "above a.touch free above a.touch free ");
  scenes.gotoScene("b", {.time = 100});
  scenes.gotoScene("a", {.time = 0});
  touch();
  EXPECT_EQ(takeDiary(), "above above ");
  advance(60);
  takeDiary();
  touch();
  EXPECT_EQ(takeDiary(), "above above ");
  advance(100);
  takeDiary();
  touch();
  EXPECT_EQ(scenes.currentName(), "b");
  EXPECT_EQ(takeDiary(), "above b.touch free above b.touch free ");
}

TEST_F(SceneChanges, MayFollowEachOther) {
  a->onEnter = [this] { scenes.gotoScene("b", {.time = 0}); };
  scenes.gotoScene("a");
  application->step(10);
  EXPECT_TRUE(scenes.isChanging());
  application->step(10);
  EXPECT_EQ(scenes.currentName(), "b");
  EXPECT_FALSE(scenes.isChanging());
}

TEST_F(SceneChanges, ToTheSameSceneLeaveItFirst) {
  enter("a");
  scenes.gotoScene("a", {.time = 50});
  application->step(10);
  EXPECT_EQ(takeDiary(), "a.exit a.didExit a.destroy a.create a.willEnter ");
  advance(60);
  EXPECT_EQ(takeDiary(), "a.enter ");
  EXPECT_FALSE(a->view->isDestroyed());
}

TEST_F(SceneChanges, ToWhatIsNoSceneChangeNothing) {
  enter("a");
  for (const char* name : {"lost", "none"}) {
    scenes.gotoScene(name);
    application->step(10);
    EXPECT_NE(takePrinted(), "");
    EXPECT_EQ(scenes.currentName(), "a");
  }
  b->isBroken = true;
  scenes.gotoScene("b");
  application->step(10);
  EXPECT_NE(takePrinted(), "");
  EXPECT_EQ(scenes.currentName(), "a");
  EXPECT_EQ(application->stage.scenes->numChildren(), 1u);
  EXPECT_EQ(takeDiary(), "b.create ");
  touch();
  EXPECT_EQ(takeDiary(), "a.touch a.touch ");
  scenes.loadScene("b");
  EXPECT_TRUE(application->modules.isLoaded("b"));
  EXPECT_EQ(takeDiary(), "");
}

TEST_F(SceneChanges, LeaveRoomForAnOverlay) {
  enter("a");
  scenes.showOverlay("a");  // it has only one view
  scenes.showOverlay("b");
  EXPECT_EQ(takeDiary(), "b.create b.willEnter a.began:b b.enter ");
  EXPECT_EQ(scenes.currentName(), "a");
  advance(600);
  EXPECT_EQ(colourAt(160, 240), Colour(0, 0, 1));
  scenes.hideOverlay({.time = 100});
  EXPECT_EQ(takeDiary(), "b.exit b.didExit b.destroy a.ended:b ");
  advance(150);
  EXPECT_EQ(colourAt(160, 240), Colour(1, 0, 0));
  EXPECT_EQ(application->stage.scenes->numChildren(), 1u);
}
