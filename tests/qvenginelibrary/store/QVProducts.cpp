#include "QVProducts.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "QVCredits.h"
#include "QVTableToDisk.h"
#include "TestApplication.h"

using testing::UnorderedElementsAre;

namespace {

struct QVProductsTest : TestApplication {
  QVProductsTest() { startLibrary(); }
  void startLibrary() {
    addLibraryModules();
    app().modules.add("QVConfig.QVProductsConfig", [] {
      return Value(QVProductsConfig{{{.name = "noAds", .productId = "store.noads", .purchaseCredits = {{"ads", 100}}},
                                     {.name = "pack",
                                      .productId = "store.pack",
                                      .consumable = true,
                                      .purchaseCredits = {{"coins", 50}},
                                      .extraCredits = {{"gems", 3}},
                                      .chargeCredits = CreditList{{"stars", 10}}},
                                     {.name = "gift", .consumable = true, .chargeCredits = CreditList{}},
                                     {.name = "door"}}});
    });
  }
};

TEST_F(QVProductsTest, FindsItsProducts) {
  const auto pack = QVProducts->getProduct("pack");
  EXPECT_EQ(pack, QVProducts->getProduct("pack"));
  EXPECT_EQ(pack, QVProducts->getProductForId("store.pack"));
  EXPECT_FALSE(QVProducts->getProduct("nothing"));
  EXPECT_FALSE(QVProducts->getProductForId("nothing"));
  EXPECT_THAT(QVProducts->getIAPProductsList(), UnorderedElementsAre("store.pack", "store.noads"));
  EXPECT_TRUE(QVProducts->hasNonConsumableIAP());

  const auto other = make<Product>(ProductDescription{.name = "pack"});
  QVProducts->addNewProduct(other);
  EXPECT_EQ(QVProducts->getProduct("pack"), other);
}

TEST_F(QVProductsTest, AGameWithoutProducts) {
  restart();
  addLibraryModules();
  EXPECT_THROW(QVProducts->getProduct("pack"), Error);
  EXPECT_THROW(QVProducts->getIAPProductsList(), Error);
  EXPECT_FALSE(QVProducts->hasNonConsumableIAP());
}

TEST_F(QVProductsTest, WhatThePlayerCanAfford) {
  const auto pack = QVProducts->getProduct("pack"), gift = QVProducts->getProduct("gift"),
             door = QVProducts->getProduct("door");
  EXPECT_FALSE(pack->canBuyProductWithCredits());
  QVCredits->setCredits("stars", 10);
  EXPECT_TRUE(pack->canBuyProductWithCredits());
  EXPECT_TRUE(gift->canBuyProductWithCredits());
  EXPECT_FALSE(door->canBuyProductWithCredits());  // it has no price in credits

  EXPECT_EQ(pack->chargedCreditsOfType("stars"), 10);
  EXPECT_EQ(pack->purchasedCreditsOfType("gems"), 3);
  EXPECT_EQ(pack->quantityChargeCredit("coins"), std::nullopt);
  pack->chargeCredits = CreditList{{"coins", std::nullopt}, {"stars", 10}};
  EXPECT_THROW(pack->quantityChargeCredit("stars"), Error);
}

TEST_F(QVProductsTest, BuysSellsAndRefunds) {
  const auto pack = QVProducts->getProduct("pack");
  const auto owned = [] {
    return std::vector{QVCredits->getCredits("stars"), QVCredits->getCredits("coins"), QVCredits->getCredits("gems")};
  };
  QVProducts->buyProduct(*pack);  // the price is not looked at
  EXPECT_EQ(owned(), (std::vector<std::int64_t>{-10, 50, 3}));
  QVProducts->buyProduct(*pack, true);
  EXPECT_EQ(owned(), (std::vector<std::int64_t>{-10, 100, 6}));
  QVProducts->sellProduct(*pack);
  EXPECT_EQ(owned(), (std::vector<std::int64_t>{0, 50, 6}));
  QVProducts->refundProduct(*pack);
  EXPECT_EQ(owned(), (std::vector<std::int64_t>{10, 0, 3}));

  const Record counts = QVTableToDisk->read("QVProductsFile.json").value_or(Record());
  EXPECT_EQ(counts["pack"]["purchaseCount"], Value(2));
  EXPECT_EQ(counts["pack"]["sellingCount"], Value(2));
  EXPECT_EQ(counts.size(), 1u);
}

TEST_F(QVProductsTest, WhatGivesCreditsIsBoughtWhileTheyLast) {
  const auto noAds = QVProducts->getProduct("noAds"), door = QVProducts->getProduct("door");
  QVProducts->buyProduct(*noAds);
  QVProducts->buyProduct(*door);
  EXPECT_TRUE(noAds->alreadyBoughtProduct());
  EXPECT_TRUE(door->alreadyBoughtProduct());
  QVCredits->setCredits("ads", 0);
  door->resetPurchaseCount();
  EXPECT_FALSE(noAds->alreadyBoughtProduct());
  EXPECT_FALSE(door->alreadyBoughtProduct());
  EXPECT_EQ(noAds->getPurchaseCount(), 1);
}

TEST_F(QVProductsTest, DamagedCountsReadAsNone) {
  QVTableToDisk->write(
      {{"pack", "?"}, {"door", Record{{"purchaseCount", "3"}}}, {"noAds", Record{{"purchaseCount", 2}}}},
      "QVProductsFile.json");
  restart();
  startLibrary();
  EXPECT_EQ(QVProducts->getProduct("pack")->getPurchaseCount(), 0);
  EXPECT_EQ(QVProducts->getProduct("door")->getPurchaseCount(), 0);
  EXPECT_EQ(QVProducts->getProduct("noAds")->getPurchaseCount(), 2);
  QVProducts->buyProduct(*QVProducts->getProduct("pack"));
  EXPECT_EQ(QVProducts->getProduct("pack")->getPurchaseCount(), 1);
}

}  // namespace
