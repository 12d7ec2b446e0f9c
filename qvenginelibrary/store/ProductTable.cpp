#include "ProductTable.h"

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

Ref<Product> fromRow(const Ref<ProductRow>& row) {
  if (!row) return {};
  ProductDescription product{.name = row->name.value_or(""),
                             .consumable = row->consumable.value_or(false),
                             .purchaseCredits = toCredits(row->purchaseCredits.value_or(Record())),
                             .extraCredits = toCredits(row->extraCredits.value_or(Record())),
                             .disableAnalytics = row->disableAnalytics.value_or(false),
                             .limitRestore = row->limitRestore.value_or(false)};
  if (row->chargeCredits) product.chargeCredits = toCredits(*row->chargeCredits);
  if (!row->productId.value_or("").empty()) product.productId = *row->productId;
  return make<StoredProduct>(std::move(product), row);
}

}  // namespace

ProductTable::ProductTable(const PersistentClass<ProductRow>::Column& own)
    : rows("Product", {{"id", &ProductRow::id, "INTEGER PRIMARY KEY"},
                       {"purchaseCredits", &ProductRow::purchaseCredits, "CHAR"},
                       {"extraCredits", &ProductRow::extraCredits, "CHAR"},
                       {"chargeCredits", &ProductRow::chargeCredits, "CHAR"},
                       {"productId", &ProductRow::productId, "CHAR"},
                       {"consumable", &ProductRow::consumable, "CHAR"},
                       {"disableAnalytics", &ProductRow::disableAnalytics, "CHAR"},
                       {"name", &ProductRow::name, "CHAR"},
                       own}) {
  rows.establish_connection(QVDB->path);
  rows.tryToCreateTable();
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "exit") rows.close_connection();
  });
  QVProducts.bind(Ref<ProductCatalogue>(this));
}

Ref<Product> ProductTable::getProduct(const std::string& productName) {
  for (const Ref<Product>& product : added) {
    if (product->name == productName) return product;
  }
  return fromRow(rows.find_by(&ProductRow::name, productName)());
}

Ref<Product> ProductTable::getProductForId(const std::string& productId) {
  if (productId.empty()) return {};
  for (const Ref<Product>& product : added) {
    if (product->productId == productId) return product;
  }
  return fromRow(rows.find_by(&ProductRow::productId, productId)());
}

std::vector<Ref<Product>> ProductTable::stored() {
  std::vector<Ref<Product>> products;
  auto next = rows.find();
  while (const Ref<ProductRow> row = next()) products.push_back(fromRow(row));
  return products;
}

std::vector<Ref<Product>> ProductTable::all() {
  std::vector<Ref<Product>> products = stored();
  products.insert(products.begin(), added.begin(), added.end());
  return products;
}

void ProductTable::addNewProduct(const Ref<Product>& product) {
  std::erase_if(added, [&](const Ref<Product>& other) { return other->name == product->name; });
  added.push_back(product);
}

bool ProductTable::alreadyBoughtProduct(const Product& product) const {
  return product.purchaseCredits.empty() || ProductCatalogue::alreadyBoughtProduct(product);
}

void ProductTable::createDB(const std::vector<ProductDescription>& productsTable) {
  for (const ProductDescription& product : productsTable) {
    const auto row = make<ProductRow>();
    row->purchaseCount = 0;
    save(*row, product);
  }
}

void ProductTable::save(ProductRow& row, const ProductDescription& product) {
  row.name = product.name;
  row.purchaseCredits = toRecord(product.purchaseCredits);
  row.extraCredits = toRecord(product.extraCredits);
  if (product.chargeCredits) row.chargeCredits = toRecord(*product.chargeCredits);
  if (product.productId) row.productId = *product.productId;
  row.consumable = product.consumable;
  row.disableAnalytics = product.disableAnalytics;
  row.limitRestore = product.limitRestore;
  rows.save(row);
}
