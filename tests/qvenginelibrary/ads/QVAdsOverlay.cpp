#include "QVAdsOverlay.h"

#include "AdsTest.h"
#include "QVProducts.h"
#include "QVShop.h"
#include "Touches.h"

namespace {

using testing::HasSubstr;
using testing::Not;

struct QVAdsOverlayTest : AdsTest {
  QVAdsOverlayTest() {
    app().modules.bind("QVConfig.QVAdsConfig", QVAdsConfig{.removeAdsProductName = "freedom", .noAdsCredit = kNoAds});
    app().modules.add("QVConfig.QVProductsConfig", [] {
      return Value(QVProductsConfig{
          .products = {{.name = "freedom", .productId = "freedom", .purchaseCredits = {{kNoAds, 100}}}}});
    });
    QVAds->showFullWebView = [this] { isPageShown = true; };
    QVAds->hideFull = [this] { isPageShown = false; };
  }
  void open() {
    app().scenes.showOverlay(kAdsOverlay, {.time = 0});
    advance(100);
  }
  void tap(Point place) {
    app().touches.feed(TouchPhase::kBegan, place);
    app().touches.feed(TouchPhase::kEnded, place);
    advance(100);
  }
  static std::string tree() { return app().stage.describe(); }
  bool isPageShown = false;
};

TEST_F(QVAdsOverlayTest, OffersFreedomOfAdvertsToThoseWithoutIt) {
  open();
  EXPECT_TRUE(isPageShown);
  app().draw();
  EXPECT_THAT(tree(), HasSubstr("Remove Ads"));
  tap({300, 460});
  EXPECT_FALSE(isPageShown);
  advance(600);

  open();
  tap({50, 460});
  QVNotification->notify(kNotificationDidNotBuy, std::nullopt);
  EXPECT_FALSE(isPageShown) << "whatever comes of the purchase";
  advance(600);

  QVCredits->setCredits(kNoAds, 100);
  open();
  EXPECT_THAT(tree(), Not(HasSubstr("Remove Ads")));
}

}  // namespace
