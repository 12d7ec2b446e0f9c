#include "QVAmazonIAP.h"

namespace {

bool isBought(const Value& status) { return status == Value("SUCCESSFUL") || status == Value("ALREADY_ENTITLED"); }

}  // namespace

void AmazonStore::init(Store, TransactionListener listener) {
  plugIn.call("init", Callable([store = Weak<AmazonStore>(this), listener = std::move(listener)](const Value& event) {
                const Ref<AmazonStore> alive = store.lock();
                if (!alive) return;
                listener({{"state", isBought(event["status"]) ? "purchased" : "cancelled"},
                          {"productIdentifier", event["prodId"]},
                          {"requestId", event["requestId"]},
                          {"userId", event["userId"]},
                          {"purchaseToken", event["purchaseToken"]}});
              }));
}

void AmazonStore::loadProducts(const std::vector<std::string>& productList, ProductsListener listener) {
  plugIn.call("loadItems", listOf(productList), Callable([listener = std::move(listener)](Arguments products) {
                listener(Record::list({products.begin(), products.end()}));
              }));
}
