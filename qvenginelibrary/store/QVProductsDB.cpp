#include "QVProductsDB.h"

DatabaseProducts::DatabaseProducts() : ProductTable({"purchaseCount", &ProductRow::purchaseCount, "INTEGER"}) {}

void DatabaseProducts::addNewProduct(const Ref<Product>& product) {
  const auto added = make<StoredProduct>(*product, make<ProductRow>());
  added->isTemporary = true;
  ProductTable::addNewProduct(added);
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
  if (!stored->isTemporary) save(*stored->row, product);
}
