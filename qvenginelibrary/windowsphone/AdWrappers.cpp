#include "AdWrappers.h"

#include "Application.h"
#include "Modules.h"
#include "WindowsPhoneHost.h"

namespace {

/// Registers listeners for an event of the host. They hear one of its fields, or all.
auto listenerFor(std::string event, const char* field = nullptr) {
  return [event = std::move(event), field](Callable listener) {
    listenToHost(event, [listener, field](Record fields) { listener(field ? fields[field] : Value(fields)); });
  };
}

/// What all networks can do. The names of their events start alike.
Record operationsOf(const std::string& network, const char* bannerField = "success",
                    const char* closedEvent = "didCloseEvent") {
  const auto ask = [network](const char* request) { return [name = network + request] { return askHost(name); }; };
  const auto askWith = [network](const char* request, const char* field) {
    return [name = network + request, field](Value value) { return askHost(name, {{field, value}}); };
  };
  return {{"setAutorefresh", askWith("callSetAutorefresh", "enabled")},
          {"showBanner",
           [name = network + "callShowBanner"](Value x, Value y, Value onPhone) {
             return askHost(name, {{"x", x}, {"y", y}, {"onPhone", onPhone}});
           }},
          {"hideBanner", ask("callHideBanner")},
          {"cacheInterstitial", ask("callCacheInterstitial")},
          {"showInterstitial", ask("callShowInterstitial")},
          {"interstitialEnabled", askWith("callSetInterstitialEnabled", "enabled")},
          {"hasInterstitialReady", ask("callHasInterstitialReady")},
          {"registerBannerLoadedCallback", listenerFor(network + "bannerLoadedEvent", bannerField)},
          {"registerInterstitialLoadedCallback", listenerFor(network + "interstitialLoadedEvent", "success")},
          {"registerInterstitialClosedCallback", listenerFor(network + closedEvent)},
          {"registerBlockInterface", listenerFor(network + "willBlockUiEvent")},
          {"registerDidClickCallback", listenerFor(network + "didClickEvent")}};
}

auto initWithIds(const std::string& network) {
  return [name = network + "callInit"](Value bannerId, Value interstitialId) {
    return askHost(name, {{"bannerId", bannerId}, {"interstitialId", interstitialId}});
  };
}

}  // namespace

Value newInMobiWrapper() {
  Record network = operationsOf("WP8InMobi-", "type");
  network.set("init", [](Value appId) { return askHost("WP8InMobi-callInit", {{"appId", appId}}); });
  return network;
}

Value newSmaatoWrapper() {
  Record network = operationsOf("WP8Smaato-");
  network.set("init", [](Value publisherId, Value bannerId, Value interstitialId) {
    return askHost("WP8Smaato-callInit", {{"publisherId", numberOf(publisherId)},
                                          {"bannerId", numberOf(bannerId)},
                                          {"interstitialId", numberOf(interstitialId)}});
  });
  return network;
}

Value newVmaxWrapper() {
  Record network = operationsOf("WP8Vmax-");
  network.set("init", initWithIds("WP8Vmax-"));
  return network;
}

Value newAdxFactoryWrapper() {
  return Record{{"new", [last = 0]() mutable {
                   const std::string name = "WPAdx-" + std::to_string(++last);
                   Record network = operationsOf(name + "-", "success", "interstitialClosed");
                   network.set("id", last);
                   network.set("init", initWithIds(name + "-"));
                   askHost("WP8AdxFactory-new", {{"instanceName", name}});
                   app().modules.bind(name, network);
                   return name;
                 }}};
}
