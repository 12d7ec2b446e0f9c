#pragma once

#include <gmock/gmock.h>

#include "Keys.h"
#include "LibraryModules.h"
#include "QVContentStack.h"
#include "QVRequire.h"
#include "Stored.h"
#include "TouchablePlace.h"
#include "Touches.h"

/// A stack of contents over an empty screen.
struct ContentTest : Stored {
  explicit ContentTest(const std::string& environment = "simulator") {
    start(environment);
    QVStore.bind(StoreFlags{.google = true});
    QVRequire.load();
    stack = make<QVContentStack>();
    stack->gameObject_start();
  }
  ~ContentTest() override { stack = {}; }

  static void tap(Point place) {
    app().touches.feed(TouchPhase::kBegan, place);
    app().touches.feed(TouchPhase::kEnded, place);
  }
  static void tap(const std::string& name) { tap(placeToTouch(name)); }
  static bool isShown(const std::string& name) { return app().stage.describe().find(name) != std::string::npos; }
  static void pressBack() { app().keys.press("back"); }

  static constexpr double kAppearTime = 600;  ///< a little more than any content takes to come, or to go
  Ref<QVContentStack> stack;
};
