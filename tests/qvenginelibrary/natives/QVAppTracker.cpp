#include "QVAppTracker.h"

#include "PlugIns.h"
#include "Stored.h"

namespace {

TEST_F(Stored, PurchasesOfReleasedGamesAreReported) {
  for (const bool isDebug : {false, true}) {
    restart();
    addLibraryModules();
    app().modules.bind("configQV", LibraryConfiguration{.debug = isDebug, .appstoreID = "5"});
    configure("QVAppTrackerConfig", QVAppTrackerConfig{.developerKey = "key"});
    std::string told;
    app().plugIns.add("QVNAppTracker", {{"init", [&](std::string key, std::string id) { told += key + id; }},
                                        {"logPurchase", [&](std::string product, double, std::string currency) {
                                           told += " " + product + currency;
                                           return true;
                                         }}});
    QVAppTracker.load();
    QVServiceHooks->logPurchase({.productId = "coins", .price = 1, .currencyCode = "EUR"});
    EXPECT_EQ(told, isDebug ? "" : "key5 coinsEUR");
    EXPECT_EQ(QVAppTracker->logPurchase({}), !isDebug);
  }
}

}  // namespace
