#include "QVInterstitialHTML.h"

#include <algorithm>
#include <cctype>

#include "AdCloseButton.h"
#include "Files.h"
#include "QVScreenDimensions.h"
#include "QVString.h"
#include "QVTimer.h"
#include "QVTouchLocker.h"

namespace {

constexpr char kPageFile[] = "interstitialHTML.html";
constexpr double kMargin = 22;
constexpr double kFollowDelay = 10;  // the page is not to end inside its own call

/// As in the forms of web pages.
std::string encode(const std::string& text) {
  std::string encoded;
  for (const char c : text) {
    if (c == ' ') {
      encoded += '+';
    } else if (c == '\n') {
      encoded += "%0D%0A";
    } else if (std::isalnum(static_cast<unsigned char>(c))) {
      encoded += c;
    } else {
      constexpr char kDigits[] = "0123456789ABCDEF";
      const auto byte = static_cast<unsigned char>(c);
      encoded += {'%', kDigits[byte / 16], kDigits[byte % 16]};
    }
  }
  return encoded;
}

/// Whether an advert may open the address outside the game: a page of the web, or one in a store's own program.
bool leadsToWebOrStore(const std::string& url) {
  constexpr const char* kStores[] = {"market://", "itms-apps://", "amzn://", "ms-windows-store:"};
  const std::string address = lowerCase(url);
  const auto isStart = [&](const char* start) { return address.starts_with(start); };
  return !withoutWebScheme(address).empty() || std::ranges::any_of(kStores, isStart);
}

/// The folder for temporary files is private to this program.
std::string pageAddress() { return "file://" + app().files.path(kPageFile, Directory::kTemporary).value_or(""); }

}  // namespace

void InterstitialHTML::init(const Record& networkParams, Callback<> didClick, Callback<> didClose) {
  requestUrl = networkParams["requestUrl"].get("");
  requestType = networkParams["requestType"].get("GET");
  requestParams.clear();
  for (const auto& [key, value] : networkParams["requestParams"].get(Record()).entries()) {
    requestParams[key.toText()] = value.toText();
  }
  didClickCallback = std::move(didClick);
  didCloseCallback = std::move(didClose);
}

// --- getting the page ------------------------------------------------------------------------------------------------

void InterstitialHTML::fetchPage(Callback<bool> onAnswer) {
  if (requestUrl.empty()) return onAnswer(false);
  std::string pairs;
  for (const auto& [key, value] : requestParams) pairs += key + "=" + encode(value) + "&";
  HttpRequest request{.url = requestUrl + "?" + pairs};
  if (requestType == "POST") {
    request = {.url = requestUrl,
               .method = requestType,
               .headers = {{"Content-Type", "application/x-www-form-urlencoded"}, {"Accept", "text/html"}},
               .body = pairs};
  }
  app().http.request(std::move(request), [onAnswer](const HttpReply& reply) {
    const bool isUsable = !reply.isError && !reply.response.empty();
    onAnswer(isUsable && app().files.write(kPageFile, Directory::kTemporary, reply.response));
  });
}

void InterstitialHTML::cacheScreen(const std::string&) {
  fetchPage([this](bool isReady) { isCached = isReady; });
}

void InterstitialHTML::showInterstitial(const std::string&, Callback<bool> loadedAd) {
  const auto show = [this, loadedAd](bool isReady) {
    loadedAd(isReady);
    if (isReady) showPage();
  };
  if (isCached) return show(true);
  fetchPage(show);
}

// --- showing it ------------------------------------------------------------------------------------------------------

void InterstitialHTML::showPage() {
  if (shown) return;
  shown = app().stage.insert(make<Group>());
  shown->insert(newGlobalLocker());
  shown->insert(newAdCloseButton("closeBtn", [this] { close(false); }));
  const Bounds place{screenLeft + kMargin, screenTop + kMargin, screenRight - kMargin, screenBottom - kMargin};
  page = app().native.newWebView(place, [this](const WebRequestEvent& request) { return follow(request.url); });
  page->request(pageAddress());
}

/// Answers whether the page itself is to load the address: only its own file, or a place in it.
bool InterstitialHTML::follow(const std::string& url) {
  if (!leadsToWebOrStore(url)) return url.substr(0, url.find('#')) == pageAddress();
  delayedCall(kFollowDelay, [this, url] {
    if (!shown) return;
    close(true);
    app().native.openUrl(url);
  });
  return false;
}

void InterstitialHTML::close(bool isFollowed) {
  std::exchange(page, nullptr)->remove();
  std::exchange(shown, nullptr)->destroy();
  const Callback<> tell = isFollowed ? didClickCallback : didCloseCallback;
  tell();
}
