#include "QVUpgradables.h"

#include "QVNotification.h"
#include "QVShop.h"

QVUpgradables::QVUpgradables(const std::string& name, Params params)
    : name(name),
      configuration(std::move(params)),
      maxLevel(configuration.maxLevel.value_or(static_cast<int>(configuration.levels.size()))),
      product(make<Product>(
          ProductDescription{.name = name, .consumable = true, .disableAnalytics = configuration.disableAnalytics})) {
  QVNotification->register_(kNotificationDidBuy, *this, &QVUpgradables::didBuy);
}

const UpgradeLevel* QVUpgradables::findLevel(int level) const {
  const auto place = static_cast<std::size_t>(level - 1);
  return place < configuration.levels.size() ? &configuration.levels[place] : nullptr;
}

std::optional<Record> QVUpgradables::getInfoForLevel(int level) const {
  if (level > maxLevel) return std::nullopt;
  const UpgradeLevel* const own = findLevel(level);
  const std::optional<UpgradeInfo> info = configuration.info || !own ? configuration.info : own->info;
  if (!info) return Record();
  const auto* const made = std::get_if<1>(&*info);
  return made ? (*made)(*this, level) : std::get<0>(*info);
}

std::optional<UpgradePrice> QVUpgradables::getPriceForLevel(int level, const std::string& currency) const {
  if (level > maxLevel) return std::nullopt;
  const UpgradeLevel* const own = findLevel(level);
  const std::optional<UpgradePrices> prices =
      configuration.chargeCredits || !own ? configuration.chargeCredits : own->chargeCredits;
  if (!prices) return std::nullopt;
  if (const auto* const made = std::get_if<1>(&*prices)) return (*made)(*this, currency, level);
  const auto& byCurrency = std::get<0>(*prices);
  const auto found = byCurrency.find(currency);
  return found == byCurrency.end() ? std::nullopt : std::optional(found->second);
}

/// False when there is no next level.
bool QVUpgradables::priceNextLevel(const std::string& currency) {
  if (getLevel() >= maxLevel) return false;
  product->chargeCredits.reset();
  if (const auto price = getNextLevelPrice(currency)) {
    product->chargeCredits.emplace();
    for (const auto& [credit, quantity] : *price) product->chargeCredits->push_back({credit, quantity});
  }
  return true;
}

bool QVUpgradables::canUpgradeWithCurrency(const std::string& currency) {
  return priceNextLevel(currency) && product->canBuyProductWithCredits();
}

bool QVUpgradables::upgrade(const std::string& currency, const std::string& offerIAP, const std::string& offerMSG) {
  if (!priceNextLevel(currency)) return false;
  QVShop->buy(product, {.offerIAP = offerIAP, .offerMSG = offerMSG});
  return true;
}

void QVUpgradables::didBuy(const Ref<Product>& bought) {
  if (bought->name == name) QVNotification->notify(kQVUpgradableDidUpgradeNotification, Ref<QVUpgradables>(this));
}
