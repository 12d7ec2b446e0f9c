#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "QVNotification.h"
#include "QVProducts.h"

class QVUpgradables;

/// So much of each credit.
using UpgradePrice = std::map<std::string, std::int64_t>;
/// The prices by currency, which is whatever the caller calls a way of paying.
using PricesByCurrency = std::map<std::string, UpgradePrice>;
/// The prices, or a function that knows them.
using UpgradePrices =
    std::variant<PricesByCurrency, std::function<std::optional<UpgradePrice>(const QVUpgradables&,
                                                                             const std::string& currency, int level)>>;
/// What else there is to say of a level, or a function that knows it.
using UpgradeInfo = std::variant<Record, std::function<Record(const QVUpgradables&, int level)>>;

struct UpgradeLevel {
  std::optional<UpgradePrices> chargeCredits{};
  std::optional<UpgradeInfo> info{};
};

inline constexpr Notification<Ref<QVUpgradables>> kQVUpgradableDidUpgradeNotification{
    "kQVUpgradableDidUpgradeNotification"};

/// Something that the player improves level by level, each for a price in credits. It starts at level 1; the levels
/// that were paid for are stored under its name, beside the purchases of products.
///
///     const PricesByCurrency prices = {{"coins", {{kCreditCoins, 300}}}};
///     sword = make<QVUpgradables>("sword", {.levels = {{}, {.chargeCredits = prices}}});
///     if (sword->canUpgradeWithCurrency("coins")) sword->upgrade("coins");
class QVUpgradables : public Counted {
 public:
  struct Params {
    std::vector<UpgradeLevel> levels{};            ///< the first is level 1
    std::optional<UpgradePrices> chargeCredits{};  ///< for all levels, whatever each of them says
    std::optional<UpgradeInfo> info{};
    std::optional<int> maxLevel{};  ///< absent is the number of levels
    bool disableAnalytics = true;
  };

  QVUpgradables(const std::string& name, Params params);

  int getLevel() const { return product->getPurchaseCount() + 1; }
  int getMaxLevel() const { return maxLevel; }
  void resetLevel() { product->resetPurchaseCount(); }

  // Nothing above the highest level.
  std::optional<Record> getInfoForLevel(int level) const;
  std::optional<Record> getLevelInfo() const { return getInfoForLevel(getLevel()); }
  std::optional<Record> getNextLevelInfo() const { return getInfoForLevel(getLevel() + 1); }
  std::optional<UpgradePrice> getPriceForLevel(int level, const std::string& currency) const;
  std::optional<UpgradePrice> getNextLevelPrice(const std::string& currency) const {
    return getPriceForLevel(getLevel() + 1, currency);
  }

  bool canUpgradeWithCurrency(const std::string& currency);
  /// Buys the next level in the shop, which tells what came of it. False when there is none. The last two are what the
  /// shop offers to a player without enough credits.
  bool upgrade(const std::string& currency, const std::string& offerIAP = {}, const std::string& offerMSG = {});

  const std::string name;

 private:
  bool priceNextLevel(const std::string& currency);
  void didBuy(const Ref<Product>& bought);
  const UpgradeLevel* findLevel(int level) const;

  const Params configuration;
  const int maxLevel;
  const Ref<Product> product;  // what the shop sells; it is in no catalogue
};
