#include "QVDummyStore.h"

#include "Calendar.h"
#include "Clock.h"
#include "Console.h"
#include "NativeInterface.h"
#include "QVConfiguration.h"
#include "QVProducts.h"
#include "Random.h"

namespace {

constexpr double kLoadingDelay = 2000;
constexpr int kShortestAnswer = 250, kLongestAnswer = 750;
constexpr double kPrice = 12.34, kPriceInMillionths = 12'340'000;
constexpr char kShownPrice[] = "R$ 12,34";
constexpr int kBuyButton = 1;

double answerTime() { return static_cast<double>(app().random.whole(kShortestAnswer, kLongestAnswer)); }

void dispatchSystemEvent(const char* type) {
  SystemEvent event(type);
  app().events.dispatch(event);
}

}  // namespace

bool DummyStore::isMeantToBeUsed() { return configQV->debug && QVStore->dummystore; }

void DummyStore::init(Store, TransactionListener listener) {
  app().console.print("WARNING: using QVDummyStore");
  isConsumable.clear();
  transactionListener = std::move(listener);
}

void DummyStore::loadProducts(const std::vector<std::string>& productList, ProductsListener listener) {
  for (const std::string& identifier : productList) {
    if (const auto product = QVProducts->getProductForId(identifier)) isConsumable[identifier] = product->consumable;
  }
  startTimer(kLoadingDelay + answerTime(), [this, listener = std::move(listener)] {
    Record products;
    for (const auto& [identifier, consumable] : isConsumable) {
      products.append(Record{{"title", "Product '" + identifier + "'"},
                             {"description", "N/A"},
                             {"price", kPrice},
                             {"priceAmountMicros", kPriceInMillionths},
                             {"localizedPrice", kShownPrice},
                             {"productIdentifier", identifier}});
    }
    listener(products);
  });
}

void DummyStore::purchase(const std::string& productId) {
  startTimer(answerTime(), [this, productId] { confirm(productId); });
}

/// The screen of a real store suspends the program.
void DummyStore::confirm(const std::string& productId) {
  dispatchSystemEvent("suspend");
  app().native.showAlert("QVDummyStore", "Confirm purchase for '" + productId + "'", {"Buy", "Cancel"},
                         [store = Ref<DummyStore>(this), productId](const AlertEvent& answer) {
                           dispatchSystemEvent("resume");
                           store->deliver(answer.index == kBuyButton ? "purchased" : "cancelled", productId);
                         });
}

void DummyStore::restore() {
  startTimer(answerTime(), [this] {
    for (const auto& [identifier, consumable] : isConsumable) {
      if (!consumable) deliver("restored", identifier);
    }
  });
}

void DummyStore::deliver(const char* state, const std::string& productId) const {
  transactionListener(
      {{"state", state}, {"productIdentifier", productId}, {"date", dateText("%c", localTime(app().clock.wall()))}});
}
