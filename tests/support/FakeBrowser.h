#pragma once

#include <string>
#include <vector>

#include "Application.h"
#include "Geometry.h"
#include "NativeInterface.h"

/// A page that shows nothing, and asks for what the test has it ask.
struct FakeView : WebView {
  void request(const std::string& url) override { addresses.push_back(url); }
  void remove() override { isRemoved = true; }
  /// Whether it may load the address.
  bool asks(const std::string& url, int errorCode = 0) const {
    WebRequestEvent event(url, errorCode);
    return listener(event).holds();
  }

  Bounds place;
  NativeInterface::WebRequestListener listener;
  std::vector<std::string> addresses;
  bool isRemoved = false;
};

/// Opens such pages in the place of the system's browser, as long as the application runs.
struct FakeBrowser {
  FakeBrowser() {
    app().native.fakeWebView = [this](const Bounds& place, NativeInterface::WebRequestListener listener) {
      view = make<FakeView>();
      view->place = place;
      view->listener = std::move(listener);
      return view;
    };
  }
  Ref<FakeView> view;  ///< the last one
};
