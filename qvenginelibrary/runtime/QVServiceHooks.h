#pragma once

#include <optional>
#include <string>

#include "Console.h"
#include "EntryPoint.h"
#include "Format.h"
#include "Handle.h"

/// One thing that happened, to be counted.
struct EventHit {
  std::string category{}, action{};
  std::optional<std::string> label{};
  std::optional<double> value{};
};

struct PurchaseHit {
  std::string productId{};
  double price = 0;
  std::string currencyCode{};
};

/// What the library asks of services that a build may lack. Each of them puts its own operation here when it loads;
/// until then nobody counts anything.
struct ServiceHooks {
  EntryPoint<void(const EventHit& hit)> sendEventHit{[](const EventHit&) {}};
  /// Something failed that the player should not notice. Until somebody counts it, the console shows it.
  EntryPoint<void(const std::string& description)> sendErrorHit{
      [](const std::string& description) { app().console.print(description); }};
  EntryPoint<void(const PurchaseHit& hit)> sendPurchaseHit{[](const PurchaseHit&) {}};
  /// For whoever finds out which advert brought the player.
  EntryPoint<void(const PurchaseHit& hit)> logPurchase{[](const PurchaseHit&) {}};
};

inline constexpr Handle<ServiceHooks> QVServiceHooks{"qvenginelibrary.QVServiceHooks"};

/// Has a failure counted; the text is a format for the values.
template <class... Given>
void reportFailure(const char* text, const Given&... arguments) {
  app().guard([&] { QVServiceHooks->sendErrorHit(formatText(text, arguments...)); });
}

/// Answers whether the function came to its end. An error is counted; its own text fills the last place of `text`.
template <class F, class... Given>
bool attempt(F&& function, const char* text, const Given&... arguments) {
  try {
    function();
    return true;
  } catch (const std::exception& error) {
    reportFailure(text, arguments..., error.what());
    return false;
  }
}
