/*
 * Checks the frame rate overlay and the draw mode keys: with debugging off nothing is added to the
 * stage, and otherwise the overlay is found as the topmost child and read through its label.
 */
#include "QVDebug.h"

#include "LibraryModules.h"
#include "QVConfiguration.h"
#include "TestApplication.h"
#include "Touches.h"

namespace {

struct QVDebugTest : TestApplication {
  QVDebugTest() {
    addLibraryModules();
    configQV->debug = true;
  }
  Group* line() { return dynamic_cast<Group*>(app().stage.child(app().stage.numChildren())); }
  // Needs an overlay on the stage, since line() is followed without a check.
  std::string rate() { return dynamic_cast<Group&>(*line()->child(5)).child(1)->label(); }
};

TEST_F(QVDebugTest, ShowsNothingInReleases) {
  configQV->debug = false;
  const std::size_t before = app().stage.numChildren();
  QVDebug->showFPS();
  EXPECT_EQ(app().stage.numChildren(), before);
  EXPECT_FALSE(QVDebug->isEnabled());
}

TEST_F(QVDebugTest, ShowsCurrentLowestAndMeanRate) {
  QVDebug->showFPS({.updateInterval = 60, .fontSize = 12});
  EXPECT_EQ(line()->child(1)->height(), 18);
  // One frame of 110 ms gives 1000 / 110 = 9.09 for all three numbers. The 60 frames of 20 ms that
  // follow give 50.
  advance(110, 110);
  EXPECT_EQ(rate(), "09/09/09 fps");
  advance(59 * 20 + 20, 20);
  EXPECT_EQ(rate(), "50/50/50 fps");  // the slow frame has left the ring of 60
  advance(2000);
  EXPECT_EQ(rate(), "60/60/60 fps");
  QVDebug->setEnabled(false);
  EXPECT_FALSE(line()->isVisible);
}

TEST_F(QVDebugTest, HidesAfterThreeQuickTaps) {
  QVDebug->showFPS();
  const auto tap = [this](double pause) {
    app().touches.feed(TouchPhase::kBegan, {3, 3});
    app().touches.feed(TouchPhase::kEnded, {3, 3});
    advance(pause);
  };
  for (int i = 0; i < 4; ++i) tap(1100);
  EXPECT_TRUE(line()->isVisible);
  // Three taps 900 ms apart hide the line, which four taps 1100 ms apart could not.
  for (int i = 0; i < 3; ++i) tap(900);
  EXPECT_FALSE(line()->isVisible);
}

TEST_F(QVDebugTest, KeysSwitchTheDrawMode) {
  QVDebug->addDebugToggles({.wireframe = "w"});
  const std::pair<const char*, DrawMode> kPresses[] = {
      {"w", DrawMode::kWireframe}, {"n", DrawMode::kHybrid}, {"v", DrawMode::kHybrid}, {"n", DrawMode::kDefault}};
  for (const auto& [key, mode] : kPresses) {
    app().keys.press(key);
    EXPECT_EQ(app().stage.drawMode, mode) << key;
  }
}

}  // namespace
