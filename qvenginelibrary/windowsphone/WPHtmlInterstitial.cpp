#include "WPHtmlInterstitial.h"

#include "Files.h"
#include "Http.h"
#include "PlugInNetwork.h"
#include "QVUtil.h"
#include "WindowsPhoneHost.h"

namespace {

class HtmlInterstitial final : public AdNetwork {
 public:
  explicit HtmlInterstitial(std::string networkName)
      : id(std::move(networkName)), pageFile(escapeUrl(id) + ".html") {  // a plain name, whatever the id holds
    app().events.addListener("WP8-ClosedWebView-" + id, *this, &HtmlInterstitial::closed);
  }

  void init(const Record& networkParams, const AdListener& interstitialListener) override {
    if (interstitialListener.kind == AdKind::kInterstitial) listener = interstitialListener;
    targetUrl = networkParams["url"].get("");
  }

  /// One page is loaded, and shown ever after.
  void prepareInterstitial(const std::string&, Answer answer) override {
    pages.prepare({}, std::move(answer), [this] { download(); });
  }
  Ref<PreparedAd> getPreparedInterstitial(const std::string&) override { return pages.find(); }

  void displayInterstitial(const Ref<PreparedAd>&, const std::string&) override {
    isShown = true;
    askHost("WPShowWebView",
            {{"file", app().files.path(pageFile, Directory::kTemporary)}, {"moduleId", id}, {"targetUrl", targetUrl}});
  }

 private:
  void download() {
    app().http.request({.url = targetUrl}, [self = Weak<HtmlInterstitial>(this)](const HttpReply& reply) {
      const Ref<HtmlInterstitial> alive = self.lock();
      if (!alive) return;
      const bool isUsable = !reply.isError && !reply.response.empty();
      alive->pages.report(isUsable && app().files.write(alive->pageFile, Directory::kTemporary, reply.response).isDone);
    });
  }

  void closed() {
    if (std::exchange(isShown, false)) safeCall([this] { listener.onClose(); });
  }

  const std::string id, pageFile;
  std::string targetUrl;
  AdListener listener;
  LoadedAds pages;
  bool isShown = false;
};

}  // namespace

Ref<AdNetwork> HtmlInterstitials::getInstance(const std::string& networkName) {
  Ref<AdNetwork>& instance = instances[networkName];
  if (!instance) instance = make<HtmlInterstitial>(networkName);
  return instance;
}
