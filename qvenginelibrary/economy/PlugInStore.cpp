#include "PlugInStore.h"

#include "PlugIns.h"

PlugInStore::PlugInStore(const char* plugInName) : plugIn(app().plugIns.find(plugInName)) {}

Callable PlugInStore::transactionsFor(TransactionListener listener) {
  return Callable([store = Weak<PlugInStore>(this), listener = std::move(listener)](const Value& event) {
    if (const Ref<PlugInStore> alive = store.lock()) listener(event["transaction"].get(Record()));
  });
}

Record PlugInStore::listOf(const std::vector<std::string>& texts) { return Record::list({texts.begin(), texts.end()}); }

void PlugInStore::init(Store currentStore, TransactionListener listener) {
  call("init", nameOf(currentStore), transactionsFor(std::move(listener)));
}

void PlugInStore::loadProducts(const std::vector<std::string>& productList, ProductsListener listener) {
  call("loadProducts", listOf(productList),
       Callable([listener = std::move(listener)](const Value& event) { listener(event["products"].get(Record())); }));
}

bool PlugInStore::consumePurchase(const std::string& productId) {
  call("consumePurchase", productId);
  return has("consumePurchase");
}
