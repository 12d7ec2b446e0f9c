#include "QVMoreGames.h"

#include "Console.h"
#include "Http.h"
#include "NativeInterface.h"
#include "QVAds.h"
#include "QVConfiguration.h"
#include "QVContentWebview.h"
#include "QVDevices.h"
#include "QVServiceHooks.h"
#include "QVTimer.h"
#include "WindowsPhoneHost.h"

namespace {

constexpr char kClosingAddress[] = "engine:close";
constexpr char kAppStoreScheme[] = "itms-apps://", kMarketScheme[] = "market://";
constexpr char kMarketPage[] = "market://details?id=";
constexpr char kIdMark[] = "?id=";

QVMoreGamesConfig readConfiguration() {
  const auto configuration = gameConfiguration<QVMoreGamesConfig>("QVMoreGamesConfig");
  if (!configuration) app().console.print("WARNING : QVMoreGamesConfig not found");
  return configuration.value_or(QVMoreGamesConfig());
}

/// The address in the store's own program of a page in the App Store; empty for any other address.
std::string appStoreAddress(const std::string& url, const std::string& host) {
  if (host.empty()) return {};
  const std::string start = host + "/";
  if (url.starts_with(kAppStoreScheme + start)) return url;
  const std::string_view rest = withoutWebScheme(url);
  return rest.starts_with(start) ? kAppStoreScheme + std::string(rest) : std::string();
}

/// As above, for the Android market.
std::string marketAddress(const std::string& url, const std::string& host) {
  const bool isOfWebPage = !host.empty() && withoutWebScheme(url).starts_with(host);
  const std::size_t mark = url.find(kIdMark);
  if ((!isOfWebPage && !url.starts_with(kMarketScheme)) || mark == std::string::npos) return {};
  const std::string id = url.substr(mark + sizeof kIdMark - 1);
  return kMarketPage + id.substr(0, id.find('?'));
}

}  // namespace

MoreGames::MoreGames() : config(readConfiguration()) { QVAds.load(); }

void MoreGames::open(const std::string& url) {
  QVServiceHooks->sendEventHit({.category = "QV-General", .action = "Opened More Games"});
  if (platform->winphone) {
    askHost("WP8-WPMoreGames");
    return;
  }
  QVNotification->notify(kMoreGamesOpenedNotification);
  if (QVAds->hasMoreGamesNetwork()) return QVAds->showMoreGames();
  openPage(url.empty() ? config.url : url);
}

void MoreGames::openPage(const std::string& url) {
  if (const auto previous = page.lock()) previous->finish();
  const auto opened = make<QVContentWebview>({.title = "More Games",
                                              .link = url + (QVStore->amazon ? "&store=amz" : ""),
                                              .urlRequestListener =
                                                  [this](QVContentWebview& shown, const WebRequestEvent& request) {
                                                    return request.errorCode == 0 && follow(shown, request.url);
                                                  },
                                              .onClose = [] { QVNotification->notify(kMoreGamesClosedNotification); }});
  page = Weak<QVContentWebview>(opened.get());
  opened->gameObject_start();
}

bool MoreGames::follow(QVContentWebview& opened, const std::string& url) const {
  const std::string inAppStore = appStoreAddress(url, config.appStoreHost);
  const std::string inStore = inAppStore.empty() ? marketAddress(url, config.playStoreHost) : inAppStore;
  if (inStore.empty() && !url.starts_with(kClosingAddress)) return true;
  delayedCall(1, [left = Ref<QVContentWebview>(&opened)] { left->finish(); });
  if (!inStore.empty()) app().native.openUrl(inStore);
  return false;
}
