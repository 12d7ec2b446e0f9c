#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Handle.h"
#include "NativeInterface.h"
#include "Shapes.h"

struct QVInternetConfig {
  std::string probeAddress{};  ///< a page of the web that can always be reached; without one there is no network
};

/// Finds out once, at its load, whether there is a network.
class Connectivity : public Counted {
 public:
  Connectivity();

  /// Calls one function or the other, as soon as it is known. Answers which; nothing as long as that is open.
  std::optional<bool> executeIfInternet(std::function<void()> ifReached, std::function<void()> ifNot);
  std::optional<bool> internet;

  // A page of the web over the game, one at a time. Simulators have a grey rectangle in its place.
  void showWebPopup(const Bounds& place, const std::string& url, NativeInterface::WebRequestListener listener = {});
  void cancelWebPopup();

 private:
  void settle(bool isReached);

  struct Waiting {
    std::function<void()> ifReached, ifNot;
  };
  std::vector<Waiting> queue;
  Ref<WebView> page;
  Ref<Rect> placeholder;
};

inline constexpr Handle<Connectivity> QVInternet{"qvenginelibrary.QVInternet"};
