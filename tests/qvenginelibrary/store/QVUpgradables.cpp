#include "QVUpgradables.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "NativeInterface.h"
#include "QVConfiguration.h"
#include "QVCredits.h"
#include "QVI18n.h"
#include "QVNotification.h"
#include "QVUpgradableItems.h"
#include "TestApplication.h"

namespace {

struct QVUpgradablesTest : TestApplication {
  QVUpgradablesTest() {
    addLibraryModules();
    QVStore.bind(StoreFlags{.google = true});
    app().modules.add("QVConfig.QVProductsConfig", [] {
      return Value(QVProductsConfig{{{.name = "boots2"}, {.name = "boots3"}, {.name = "boots4"}}});
    });
  }
  static UpgradeLevel pricedAt(std::int64_t coins) {
    return {.chargeCredits = std::map<std::string, UpgradePrice>{{"coins", {{"kCreditCoins", coins}}}}};
  }
};

TEST_F(QVUpgradablesTest, EachLevelHasItsPrice) {
  const auto sword = make<QVUpgradables>("sword", {.levels = {{}, pricedAt(10), pricedAt(30)}});
  int upgrades = 0;
  QVNotification->register_(kQVUpgradableDidUpgradeNotification, [&](Ref<QVUpgradables> upgraded) {
    EXPECT_EQ(upgraded, sword);
    ++upgrades;
  });
  EXPECT_EQ(sword->getLevel(), 1);
  EXPECT_EQ(sword->getMaxLevel(), 3);
  EXPECT_EQ(sword->getNextLevelPrice("coins"), (UpgradePrice{{"kCreditCoins", 10}}));
  EXPECT_FALSE(sword->canUpgradeWithCurrency("coins"));

  QVCredits->setCredits("kCreditCoins", 45);
  EXPECT_TRUE(sword->canUpgradeWithCurrency("coins"));
  EXPECT_FALSE(sword->canUpgradeWithCurrency("pearls"));
  EXPECT_TRUE(sword->upgrade("pearls"));  // the shop says that it lacks them
  EXPECT_EQ(app().native.alert()->message, QVI18n->t("QVShop No Credits Description"));

  EXPECT_TRUE(sword->upgrade("coins"));
  EXPECT_TRUE(sword->upgrade("coins"));
  EXPECT_FALSE(sword->upgrade("coins"));
  EXPECT_EQ(upgrades, 2);
  EXPECT_EQ(sword->getLevel(), 3);
  EXPECT_EQ(QVCredits->getCredits("kCreditCoins"), 5);
  sword->resetLevel();
  EXPECT_EQ(sword->getLevel(), 1);
}

TEST_F(QVUpgradablesTest, OneRuleForAllLevels) {
  const auto shield =
      make<QVUpgradables>("shield", {.levels = {pricedAt(1), pricedAt(2)},
                                     .chargeCredits =
                                         [](const QVUpgradables&, const std::string& currency, int level) {
                                           return UpgradePrice{{currency, level * 100}};
                                         },
                                     .info =
                                         [](const QVUpgradables&, int level) {
                                           return Record{{"strength", level * 2}};
                                         },
                                     .maxLevel = 5});
  EXPECT_EQ(shield->getPriceForLevel(5, "gems"), (UpgradePrice{{"gems", 500}}));
  EXPECT_EQ(shield->getPriceForLevel(6, "gems"), std::nullopt);
  EXPECT_EQ((*shield->getNextLevelInfo())["strength"], Value(4));
  EXPECT_EQ(shield->getInfoForLevel(6), std::nullopt);
}

TEST_F(QVUpgradablesTest, LevelsThatAreProducts) {
  const UpgradableItem boots{.name = "boots",
                             .levels = {{{"speed", 1}},
                                        {{"product", "boots2"}, {"speed", 2}},
                                        {{"product", "boots3"}, {"speed", 4}},
                                        {{"product", "boots4"}}}};
  EXPECT_EQ(QVUpgradableItems::getCurrentLevelForItem(boots), (QVUpgradableItems::CurrentLevel{1, 4}));
  for (const char* name : {"boots2", "boots3"}) QVProducts->buyProduct(*QVProducts->getProduct(name));
  const Record item = *QVUpgradableItems::getItem(boots);
  EXPECT_EQ(item["currentLevel"], Value(3));
  EXPECT_EQ(item["maxLevel"], Value(4));
  EXPECT_EQ(item["speed"], Value(4));
  EXPECT_EQ(item["name"], Value("boots"));
  EXPECT_EQ(QVUpgradableItems::getItemLevel(boots, 5), std::nullopt);
}

}  // namespace
