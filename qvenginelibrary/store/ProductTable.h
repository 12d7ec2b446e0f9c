#pragma once

#include "Persistent.h"
#include "QVProducts.h"

/// A product as a row of the object database.
struct ProductRow : PersistentObject {
  Attribute<std::int64_t> id;
  Attribute<Record> purchaseCredits, extraCredits, chargeCredits;
  Attribute<std::string> productId;
  Attribute<bool> consumable, disableAnalytics, limitRestore;
  Attribute<std::string> name;
  Attribute<std::int64_t> purchaseCount;
};

/// A product that knows its row.
class StoredProduct final : public Product {
 public:
  StoredProduct(ProductDescription described, Ref<ProductRow> kept)
      : Product(std::move(described)), row(std::move(kept)) {}

  const Ref<ProductRow> row;
  bool isTemporary = false;  ///< it was added for this run of the program only
};

/// A catalogue of products that is kept in the object database, in the table "product", instead of the game's
/// configuration. It takes the place of the other one when it loads.
class ProductTable : public ProductCatalogue {
 public:
  // A product that was added at run time comes before a stored one of the same name.
  Ref<Product> getProduct(const std::string& productName) override;
  Ref<Product> getProductForId(const std::string& productId) override;
  bool hasNonConsumableIAP() override { return ProductCatalogue::hasNonConsumableIAP(all()); }
  /// Keeps it until the program ends.
  void addNewProduct(const Ref<Product>& product) override;
  /// What gives no credits counts as bought from the start.
  bool alreadyBoughtProduct(const Product& product) const override;

  /// Stores products, beside those that are there already.
  void createDB(const std::vector<ProductDescription>& productsTable);

 protected:
  /// Each of these catalogues has a column that the others lack.
  explicit ProductTable(const PersistentClass<ProductRow>::Column& own);
  std::vector<Ref<Product>> stored();
  std::vector<Ref<Product>> all();
  void save(ProductRow& row, const ProductDescription& product);

 private:
  PersistentClass<ProductRow> rows;
  std::vector<Ref<Product>> added;
};
