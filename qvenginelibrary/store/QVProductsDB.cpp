#include "QVProductsDB.h"

#include <algorithm>

#include "QVDB.h"

namespace {

Record toRecord(const CreditList& credits) {
  Record list;
  for (const CreditAmount& credit : credits) {
    list.append(Record{{"name", credit.name}, {"quantity", credit.quantity}});
  }
  return list;
}

CreditList toCredits(const Record& list) {
  CreditList credits;
  for (const Value& entry : list.items()) {
    credits.push_back({entry["name"].get(""), entry["quantity"].as<std::int64_t>()});
  }
  return credits;
}

void describe(ProductRow& row, const ProductDescription& product) {
  row.name = product.name;
  row.purchaseCredits = toRecord(product.purchaseCredits);
  row.extraCredits = toRecord(product.extraCredits);
  if (product.chargeCredits) row.chargeCredits = toRecord(*product.chargeCredits);
  if (product.productId) row.productId = *product.productId;
  row.consumable = product.consumable;
  row.disableAnalytics = product.disableAnalytics;
}

Ref<Product> fromRow(const Ref<ProductRow>& row) {
  if (!row) return {};
  ProductDescription product{.name = row->name.value_or(""),
                             .consumable = row->consumable.value_or(false),
                             .purchaseCredits = toCredits(row->purchaseCredits.value_or(Record())),
                             .extraCredits = toCredits(row->extraCredits.value_or(Record())),
                             .disableAnalytics = row->disableAnalytics.value_or(false)};
  if (row->chargeCredits) product.chargeCredits = toCredits(*row->chargeCredits);
  if (!row->productId.value_or("").empty()) product.productId = *row->productId;
  return make<StoredProduct>(std::move(product), row);
}

}  // namespace

DatabaseProducts::DatabaseProducts()
    : rows("Product", {{"id", &ProductRow::id, "INTEGER PRIMARY KEY"},
                       {"purchaseCredits", &ProductRow::purchaseCredits, "CHAR"},
                       {"extraCredits", &ProductRow::extraCredits, "CHAR"},
                       {"chargeCredits", &ProductRow::chargeCredits, "CHAR"},
                       {"productId", &ProductRow::productId, "CHAR"},
                       {"consumable", &ProductRow::consumable, "CHAR"},
                       {"disableAnalytics", &ProductRow::disableAnalytics, "CHAR"},
                       {"name", &ProductRow::name, "CHAR"},
                       {"purchaseCount", &ProductRow::purchaseCount, "INTEGER"}}) {
  rows.establish_connection(QVDB->path);
  rows.tryToCreateTable();
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "exit") rows.close_connection();
  });
  QVProducts.bind(Ref<ProductCatalogue>(this));
}

Ref<Product> DatabaseProducts::getProduct(const std::string& productName) {
  for (const Ref<StoredProduct>& product : temporaryProducts) {
    if (product->name == productName) return product;
  }
  return fromRow(rows.find_by(&ProductRow::name, productName)());
}

Ref<Product> DatabaseProducts::getProductForId(const std::string& productId) {
  for (const Ref<StoredProduct>& product : temporaryProducts) {
    if (product->productId == productId) return product;
  }
  return fromRow(rows.find_by(&ProductRow::productId, productId)());
}

std::vector<Ref<Product>> DatabaseProducts::all() {
  std::vector<Ref<Product>> products(temporaryProducts.begin(), temporaryProducts.end());
  auto next = rows.find();
  while (const Ref<ProductRow> row = next()) products.push_back(fromRow(row));
  return products;
}

std::vector<std::string> DatabaseProducts::getIAPProductsList() {
  std::vector<std::string> identifiers;
  for (const Ref<Product>& product : all()) {
    if (product->productIsIAP()) identifiers.push_back(*product->productId);
  }
  return identifiers;
}

bool DatabaseProducts::hasNonConsumableIAP() {
  return std::ranges::any_of(
      all(), [](const Ref<Product>& product) { return product->productIsIAP() && !product->consumable; });
}

void DatabaseProducts::addNewProduct(const Ref<Product>& product) {
  const auto added = make<StoredProduct>(*product, make<ProductRow>());
  added->isTemporary = true;
  std::erase_if(temporaryProducts, [&](const Ref<StoredProduct>& other) { return other->name == added->name; });
  temporaryProducts.push_back(added);
}

void DatabaseProducts::createDB(const std::vector<ProductDescription>& productsTable) {
  for (const ProductDescription& product : productsTable) {
    const auto row = make<ProductRow>();
    describe(*row, product);
    row->purchaseCount = 0;
    rows.save(*row);
  }
}

int DatabaseProducts::getPurchaseCount(const Product& product) const {
  const auto* const stored = dynamic_cast<const StoredProduct*>(&product);
  return stored ? static_cast<int>(stored->row->purchaseCount.value_or(0)) : 0;
}

void DatabaseProducts::countPurchase(Product& product) { setPurchaseCount(product, getPurchaseCount(product) + 1); }
void DatabaseProducts::resetPurchaseCount(Product& product) { setPurchaseCount(product, 0); }

void DatabaseProducts::setPurchaseCount(Product& product, int count) {
  auto* const stored = dynamic_cast<StoredProduct*>(&product);
  if (!stored) return;
  stored->row->purchaseCount = count;
  if (stored->isTemporary) return;
  describe(*stored->row, product);
  rows.save(*stored->row);
}
