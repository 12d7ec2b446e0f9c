#pragma once

#include "LibraryModules.h"
#include "StyleSheet.h"
#include "TestApplication.h"

struct BarTest : TestApplication {
  BarTest() { addLibraryModules(); }

  static ImageParams picture(double width, double height) {
    return {.name = "Icon.png", .width = width, .height = height};
  }
  /// A bar as a screen shows it.
  template <class T>
  static Ref<T> show(typename T::Params params) {
    return app().stage.insert(make<T>(std::move(params)));
  }
};
