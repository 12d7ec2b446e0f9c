#include "DesktopPlugIns.h"

#include <set>
#include <string>

#include "Application.h"
#include "Keyring.h"
#include "NativeInterface.h"
#include "PlugIns.h"

namespace {

// What every product of the sandbox costs.
constexpr double kPrice = 0.99;
constexpr double kPriceInMillionths = 990'000;
constexpr const char* kShownPrice = "$0.99";
constexpr const char* kCurrency = "USD";

// The store's own codes.
constexpr int kCancelledByPlayer = -1005;
constexpr int kAlreadyOwned = 7;

constexpr int kBuyButton = 1;

class SandboxStore : public Counted {
 public:
  void start(Callable callback) { listener = std::move(callback); }

  void loadProducts(const Record& identifiers, Callable answer) const {
    Record products;
    for (const Value& identifier : identifiers.items()) {
      products.append(Record{{"title", identifier},
                             {"description", "A product of the sandbox"},
                             {"price", kPrice},
                             {"localizedPrice", kShownPrice},
                             {"productIdentifier", identifier},
                             {"priceAmountMicros", kPriceInMillionths},
                             {"priceCurrencyCode", kCurrency}});
    }
    app().native.answerLater([answer = std::move(answer), products] { answer(Record{{"products", products}}); });
  }

  void purchase(const std::string& product) {
    if (owned.contains(product)) return fail(product, kAlreadyOwned, "The product is already owned.");
    app().native.showAlert("Sandbox store", product + "\n" + kShownPrice + " (nothing is charged)", {"Buy", "Cancel"},
                           [store = Ref<SandboxStore>(this), product](const AlertEvent& answer) {
                             if (answer.index != kBuyButton) {
                               return store->fail(product, kCancelledByPlayer, "The purchase was cancelled.");
                             }
                             store->owned.insert(product);
                             store->report("purchased", product);
                           });
  }

  void restore() {
    for (const std::string& product : owned) report("restored", product);
  }

  void consume(const Record& products) {
    for (const Value& product : products.items()) {
      owned.erase(product.get(""));
      report("consumed", product.get(""));
    }
  }

 private:
  void report(const std::string& state, const std::string& product) const {
    send(Record{{"state", state}, {"productIdentifier", product}, {"isError", false}});
  }
  void fail(const std::string& product, int type, const std::string& message) const {
    send(Record{{"state", "failed"},
                {"productIdentifier", product},
                {"isError", true},
                {"errorType", type},
                {"errorString", message}});
  }
  void send(Record transaction) const {
    app().native.answerLater([store = Ref<const SandboxStore>(this), transaction = std::move(transaction)] {
      if (store->listener) (*store->listener)(Record{{"transaction", transaction}});
    });
  }

  std::optional<Callable> listener;
  std::set<std::string> owned;
};

Record sandboxStore() {
  const auto store = make<SandboxStore>();
  return {{"init", [store](Callable listener) { store->start(std::move(listener)); }},
          {"loadProducts",
           [store](Record identifiers, Callable answer) { store->loadProducts(identifiers, std::move(answer)); }},
          {"purchase", [store](std::string product) { store->purchase(product); }},
          {"restore", [store] { store->restore(); }},
          {"finishTransaction", [] {}},
          {"consumePurchase", [store](Record products) { store->consume(products); }}};
}

Record invisiblePlusOneButton() {
  return {{"init", [] {}}, {"createPlusOneButton", [] {}}, {"removePlusOneButton", [] {}}};
}

}  // namespace

void addDesktopPlugIns(PlugIns& plugIns) {
  plugIns.add(kBillingPlugIn, sandboxStore());
  plugIns.add("QVNGooglePlus", invisiblePlusOneButton());
  if (!app().settings.isFake) plugIns.add(kKeyringPlugIn, desktopKeyring());
}
