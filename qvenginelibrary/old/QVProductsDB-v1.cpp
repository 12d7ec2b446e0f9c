#include "QVProductsDB-v1.h"

ProductsV1::ProductsV1() : ProductTable({"limitRestore", &ProductRow::limitRestore, "CHAR"}) {}

bool ProductsV1::alreadyBoughtProduct(const Product& product) const {
  return !product.consumable && ProductTable::alreadyBoughtProduct(product);
}

std::int64_t ProductsV1::purchasedCreditsOfType(const Product& product, const std::string& creditName) const {
  return product.purchaseCredits.empty() ? 0 : ProductTable::purchasedCreditsOfType(product, creditName);
}
