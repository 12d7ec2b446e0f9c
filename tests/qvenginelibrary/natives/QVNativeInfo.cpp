#include "QVNativeInfo.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "PlugIns.h"
#include "QVActivityIndicator.h"
#include "QVScreenDimensions.h"
#include "TestApplication.h"

using testing::HasSubstr;
using testing::StartsWith;

namespace {

struct Bridges : TestApplication {
  void restartAs(const char* machine, double width, double height) {
    ApplicationSettings settings = testSettings();
    settings.facts = SystemFacts::ofMachine(machine);
    settings.facts->windowWidth = width;
    settings.facts->windowHeight = height;
    restart(settings);
    addLibraryModules();
  }
};

TEST_F(Bridges, TurnContentUnitsIntoNativeOnes) {
  struct Case {
    const char* machine;
    double width, height, density;
    Point scale, size, place;  ///< of a view of 320 x 50, and of a point 150 right and 30 down
  };
  const Case cases[] = {
      {"android", 640, 960, 240, {0.75, 0.75}, {240, 37.5}, {200, 40}},
      {"iphone", 640, 960, 326, {1, 1}, {320, 50}, {150, 30}},
      {"ipad", 1600, 2400, 264, {0.4, 0.4}, {128, 20}, {375, 75}},
      {"ipad", 800, 1200, 132, {0.4, 0.4}, {128, 20}, {375, 75}},
      {"windowsphone", 640, 960, 200, {0.5, 0.5}, {320, 50}, {300, 60}},
  };
  for (const Case& given : cases) {
    SCOPED_TRACE(given.machine);
    restartAs(given.machine, given.width, given.height);
    app().facts.displayDensity = given.density;
    const auto expectPoint = [](Point found, Point expected) {
      EXPECT_DOUBLE_EQ(found.x, expected.x);
      EXPECT_DOUBLE_EQ(found.y, expected.y);
    };
    expectPoint(QVNativeInfo->calculateEngineToNativeScale(), given.scale);
    expectPoint(QVNativeInfo->convertEngineSizeToNative(320, 50), given.size);
    expectPoint(QVNativeInfo->convertEnginePointToNative({screenLeft + 150, screenTop + 30}), given.place);
  }
}

TEST_F(Bridges, DoWithoutAMissingPlugIn) {
  restartAs("android", 320, 480);
  EXPECT_EQ(QVNativeInfo->getAdvertisingId(), std::nullopt);
  EXPECT_EQ(takePrinted(), "Engine Enterprise: QVNNativeInfo missing.\n");
  EXPECT_THAT(QVNativeInfo->getUserAgent(), HasSubstr("iPhone"));
  EXPECT_FALSE(QVNativeInfo->hasAppInstalled("another.game"));
  EXPECT_EQ(takePrinted(), "");
}

TEST_F(Bridges, AskTheirPlugIn) {
  restartAs("android", 320, 480);
  std::string agent = "Native";
  app().plugIns.add("QVNNativeInfo", {{"getUserAgent", [&] { return agent; }},
                                      {"getAdvertisingId", [] { return "id"; }},
                                      {"hasAppInstalled", [](std::string bundle) { return bundle == "installed"; }},
                                      {"convertEnginePointToNative", [](double x, double y) {
                                         return Record{{"x", y}, {"y", x}};
                                       }}});
  EXPECT_EQ(QVNativeInfo->getUserAgent(), "Native");
  agent = "";
  EXPECT_THAT(QVNativeInfo->getUserAgent(), HasSubstr("Nexus One"));
  EXPECT_EQ(QVNativeInfo->getAdvertisingId(), "id");
  EXPECT_TRUE(QVNativeInfo->hasAppInstalled("installed"));
  EXPECT_FALSE(QVNativeInfo->hasAppInstalled("missing"));
  EXPECT_EQ(QVNativeInfo->convertEnginePointToNative({1, 2}), (Point{2, 1}));
}

TEST_F(Bridges, NewerAndroidsShowADialogueWhileThePlayerWaits) {
  for (const char* version : {"4.4", "5.0"}) {
    restartAs("android", 320, 480);
    app().facts.systemVersion = version;
    bool isDialogueShown = false;
    app().plugIns.add("QVNProgressDialogue",
                      {{"setActivityIndicator", [&](bool isShown) { isDialogueShown = isShown; }}});
    (void)*QVActivityIndicator;
    app().native.setActivityIndicator(true);
    EXPECT_EQ(isDialogueShown, version == std::string("5.0"));
    EXPECT_EQ(app().native.isActivityIndicatorShown(), version == std::string("4.4"));
    QVActivityIndicator->setActivityIndicator(false);
    EXPECT_FALSE(isDialogueShown || app().native.isActivityIndicatorShown());
  }
}

}  // namespace
