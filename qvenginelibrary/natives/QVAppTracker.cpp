#include "QVAppTracker.h"

#include "QVConfiguration.h"

PurchaseTracker::PurchaseTracker() {
  const std::string key =
      gameConfiguration<QVAppTrackerConfig>("QVAppTrackerConfig").value_or(QVAppTrackerConfig()).developerKey;
  if (configQV->debug || key.empty()) return;
  bridge = NativeBridge::ifThere("QVNAppTracker");
  if (!bridge) return;
  bridge.call("init", key, configQV->appstoreID);
  QVServiceHooks->logPurchase.replace([](const PurchaseHit& hit) {
    if (QVAppTracker.isLoaded()) QVAppTracker->logPurchase(hit);
  });
}

bool PurchaseTracker::logPurchase(const PurchaseHit& hit) const {
  return bridge.call("logPurchase", hit.productId, hit.price, hit.currencyCode).holds();
}
