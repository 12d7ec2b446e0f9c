#pragma once

#include <functional>
#include <vector>

#include "QVNotification.h"

/// Lets an object hear notifications until it has had enough, or ends.
///
///     listen(kNotificationDidBuy, &MapHud::didBuyCallBack);   // void didBuyCallBack(const Ref<Product>& product)
class ListenerControls {
 protected:
  ListenerControls() = default;
  ~ListenerControls() = default;

  template <class... Payload, class Self, class Function>
  void listen(const Notification<Payload...>& notification, Function Self::*method) {
    Self& self = static_cast<Self&>(*this);
    QVNotification->register_(notification, self, method);
    ends.push_back([&self, notification, method] { QVNotification->deregister(notification, self, method); });
  }
  /// To anything that it has been told to listen to.
  void stopListening() {
    for (const auto& end : std::exchange(ends, {})) end();
  }

 private:
  std::vector<std::function<void()>> ends;
};
