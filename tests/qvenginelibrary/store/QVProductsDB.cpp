#include "QVProductsDB.h"

#include <gmock/gmock.h>

#include "QVCredits.h"
#include "Stored.h"

using testing::ElementsAre;

namespace {

const std::vector<ProductDescription> kTable = {
    {.name = "pack", .productId = "store.pack", .consumable = true, .purchaseCredits = {{"coins", 50}}},
    {.name = "life", .consumable = true, .purchaseCredits = {{"lives", 1}}, .chargeCredits = CreditList{{"coins", 30}}},
    {.name = "door", .chargeCredits = CreditList{}}};

struct QVProductsDBTest : Stored {
  QVProductsDBTest() {
    start("device");
    QVProductsDB->createDB(kTable);
  }
};

TEST_F(QVProductsDBTest, TakesThePlaceOfTheCatalogue) {
  QVProducts->buyProduct(*QVProducts->getProductForId("store.pack"), true);
  QVProducts->buyProduct(*QVProducts->getProduct("life"));
  EXPECT_EQ(QVCredits->getCredits("coins"), 20);
  EXPECT_FALSE(QVProducts->getProduct("life")->hasEnoughChargedCredits());
  EXPECT_FALSE(QVProducts->getProduct("nothing"));

  start("device");
  (void)*QVProductsDB;
  EXPECT_EQ(QVProducts->getProduct("life")->getPurchaseCount(), 1);
  EXPECT_EQ(QVProducts->getProduct("life")->chargedCreditsOfType("coins"), 30);
  // What lasts and gives no credits counts as bought.
  EXPECT_FALSE(QVProducts->getProduct("door")->canBuyProductWithCredits());
}

TEST_F(QVProductsDBTest, AMissingTableIsToldByItsFirstUse) {
  start("device");
  std::filesystem::remove(pathOf("data.db"));
  const auto other = make<Database>(pathOf("data.db"));
  other->execute("BEGIN EXCLUSIVE");
  takePrinted();
  (void)*QVProductsDB;
  EXPECT_EQ(takePrinted(), "");
  other->close();
  EXPECT_THROW(QVProducts->getProduct("pack"), Error);
  EXPECT_THAT(takePrinted(), testing::StartsWith("stack traceback:"));
}

TEST_F(QVProductsDBTest, ProductsForThisRunOnly) {
  QVProducts->addNewProduct(make<Product>(ProductDescription{.name = "pack", .productId = "store.pack"}));
  const auto pack = QVProducts->getProduct("pack");
  EXPECT_FALSE(pack->consumable);
  QVProducts->buyProduct(*pack, true);
  EXPECT_EQ(QVProducts->getProduct("pack")->getPurchaseCount(), 1);
  EXPECT_THAT(QVProducts->getIAPProductsList(), ElementsAre("store.pack", "store.pack"));

  start("device");
  (void)*QVProductsDB;
  EXPECT_TRUE(QVProducts->getProduct("pack")->consumable);
  EXPECT_EQ(QVProducts->getProduct("pack")->getPurchaseCount(), 0);
}

TEST_F(QVProductsDBTest, APriceWithoutAQuantityIsAnError) {
  QVProductsDB->createDB({{.name = "odd", .chargeCredits = CreditList{{"gems", std::nullopt}, {"coins", 1}}}});
  EXPECT_THROW(QVProducts->getProduct("odd")->quantityChargeCredit("coins"), Error);
  EXPECT_EQ(QVProducts->getProduct("pack")->quantityChargeCredit("coins"), std::nullopt);
}

}  // namespace
