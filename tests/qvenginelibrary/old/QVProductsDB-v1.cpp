#include "QVProductsDB-v1.h"

#include <gmock/gmock.h>

#include "QVCredits.h"
#include "QVProductsDB.h"
#include "QVRequire.h"
#include "Stored.h"

using testing::ElementsAre;

namespace {

const std::vector<ProductDescription> kTable = {
    {.name = "noAds", .productId = "store.noads", .purchaseCredits = {{"ads", 100}}, .limitRestore = true},
    {.name = "life",
     .consumable = true,
     .purchaseCredits = {{"lives", 1}},
     .extraCredits = {{"gems", 3}},
     .chargeCredits = CreditList{{"coins", 300}}},
    {.name = "bonus", .consumable = true, .extraCredits = {{"gems", 3}}}};

/// A game written for the first version, which asks for it by name.
struct ProductsV1Test : Stored {
  ProductsV1Test() { startGame(); }
  void startGame() {
    start("device");
    configure("QVProductsConfig", QVProductsConfig{{{.name = "today"}}});
    QVRequire.load();
  }
  void loadOld() { ASSERT_TRUE(app().modules.require("QVProductsDB-v1").peek<ProductsV1>()); }
};

TEST_F(ProductsV1Test, TakesThePlaceOfTheCatalogue) {
  EXPECT_TRUE(QVProducts->getProduct("today"));
  EXPECT_FALSE(exists("data.db"));
  loadOld();
  EXPECT_FALSE(QVProducts->getProduct("today"));
  QVProductsDB_v1->createDB(kTable);

  const auto life = QVProducts->getProduct("life");
  QVProducts->buyProduct(*life);
  EXPECT_EQ(QVCredits->getCredits("coins"), -300);
  QVProducts->buyProduct(*life, true);
  EXPECT_EQ(QVCredits->getCredits("coins"), -300);
  EXPECT_EQ(QVCredits->getCredits("lives"), 2);
  EXPECT_EQ(life->purchasedCreditsOfType("gems"), 3);
  EXPECT_EQ(QVProducts->getProduct("bonus")->purchasedCreditsOfType("gems"), 0);

  startGame();
  EXPECT_TRUE(QVProducts->getProduct("today"));
  loadOld();
  EXPECT_TRUE(QVProducts->getProductForId("store.noads")->limitRestore);
  EXPECT_FALSE(QVProducts->getProductForId(""));
}

TEST_F(ProductsV1Test, CreditsTellWhatIsBought) {
  loadOld();
  QVProductsDB_v1->createDB(kTable);
  const auto noAds = QVProducts->getProduct("noAds"), life = QVProducts->getProduct("life");
  EXPECT_EQ(noAds->getPurchaseCount(), 0);
  QVCredits->setCredits("ads", 1);  // wherever it came from
  EXPECT_TRUE(noAds->alreadyBoughtProduct());
  EXPECT_EQ(noAds->getPurchaseCount(), 1);

  QVCredits->setCredits("lives", 5);
  EXPECT_FALSE(life->alreadyBoughtProduct());
  EXPECT_EQ(life->getPurchaseCount(), 0);
  EXPECT_FALSE(life->canBuyProductWithCredits());
  QVCredits->setCredits("coins", 300);
  EXPECT_TRUE(life->canBuyProductWithCredits());
}

TEST_F(ProductsV1Test, AddedProductsHideStoredOnes) {
  loadOld();
  QVProductsDB_v1->createDB(kTable);
  const auto added = make<Product>(ProductDescription{.name = "noAds", .productId = "other.noads"});
  QVProducts->addNewProduct(added);
  added->consumable = true;  // the caller's own product is kept, not a copy
  EXPECT_EQ(QVProducts->getProduct("noAds"), added);
  EXPECT_EQ(QVProducts->getProductForId("other.noads"), added);
  EXPECT_FALSE(added->alreadyBoughtProduct());
  EXPECT_THAT(QVProducts->getIAPProductsList(), ElementsAre("store.noads"));
}

TEST_F(ProductsV1Test, SharesItsTableWithTodaysVersion) {
  QVProductsDB->createDB({{.name = "pack", .productId = "x' OR '1'='1", .consumable = true}});
  QVProducts->buyProduct(*QVProducts->getProduct("pack"), true);
  loadOld();  // the table lacks a column
  QVProductsDB_v1->createDB(kTable);
  EXPECT_TRUE(QVProducts->getProduct("noAds")->limitRestore);
  EXPECT_FALSE(QVProducts->getProduct("pack")->limitRestore);
  EXPECT_FALSE(QVProducts->getProductForId("' OR '1'='1"));
  EXPECT_TRUE(QVProducts->getProductForId("x' OR '1'='1"));

  startGame();
  QVProductsDB.load();
  EXPECT_EQ(QVProducts->getProduct("pack")->getPurchaseCount(), 1);
  EXPECT_EQ(QVProducts->getProduct("noAds")->getPurchaseCount(), 0);
}

}  // namespace
