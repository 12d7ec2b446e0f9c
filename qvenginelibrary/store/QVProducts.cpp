#include "QVProducts.h"

#include <algorithm>

#include "QVConfiguration.h"
#include "QVCredits.h"

namespace {

constexpr char kCountsFile[] = "QVProductsFile.json";
constexpr char kPurchaseCount[] = "purchaseCount";
constexpr char kSellingCount[] = "sellingCount";

constexpr char kNotFoundByGetProduct[] = "ERROR : QVProduct : getProduct - QVProductsConfig not found!";
constexpr char kNotFoundByList[] = "ERROR : QVProduct : getIAPProductsList - QVProductsConfig not found!";
constexpr char kNoQuantity[] =
    "ERROR : QVProduct : quantityChargeCredits - no quantity found for a chargeCredit already defined";

bool playerHas(const CreditList& credits) {
  return std::ranges::all_of(credits, [](const CreditAmount& credit) {
    return QVCredits->getCredits(credit.name) >= credit.quantity.value_or(0);
  });
}

const CreditAmount* find(const CreditList& credits, const std::string& name) {
  const auto found = std::ranges::find(credits, name, &CreditAmount::name);
  return found == credits.end() ? nullptr : &*found;
}

// What a purchase changes is saved in one go: a program that ends in the middle of it has not taken the price without
// giving the goods.
constexpr bool kNotSave = true;

void addAll(const CreditList& credits) {
  for (const CreditAmount& credit : credits) {
    QVCredits->addCredits(credit.name, credit.quantity.value_or(0), kNotSave);
  }
}
void removeAll(const CreditList& credits) {
  for (const CreditAmount& credit : credits) {
    QVCredits->removeCredits(credit.name, credit.quantity.value_or(0), kNotSave);
  }
}

}  // namespace

// --- a product -----------------------------------------------------------------------------------------------------

bool Product::hasEnoughChargedCredits() const { return chargeCredits && playerHas(*chargeCredits); }
bool Product::hasPurchasedCredits() const { return playerHas(purchaseCredits); }
bool Product::hasExtraCredits() const { return playerHas(extraCredits); }

bool Product::alreadyBoughtProduct() const { return QVProducts->alreadyBoughtProduct(*this); }

bool Product::canBuyProductWithCredits() const {
  return (consumable || !alreadyBoughtProduct()) && hasEnoughChargedCredits();
}

std::int64_t Product::chargedCreditsOfType(const std::string& creditName) const {
  const CreditAmount* const charged = chargeCredits ? find(*chargeCredits, creditName) : nullptr;
  return charged ? charged->quantity.value_or(0) : 0;
}

std::int64_t Product::purchasedCreditsOfType(const std::string& creditName) const {
  return QVProducts->purchasedCreditsOfType(*this, creditName);
}

std::optional<std::int64_t> Product::quantityChargeCredit(const std::string& creditName) const {
  for (const CreditAmount& credit : chargeCredits.value_or(CreditList())) {
    check(credit.quantity.has_value(), kNoQuantity);
    if (credit.name == creditName) return credit.quantity;
  }
  return std::nullopt;
}

int Product::getPurchaseCount() const { return QVProducts->getPurchaseCount(*this); }
void Product::resetPurchaseCount() { QVProducts->resetPurchaseCount(*this); }

// --- what every catalogue does with them ---------------------------------------------------------------------------

void ProductCatalogue::buyProduct(Product& product, bool fromIAP) {
  if (!fromIAP) removeAll(product.chargeCredits.value_or(CreditList()));
  purchaseCreditsForProduct(product);
  app().guard([&] { countPurchase(product); });  // what was given is bought, counted or not
}

void ProductCatalogue::sellProduct(Product& product) {
  addAll(product.chargeCredits.value_or(CreditList()));
  removeAll(product.purchaseCredits);
  QVCredits->saveCredits();
  countSale(product);
}

void ProductCatalogue::refundProduct(Product& product) {
  removeAll(product.extraCredits);
  sellProduct(product);
}

void ProductCatalogue::purchaseCreditsForProduct(const Product& product) {
  addAll(product.purchaseCredits);
  addAll(product.extraCredits);
  QVCredits->saveCredits();
}

void ProductCatalogue::chargeCreditsForProduct(const Product& product) {
  removeAll(product.chargeCredits.value_or(CreditList()));
  QVCredits->saveCredits();
}

bool ProductCatalogue::alreadyBoughtProduct(const Product& product) const {
  if (product.purchaseCredits.empty()) return getPurchaseCount(product) > 0;
  return std::ranges::all_of(product.purchaseCredits,
                             [](const CreditAmount& credit) { return QVCredits->getCredits(credit.name) != 0; });
}

std::int64_t ProductCatalogue::purchasedCreditsOfType(const Product& product, const std::string& creditName) const {
  const CreditAmount* amount = find(product.purchaseCredits, creditName);
  if (!amount) amount = find(product.extraCredits, creditName);
  return amount ? amount->quantity.value_or(0) : 0;
}

std::vector<std::string> ProductCatalogue::identifiersOf(const std::vector<Ref<Product>>& products) {
  std::vector<std::string> identifiers;
  for (const Ref<Product>& product : products) {
    if (product->productIsIAP()) identifiers.push_back(*product->productId);
  }
  return identifiers;
}

bool ProductCatalogue::hasNonConsumableIAP(const std::vector<Ref<Product>>& products) {
  return std::ranges::any_of(
      products, [](const Ref<Product>& product) { return product->productIsIAP() && !product->consumable; });
}

void ProductCatalogue::whenSaved(std::function<void()> function) { QVCredits->whenSaved(std::move(function)); }

// --- the catalogue of the configuration ----------------------------------------------------------------------------

ConfiguredProducts::ConfiguredProducts() : counts(kCountsFile) {
  if (const auto configuration = gameConfiguration<QVProductsConfig>("QVProductsConfig")) {
    products.emplace();
    for (const ProductDescription& described : configuration->products) addNewProduct(make<Product>(described));
  }
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "suspend" || event.type == "exit") counts.save();
  });
}

Ref<Product> ConfiguredProducts::getProduct(const std::string& productName) {
  check(products.has_value(), kNotFoundByGetProduct);
  const auto found =
      std::ranges::find(*products, productName, [](const Ref<Product>& product) { return product->name; });
  return found == products->end() ? nullptr : *found;
}

Ref<Product> ConfiguredProducts::getProductForId(const std::string& productId) {
  check(products.has_value(), kNotFoundByGetProduct);
  const auto found =
      std::ranges::find(*products, productId, [](const Ref<Product>& product) { return product->productId; });
  return found == products->end() ? nullptr : *found;
}

std::vector<std::string> ConfiguredProducts::getIAPProductsList() {
  check(products.has_value(), kNotFoundByList);
  return identifiersOf(*products);
}

bool ConfiguredProducts::hasNonConsumableIAP() { return products && ProductCatalogue::hasNonConsumableIAP(*products); }

void ConfiguredProducts::addNewProduct(const Ref<Product>& product) {
  if (!products) products.emplace();
  std::erase_if(*products, [&](const Ref<Product>& other) { return other->name == product->name; });
  products->push_back(product);
}

int ConfiguredProducts::countOf(const std::string& product, const char* which) const {
  return counts.content[product][which].get(0);
}

void ConfiguredProducts::setCount(const std::string& product, const char* which, int count) {
  Record& all = counts.content;
  if (!all[product].isRecord()) all.set(product, Record());
  all[product].get(Record()).set(which, count);
  counts.save();
}

int ConfiguredProducts::getPurchaseCount(const Product& product) const { return countOf(product.name, kPurchaseCount); }
void ConfiguredProducts::resetPurchaseCount(Product& product) { setCount(product.name, kPurchaseCount, 0); }
void ConfiguredProducts::countPurchase(Product& product) {
  setCount(product.name, kPurchaseCount, countOf(product.name, kPurchaseCount) + 1);
}
void ConfiguredProducts::countSale(Product& product) {
  setCount(product.name, kSellingCount, countOf(product.name, kSellingCount) + 1);
}

void ConfiguredProducts::whenSaved(std::function<void()> function) {
  counts.whenSaved([function = std::move(function)] { QVCredits->whenSaved(function); });
}
