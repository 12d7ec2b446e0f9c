#include "QVGooglePlus.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "PlugIns.h"
#include "QVConfiguration.h"
#include "QVScreenDimensions.h"
#include "TestApplication.h"

namespace {

using testing::HasSubstr;
using testing::Not;

struct QVGooglePlusTest : TestApplication {
  void start(const StoreFlags& store, bool isDebug, bool hasPlugIn) {
    restart(testSettings());
    addLibraryModules();
    app().modules.bind("QVStore", store);
    app().modules.bind("configQV", LibraryConfiguration{.debug = isDebug, .androidBundle = "game"});
    shown.clear();
    if (hasPlugIn) {
      app().plugIns.add("QVNGooglePlus", {{"createPlusOneButton",
                                           [this](double x, double y, double size, double annotation) {
                                             shown = {x, y, size, annotation};
                                           }},
                                          {"removePlusOneButton", [this] { shown.clear(); }}});
    } else {
      app().plugIns = PlugIns();
    }
  }
  static bool hasRectangle() { return app().stage.describe().find("rectangle") != std::string::npos; }

  std::vector<double> shown;
};

TEST_F(QVGooglePlusTest, EachBuildHasItsOwnButton) {
  constexpr StoreFlags kGoogle{.google = true}, kAmazon{.amazon = true};
  const struct {
    StoreFlags store;
    bool isDebug, hasPlugIn, showsNative, showsRectangle;
  } kCases[] = {{kAmazon, false, true, false, false},
                {kGoogle, false, true, true, false},
                {kGoogle, false, false, false, true},
                {kGoogle, true, true, true, true},
                {kAmazon, true, false, false, true}};
  for (const auto& build : kCases) {
    SCOPED_TRACE(&build - kCases);
    start(build.store, build.isDebug, build.hasPlugIn);
    for (int i = 0; i < 2; ++i) QVGooglePlus->newPlusOneButton({.x = screenLeft, .y = screenTop});
    EXPECT_EQ(!shown.empty(), build.showsNative);
    EXPECT_EQ(hasRectangle(), build.showsRectangle);
    EXPECT_EQ(QVGooglePlus->isVisible(), build.showsNative || build.showsRectangle);
    QVGooglePlus->removePlusOneButton();
    EXPECT_TRUE(shown.empty());
    EXPECT_FALSE(hasRectangle());
  }
}

TEST_F(QVGooglePlusTest, StandsWhereItIsPut) {
  start({.google = true}, false, true);
  QVGooglePlus->newPlusOneButton({.x = screenLeft,
                                  .y = screenTop,
                                  .size = PlusOneButton::ButtonSizeTall,
                                  .annotationType = PlusOneButton::AnnotationTypeBubble,
                                  .anchorX = 1,
                                  .anchorY = 0.5});
  EXPECT_EQ(shown, (std::vector<double>{-50, -30, 2, 1}));
}

}  // namespace
