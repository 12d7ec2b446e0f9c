#pragma once

#include "ProductTable.h"

/// The first version of the catalogue in the object database. It counts no purchases: what lasts is bought while the
/// player has any of each credit that it gives.
class ProductsV1 final : public ProductTable {
 public:
  ProductsV1();

  /// Only of the stored products.
  std::vector<std::string> getIAPProductsList() override { return identifiersOf(stored()); }
  bool alreadyBoughtProduct(const Product& product) const override;
  /// What gives nothing but extra credits gives none.
  std::int64_t purchasedCreditsOfType(const Product& product, const std::string& creditName) const override;
  /// 1 for what is bought, else 0.
  int getPurchaseCount(const Product& product) const override { return alreadyBoughtProduct(product); }
  void resetPurchaseCount(Product&) override {}

 private:
  void countPurchase(Product&) override {}
  void countSale(Product&) override {}
};

inline constexpr Handle<ProductsV1> QVProductsDB_v1{"qvenginelibrary.old.QVProductsDB-v1"};
