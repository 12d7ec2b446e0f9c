#include "WPDisplayWrapper.h"

#include "HostTest.h"
#include "QVScreenDimensions.h"
#include "Screen.h"
#include "Shapes.h"

namespace {

using testing::HasSubstr;

struct WPDisplayWrapperTest : HostTest {
  WPDisplayWrapperTest() {
    app().events.addListener("WP8-Display.SetBackgroundRendering",
                             [this](const HostEvent& event) { isRendering = event.fields["enable"].holds(); });
    app().events.addListener("WP8-Display.TryCaptureScreen", [this](const HostEvent& event) {
      ++attempts;
      region = {event.fields["xMin"].get(-1.0), event.fields["yMin"].get(-1.0), event.fields["xMax"].get(-1.0),
                event.fields["yMax"].get(-1.0)};
      return attempts == successAt;
    });
  }
  bool isRendering = true;
  int attempts = 0, successAt = 3;
  Bounds region;
};

TEST_F(WPDisplayWrapperTest, TheFileIsThereAfterSomeFrames) {
  int written = 0;
  WPDisplayWrapper->save(nullptr, "screen.png");
  WPDisplayWrapper->waitForFile([&] { ++written; });
  EXPECT_FALSE(isRendering);
  advance(200);
  EXPECT_EQ(attempts, 3);
  EXPECT_EQ(written, 1);
  EXPECT_TRUE(WPDisplayWrapper->isFileAvailable());
  EXPECT_TRUE(isRendering);
  EXPECT_EQ(region.xMax, 0) << "the whole screen";

  const auto box = app().stage.insert(make<Rect>(screenLeft + 10, screenTop + 20, 20, 40));
  successAt = 4;
  WPDisplayWrapper->save(box.get(), "box.png");
  advance(20);
  const double scale = app().screen.pixelHeight / app().screen.visibleHeight;
  EXPECT_NEAR(region.xMin, 0, 1e-9);
  EXPECT_NEAR(region.yMax, 40 * scale, 1e-9);
}

TEST_F(WPDisplayWrapperTest, APictureThatNeverComesIsGivenUp) {
  successAt = -1;
  WPDisplayWrapper->save(nullptr, "screen.png");
  advance(3000);
  EXPECT_EQ(attempts, 60);
  EXPECT_TRUE(isRendering);
  EXPECT_FALSE(WPDisplayWrapper->isFileAvailable());
}

}  // namespace
