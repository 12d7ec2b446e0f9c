#include "IAPWrapper.h"

#include "HostTest.h"
#include "QVWindowsPhoneIAP.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(HostTest, TheStoreOfTheHost) {
  for (const char* request : {"InitStore", "LoadOnlineProducts", "PurchaseProduct", "FinishTransaction"}) {
    serve(std::string("WP8IAP-call") + request);
  }
  std::string heard;
  const auto store = make<WindowsPhoneStore>();
  EXPECT_TRUE(store->canMakePurchases());
  for (int i = 0; i < 2; ++i) {
    store->init(Store::kMicrosoft, [&](const Record& sold) { heard += sold["productIdentifier"].get("") + " "; });
  }
  store->loadProducts({"coins"}, [&](const Record&) { heard += "first list "; });
  store->loadProducts({"coins"},
                      [&](const Record& products) { heard += std::to_string(products.length()) + " listed "; });
  report("WP8IAP-loadedProductsEvent", {{"products", Record::list({Record{{"productIdentifier", "coins"}}})}});
  takeAsked();

  store->purchase("coins");
  EXPECT_THAT(takeAsked(), IsEmpty());
  advance(20);
  EXPECT_THAT(takeAsked(), ElementsAre(R"(WP8IAP-callPurchaseProduct {"productId":"coins"})"));
  const Record transaction{{"state", "purchased"}, {"productIdentifier", "coins"}};
  report("WP8IAP-transactionEvent", {{"transaction", transaction}});
  EXPECT_EQ(heard, "1 listed coins ") << "each is delivered once";
  store->finishTransaction(transaction);
  EXPECT_THAT(takeAsked(), ElementsAre(R"(WP8IAP-callFinishTransaction {"productId":"coins"})"));
}

}  // namespace
