#include "QVInternet.h"

#include "Group.h"
#include "Http.h"
#include "QVConfiguration.h"
#include "QVDevices.h"

namespace {
constexpr Colour kPlaceholder{0.5};
}

Connectivity::Connectivity() {
  const auto config = gameConfiguration<QVInternetConfig>("QVInternetConfig").value_or(QVInternetConfig());
  app().http.request({.url = config.probeAddress}, [self = Weak<Connectivity>(this)](const HttpReply& reply) {
    if (const Ref<Connectivity> alive = self.lock()) alive->settle(!reply.isError);
  });
}

std::optional<bool> Connectivity::executeIfInternet(std::function<void()> ifReached, std::function<void()> ifNot) {
  if (internet) {
    *internet ? ifReached() : ifNot();
  } else {
    queue.push_back({std::move(ifReached), std::move(ifNot)});
  }
  return internet;
}

/// Whoever came last hears of it first.
void Connectivity::settle(bool isReached) {
  internet = isReached;
  while (!queue.empty()) {
    const Waiting next = std::move(queue.back());
    queue.pop_back();
    app().guard(isReached ? next.ifReached : next.ifNot);
  }
}

void Connectivity::showWebPopup(const Bounds& place, const std::string& url,
                                NativeInterface::WebRequestListener listener) {
  cancelWebPopup();
  if (platform->simulator) {
    const Point centre = place.centre();
    placeholder = app().stage.insert(make<Rect>(centre.x, centre.y, place.width(), place.height()));
    placeholder->fill = kPlaceholder;
    return;
  }
  page = app().native.newWebView(place, std::move(listener));
  page->request(url);
}

void Connectivity::cancelWebPopup() {
  if (const auto shown = std::exchange(placeholder, nullptr)) shown->destroy();
  if (const auto shown = std::exchange(page, nullptr)) shown->remove();
}
