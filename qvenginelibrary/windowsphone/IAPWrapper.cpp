#include "IAPWrapper.h"

#include "QVTimer.h"
#include "WindowsPhoneHost.h"

namespace {

class HostStore : public Counted {
 public:
  /// A second start takes over: no purchase is to be delivered twice.
  Value init(Callable listener) {
    app().events.removeListener(transactions);
    transactions = listenToHost("WP8IAP-transactionEvent", std::move(listener));
    app().events.addListener("WP8IAP-loadedProductsEvent", *this, &HostStore::hearProducts);
    return askHost("WP8IAP-callInitStore");
  }

  /// The host lists all products that there are, to whoever asked last.
  void loadProducts(Callable listener) {
    productsListener = std::move(listener);
    askHost("WP8IAP-callLoadOnlineProducts");
  }

 private:
  void hearProducts(const HostEvent& event) {
    if (const auto listener = productsListener) (*listener)(event.fields);
  }

  ListenerId transactions = ListenerId::kNone;
  std::optional<Callable> productsListener;
};

}  // namespace

Value newIAPWrapper() {
  const auto store = make<HostStore>();
  return Record{{"canMakePurchases", true},
                {"init", [store](Value, Callable listener) { return store->init(std::move(listener)); }},
                {"loadProducts", [store](Value, Callable listener) { store->loadProducts(std::move(listener)); }},
                {"purchase",
                 [](Record productList) {
                   for (const Value& product : productList.items()) {
                     delayedCall(0, [product] { askHost("WP8IAP-callPurchaseProduct", {{"productId", product}}); });
                   }
                 }},
                {"restore", [] { delayedCall(0, [] { askHost("WP8IAP-callRestorePurchases"); }); }},
                {"finishTransaction",
                 [](Record transaction) {
                   askHost("WP8IAP-callFinishTransaction", {{"productId", transaction["productIdentifier"]}});
                 }},
                {"consumePurchase", [] {}}};
}
