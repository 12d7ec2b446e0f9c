#include "DummyNetworks.h"

#include <cmath>

#include "AdCloseButton.h"
#include "Format.h"
#include "LivingGroup.h"
#include "NativeInterface.h"
#include "QVAds.h"
#include "QVBackKeyListeners.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVMath.h"
#include "QVScreenDimensions.h"
#include "QVText.h"
#include "Random.h"
#include "Shapes.h"

namespace {

constexpr double kGrey = 0.5, kBlack = 0;
constexpr double kBannerWidth = 320, kBannerHeight = 50, kBannerFont = 30;

constexpr double kInterstitialFont = 40, kPartOfDiagonal = 0.8;
constexpr int kShortestWait = 1500, kLongestWait = 2500;  // milliseconds

constexpr double kTitleFont = 30, kTitleUp = 20, kCountdownFont = 20, kCountdownDown = 20;
constexpr double kVideoWait = 2000, kSlideTime = 250, kSecond = 1000;
constexpr int kSecondsToReward = 5;

Ref<Text> newBlackText(const Text::Params& params) {
  const auto text = QVText->newText(params);
  text->fill = kBlack;
  return text;
}

void openHomePage() {
  const auto config = gameConfiguration<QVAdsConfig>("QVAdsConfig");
  if (config) app().native.openUrl(config->homePage);
}

/// Covers the whole screen until the player closes it.
class DummyPage : public LivingGroup {
 public:
  DummyPage() {
    const auto backdrop = insert(make<Rect>(centerX, centerY, screenWidth, screenHeight));
    backdrop->fill = kGrey;
    backdrop->addListener("touch", *this, [this](const TouchEvent& touch) {
      if (touch.phase == TouchPhase::kEnded) tapped();
      return true;
    });
  }

  void show() {
    app().stage.insert(Ref<DisplayObject>(this));
    gameObject_start();
  }
  void close() {
    if (isDestroyed()) return;
    const Ref<DummyPage> self(this);
    destroy();
    closed();
  }

 protected:
  virtual void tapped() {}
  virtual void closed() = 0;
  void onStart() override {
    QVBackKeyListeners->insertBackKeyListener(*this, [this] { close(); });
  }
  void onStop() override { QVBackKeyListeners->removeBackKeyListener(*this); }

  void insertCloseButton() {
    insert(newAdCloseButton("btCloseAdvert", [this] { close(); }));
  }
};

/// What a dummy network has ready: a page that nobody has inserted yet.
template <class Page>
struct DummyAd final : PreparedAd {
  explicit DummyAd(const std::string& onlyScreen = {}) : PreparedAd(onlyScreen), page(make<Page>(onlyScreen)) {}
  const Ref<Page> page;
};

class InterstitialPage final : public DummyPage {
 public:
  explicit InterstitialPage(const std::string& screen) {
    const double width = screenWidth, height = screenHeight;
    const auto text = insert(newBlackText({.text = "Dummy Interstitial Ad\n" + screen,
                                           .x = centerX,
                                           .y = centerY,
                                           .width = kPartOfDiagonal * std::hypot(width, height),
                                           .fontSize = kInterstitialFont,
                                           .align = Alignment::kCentre}));
    text->rotation = -std::atan2(height, width) * kRadiansToDegrees;
    text->isHitTestable = false;
    insertCloseButton();
  }
  Callback<> onClose;

 protected:
  void tapped() override {
    if (platform->simulator) return;
    openHomePage();
    close();
  }
  void closed() override { onClose(); }
};

class VideoPage final : public DummyPage {
 public:
  explicit VideoPage(const std::string&) {
    insert(newBlackText(
        {.text = "Dummy Interstitial Video", .x = centerX, .y = centerY - kTitleUp, .fontSize = kTitleFont}));
    countdown = insert(newBlackText({.x = centerX, .y = centerY + kCountdownDown, .fontSize = kCountdownFont}));
    insertCloseButton();
  }
  Callback<bool> onClose;

 protected:
  void onStart() override {
    DummyPage::onStart();
    QVNotification->notify(kQVWillBlockUI);
    x = screenWidth;
    transitionTo(*this, {.x = 0, .time = kSlideTime}, "appear");
    updateTimeLeft(kSecondsToReward);
    startTimer(
        "countdown", kSecond, [this](const TimerEvent& event) { updateTimeLeft(kSecondsToReward - event.count); },
        kSecondsToReward);
  }
  void closed() override {
    delayedCall(0, [answer = onClose, earned = watched] { answer(earned); });
  }

 private:
  void updateTimeLeft(int seconds) {
    watched = seconds <= 0;
    countdown->setText(watched ? "Thanks for \"watching\"." : formatText("%d seconds left for reward", seconds));
  }

  Ref<Text> countdown;
  bool watched = false;
};

}  // namespace

// --- the banner ------------------------------------------------------------------------------------------------------

void DummyBanner::showBanner(const BannerPlace& place, Callback<bool> onLoaded) {
  banner = app().stage.insert(make<Group>());
  banner->x = place.x + (0.5 - place.anchorPoint.dx) * kBannerWidth;
  banner->y = place.y + (0.5 - place.anchorPoint.dy) * kBannerHeight;
  banner->insert(make<Rect>(0, 0, kBannerWidth, kBannerHeight))->fill = kGrey;
  banner->insert(newBlackText({.text = "Dummy Banner Ad", .fontSize = kBannerFont}));
  banner->addListener("touch", [](const TouchEvent& touch) {
    if (touch.phase == TouchPhase::kEnded) openHomePage();
    return true;
  });
  onLoaded(true);
}

void DummyBanner::hideBanner() {
  if (banner) std::exchange(banner, nullptr)->destroy();
}

// --- interstitials ---------------------------------------------------------------------------------------------------

void DummyInterstitial::prepareInterstitial(const std::string& screen, Answer answer) {
  if (const auto ready = getPreparedInterstitial(screen)) return answer(ready);
  const auto wait = static_cast<double>(app().random.whole(kShortestWait, kLongestWait));
  delayedCall(wait, [this, screen, answer] {
    const auto ad = make<DummyAd<InterstitialPage>>(screen);
    ad->page->onClose = onClose;
    prepared[screen] = ad;
    answer(ad);
  });
}

Ref<PreparedAd> DummyInterstitial::getPreparedInterstitial(const std::string& screen) {
  const auto found = prepared.find(screen);
  return found == prepared.end() ? nullptr : found->second;
}

void DummyInterstitial::displayInterstitial(const Ref<PreparedAd>& ad, const std::string&) {
  prepared.erase(ad->screen);
  if (const auto dummy = ad.as<DummyAd<InterstitialPage>>()) dummy->page->show();
}

bool DummyInterstitial::validateCache(const Ref<PreparedAd>& ad) {
  prepared.erase(ad->screen);
  return false;
}

// --- videos for a reward ---------------------------------------------------------------------------------------------

void DummyIncentivizedInterstitial::prepareIncentivizedInterstitial(Answer answer) {
  if (video) return answer(video);
  if (std::exchange(isPreparing, true)) return;
  delayedCall(kVideoWait, [this, answer] {
    isPreparing = false;
    video = make<DummyAd<VideoPage>>();
    answer(video);
  });
}

void DummyIncentivizedInterstitial::showIncentivizedInterstitial(const Ref<PreparedAd>& ad, Callback<bool> onClose) {
  if (!ad || ad != video) return;
  const auto dummy = std::exchange(video, nullptr).as<DummyAd<VideoPage>>();
  dummy->page->onClose = std::move(onClose);
  dummy->page->show();
}
