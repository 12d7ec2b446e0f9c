#include "QVGoogleIAPv3.h"

#include "DesktopPlugIns.h"

GoogleStore::GoogleStore() : PlugInStore(kBillingPlugIn) {
  check(static_cast<bool>(plugIn), std::string("plug-in '") + kBillingPlugIn + "' not found");
}

void GoogleStore::init(Store, TransactionListener listener) {
  plugIn.call("init", transactionsFor([this, listener = std::move(listener)](const Record& transaction) {
                isBusy = false;
                listener(transaction);
              }));
}

void GoogleStore::purchase(const std::string& productId) {
  if (isBusy) return;
  isBusy = true;
  plugIn.call("purchase", productId);
}

bool GoogleStore::consumePurchase(const std::string& productId) {
  plugIn.call("consumePurchase", listOf({productId}));
  return true;
}
