#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Handle.h"
#include "SavedRecord.h"

struct CreditAmount {
  std::string name{};
  std::optional<std::int64_t> quantity{};
};
using CreditList = std::vector<CreditAmount>;

/// What a product costs and gives.
struct ProductDescription {
  std::string name{};
  std::optional<std::string> productId{};     ///< in the store; absent for what is never sold there
  bool consumable = false;                    ///< it can be bought again and again
  CreditList purchaseCredits{};               ///< what it gives
  CreditList extraCredits{};                  ///< what it gives besides; a refund takes it back, a sale does not
  std::optional<CreditList> chargeCredits{};  ///< its price in credits; an empty one is free, absent is not for credits
  bool disableAnalytics = false;              ///< a purchase with credits is not counted
  bool limitRestore = false;                  ///< once bought, the store cannot give it again
};

struct QVProductsConfig {
  std::vector<ProductDescription> products{};
};

/// A product, shared by all who hold it: a price that one of them sets counts for all.
class Product : public Counted, public ProductDescription {
 public:
  explicit Product(ProductDescription described) : ProductDescription(std::move(described)) {}

  bool productIsIAP() const { return productId.has_value(); }
  bool productIsCreditPurchaseable() const { return chargeCredits.has_value(); }

  bool hasEnoughChargedCredits() const;
  bool hasPurchasedCredits() const;
  bool hasExtraCredits() const;
  bool alreadyBoughtProduct() const;
  bool canBuyProductWithCredits() const;

  // 0 for a credit that it neither takes nor gives.
  std::int64_t chargedCreditsOfType(const std::string& creditName) const;
  std::int64_t purchasedCreditsOfType(const std::string& creditName) const;
  /// Nothing for a credit that it does not take. A price without a quantity, met before, raises an error.
  std::optional<std::int64_t> quantityChargeCredit(const std::string& creditName) const;

  int getPurchaseCount() const;
  void resetPurchaseCount();
};

/// All products that the game sells or grants. It changes the player's credits and counts the purchases, and asks
/// nobody: whether a purchase may happen is the shop's to decide.
///
///     const auto pack = QVProducts->getProduct(kProductHeartsPack1);
///     if (pack->hasEnoughChargedCredits()) QVShop->buy(pack);
class ProductCatalogue : public Counted {
 public:
  // Nothing for a product that is not in the catalogue.
  virtual Ref<Product> getProduct(const std::string& productName) = 0;
  virtual Ref<Product> getProductForId(const std::string& productId) = 0;
  /// The names that the store knows the products by.
  virtual std::vector<std::string> getIAPProductsList() = 0;
  virtual bool hasNonConsumableIAP() = 0;
  /// Replaces a product of the same name.
  virtual void addNewProduct(const Ref<Product>& product) = 0;

  /// Takes the price, unless the store was paid, and gives what was bought.
  void buyProduct(Product& product, bool fromIAP = false);
  void sellProduct(Product& product);
  void refundProduct(Product& product);
  // These count nothing.
  void purchaseCreditsForProduct(const Product& product);
  void chargeCreditsForProduct(const Product& product);

  /// Calls the function when all that was bought lies on the disk: now, or after the save that brings it there.
  virtual void whenSaved(std::function<void()> function);

  // --- what the products ask ---
  /// What gives credits counts as bought while the player has any of each of them, all else once it was paid for.
  virtual bool alreadyBoughtProduct(const Product& product) const;
  virtual std::int64_t purchasedCreditsOfType(const Product& product, const std::string& creditName) const;
  virtual int getPurchaseCount(const Product& product) const = 0;
  virtual void resetPurchaseCount(Product& product) = 0;

 protected:
  static std::vector<std::string> identifiersOf(const std::vector<Ref<Product>>& products);
  static bool hasNonConsumableIAP(const std::vector<Ref<Product>>& products);
  virtual void countPurchase(Product& product) = 0;
  /// A refund is one too.
  virtual void countSale(Product& product) = 0;
};

inline constexpr Handle<ProductCatalogue> QVProducts{"qvenginelibrary.QVProducts"};
/// What games call `QVProducts`.
inline constexpr const Handle<ProductCatalogue>& QVProductManager = QVProducts;

/// The products of `QVProductsConfig`, with their counts in "QVProductsFile.json".
class ConfiguredProducts final : public ProductCatalogue {
 public:
  ConfiguredProducts();

  Ref<Product> getProduct(const std::string& productName) override;
  Ref<Product> getProductForId(const std::string& productId) override;
  std::vector<std::string> getIAPProductsList() override;
  bool hasNonConsumableIAP() override;
  void addNewProduct(const Ref<Product>& product) override;
  int getPurchaseCount(const Product& product) const override;
  void resetPurchaseCount(Product& product) override;
  void whenSaved(std::function<void()> function) override;

 private:
  void countPurchase(Product& product) override;
  void countSale(Product& product) override;
  void setCount(const std::string& product, const char* which, int count);
  int countOf(const std::string& product, const char* which) const;
  std::optional<std::vector<Ref<Product>>> products;  // nothing when the game describes none
  SavedRecord counts;
};
