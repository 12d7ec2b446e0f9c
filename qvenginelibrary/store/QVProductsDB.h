#pragma once

#include "Persistent.h"
#include "QVProducts.h"

/// A product as a row of the object database.
struct ProductRow : PersistentObject {
  Attribute<std::int64_t> id;
  Attribute<Record> purchaseCredits, extraCredits, chargeCredits;
  Attribute<std::string> productId;
  Attribute<bool> consumable, disableAnalytics;
  Attribute<std::string> name;
  Attribute<std::int64_t> purchaseCount;
};

/// A product that knows its row, or one that was added for this run of the program only.
class StoredProduct final : public Product {
 public:
  StoredProduct(ProductDescription described, Ref<ProductRow> kept)
      : Product(std::move(described)), row(std::move(kept)) {}
  /// What gives no credits counts as bought from the start.
  bool alreadyBoughtProduct() const override { return purchaseCredits.empty() || Product::alreadyBoughtProduct(); }

  const Ref<ProductRow> row;
  bool isTemporary = false;
};

/// The catalogue of products, kept in the object database instead of the game's configuration. It takes the place of
/// the other one when it loads.
class DatabaseProducts final : public ProductCatalogue {
 public:
  DatabaseProducts();

  // A product that was added at run time comes before a stored one of the same name.
  Ref<Product> getProduct(const std::string& productName) override;
  Ref<Product> getProductForId(const std::string& productId) override;
  std::vector<std::string> getIAPProductsList() override;
  bool hasNonConsumableIAP() override;
  /// Keeps a copy until the program ends.
  void addNewProduct(const Ref<Product>& product) override;
  int getPurchaseCount(const Product& product) const override;
  void resetPurchaseCount(Product& product) override;

  /// Stores products, beside those that are there already.
  void createDB(const std::vector<ProductDescription>& productsTable);

 private:
  void countPurchase(Product& product) override;
  void countSale(Product&) override {}  // there is no column for them
  void setPurchaseCount(Product& product, int count);
  std::vector<Ref<Product>> all();

  PersistentClass<ProductRow> rows;
  std::vector<Ref<StoredProduct>> temporaryProducts;
};

inline constexpr Handle<DatabaseProducts> QVProductsDB{"qvenginelibrary.QVProductsDB"};
