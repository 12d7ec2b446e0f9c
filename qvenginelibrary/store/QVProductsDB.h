#pragma once

#include "ProductTable.h"

/// The catalogue in the object database, which also counts the purchases.
class DatabaseProducts final : public ProductTable {
 public:
  DatabaseProducts();

  std::vector<std::string> getIAPProductsList() override { return identifiersOf(all()); }
  /// Keeps a copy until the program ends.
  void addNewProduct(const Ref<Product>& product) override;
  int getPurchaseCount(const Product& product) const override;
  void resetPurchaseCount(Product& product) override;

 private:
  void countPurchase(Product& product) override;
  void countSale(Product&) override {}  // there is no column for them
  void setPurchaseCount(Product& product, int count);
};

inline constexpr Handle<DatabaseProducts> QVProductsDB{"qvenginelibrary.QVProductsDB"};
