#include "QVStoreRedirector.h"

#include "Http.h"
#include "NativeInterface.h"
#include "QVBuildSettingsInfo.h"
#include "QVConfigSelectorByStore.h"
#include "QVConfiguration.h"

void StoreRedirector::redirect(const StorePage& page) const {
  const std::optional<Store> store = QVConfigSelectorByStore->getCurrentStore();
  if (!store || store == Store::kMicrosoft) return;
  if (app().native.showAppStorePopup({.appId = page.appleID,
                                      .packageName = page.bundleID,
                                      .nookAppEAN = page.nookAppEAN,
                                      .supportedStores = {nameOf(*store)}})) {
    return;
  }
  if (store != Store::kAmazon || page.bundleID.empty()) return;
  const auto configuration = gameConfiguration<QVStoreRedirectorConfig>("QVStoreRedirectorConfig");
  if (!configuration || configuration->amazonHost.empty()) return;
  app().native.openUrl("http://" + configuration->amazonHost + "/gp/mas/dl/android?p=" + escapeUrl(page.bundleID));
}

void StoreRedirector::redirect() const {
  redirect({.appleID = configQV->appstoreID,
            .bundleID = QVBuildSettingsInfo->bundleId.value_or(""),
            .nookAppEAN = configQV->nookAppEAN.value_or("")});
}
