#include "PlugInStore.h"

Callable PlugInStore::transactionsFor(TransactionListener listener) {
  return Callable([store = Weak<PlugInStore>(this), listener = std::move(listener)](const Value& event) {
    if (const Ref<PlugInStore> alive = store.lock()) listener(event["transaction"].get(Record()));
  });
}

Record PlugInStore::listOf(const std::vector<std::string>& texts) { return Record::list({texts.begin(), texts.end()}); }

void PlugInStore::init(Store currentStore, TransactionListener listener) {
  plugIn.call("init", nameOf(currentStore), transactionsFor(std::move(listener)));
}

void PlugInStore::loadProducts(const std::vector<std::string>& productList, ProductsListener listener) {
  plugIn.call("loadProducts", listOf(productList), Callable([listener = std::move(listener)](const Value& event) {
                listener(event["products"].get(Record()));
              }));
}

bool PlugInStore::consumePurchase(const std::string& productId) {
  plugIn.call("consumePurchase", productId);
  return plugIn.has("consumePurchase");
}
