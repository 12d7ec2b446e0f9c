#pragma once

#include <functional>
#include <string>

#include "LivingGroup.h"
#include "StyleSheet.h"

class QVContentWebview;
struct WebRequestEvent;
class WebView;

struct QVContentWebviewParams {
  std::string title{};
  StyleOf<TextStyle> titleStyle = TextStyle{.size = 20, .color = Colour(1)};
  std::string link{};
  /// Hears each address that the page asks for, and answers whether it may load it. An error code tells that a load was
  /// cancelled.
  std::function<bool(QVContentWebview& page, const WebRequestEvent& request)> urlRequestListener{};
  Callback<QVContentWebview&> onClose{};
};

/// A page of the web over the whole screen, with a title and a button that closes it. It lies on no stack: started, it
/// stands above all screens, and it is gone for good once it has closed, as it does when a page can't be loaded.
///
///     make<QVContentWebview>({.title = "More Games", .link = address})->gameObject_start();
class QVContentWebview : public LivingGroup {
 public:
  using Params = QVContentWebviewParams;
  explicit QVContentWebview(const Params& params);

  void finish() { gameObject_stop(); }

 protected:
  ~QVContentWebview() override;

 private:
  void onStart() override;
  void onStop() override;
  void insertHeader();
  bool urlRequest(const WebRequestEvent& request);
  void leaveWithError();

  const Params params;
  Ref<WebView> view;
};
