#include "QVPromo.h"

#include "Console.h"
#include "Http.h"
#include "Json.h"
#include "NativeInterface.h"
#include "QVConfiguration.h"
#include "QVShop.h"
#include "QVTableToDisk.h"

namespace {

constexpr char kCountsFile[] = "QVPromo.json";
constexpr char kFirstPromotion[] = "InitPromotion";
constexpr int kAccept = 2;

std::optional<CreditList> readCredits(const Value& described) {
  if (described.isAbsent()) return std::nullopt;
  CreditList credits;
  for (const Value& credit : described.get(Record()).items()) {
    const std::string name = credit["name"].get("");
    const auto quantity = credit["quantity"].as<std::int64_t>();
    check(!name.empty() && quantity && *quantity >= 0, "its product has credits without a name or a quantity");
    credits.push_back({name, quantity});
  }
  return credits;
}

/// One of the catalogue, or a new one, which joins it.
Ref<Product> readProduct(const Value& described) {
  const auto entry = described.as<Record>();
  if (!entry) return QVProducts->getProduct(described.get(""));
  const Record& product = *entry;
  check(!product["name"].get("").empty(), "its product has no name");
  const auto added = make<Product>(
      ProductDescription{.name = product["name"].get(""),
                         .productId = product["productId"].as<std::string>(),
                         .consumable = product["consumable"].get(false),
                         .purchaseCredits = readCredits(product["purchaseCredits"]).value_or(CreditList()),
                         .chargeCredits = readCredits(product["chargeCredits"])});
  QVProducts->addNewProduct(added);
  return added;
}

}  // namespace

Promotions::Promotions() : config(gameConfiguration<QVPromoConfig>("QVPromoConfig").value_or(QVPromoConfig())) {
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "resume") load();
  });
  load();
}

void Promotions::load() {
  if (config.url.empty()) return;
  app().http.request({.url = config.url}, [self = Weak<Promotions>(this)](const HttpReply& reply) {
    if (const auto promotions = self.lock(); promotions && !reply.isError) {
      promotions->read(reply.response);
      promotions->displayPromo(kFirstPromotion);
    }
  });
}

void Promotions::read(const std::string& document) {
  for (const auto& [tag, entry] : decodeJson(document).value_or(Value()).get(Record()).entries()) {
    const std::string name = tag.toText();
    try {
      check(entry.isRecord(), "it is no record");
      promotions.insert_or_assign(name, readEntry(entry.get(Record())));
    } catch (const Error& error) {
      app().console.print("WARNING : QVPromo : the promotion \"" + name + "\" is left out : " + error.what());
    }
  }
}

Promotions::Promotion Promotions::readEntry(const Record& entry) {
  check(entry["id"].isText() || entry["id"].isNumber(), "it has no id");
  const bool isActive = entry["active"] != Value(false);
  return {.product = isActive ? readProduct(entry["product"]) : nullptr,
          .text = entry["alertText"].get(""),
          .id = entry["id"].toText(),
          .limit = entry["limit"].get(1.0),
          .acceptButton = entry["acceptButton"].get("Yes!"),
          .refuseButton = entry["refuseButton"].get("No, thanks.")};
}

void Promotions::displayPromo(const std::string& tag) {
  const auto found = promotions.find(tag);
  if (found == promotions.end() || !found->second.product) return;
  const Promotion promotion = found->second;
  const Record counts = QVTableToDisk->read(kCountsFile).value_or(Record());
  const double count = counts[promotion.id]["showCount"].get(0.0);
  if (promotion.limit >= 0 && count >= promotion.limit) return;
  Record(counts).set(promotion.id, Record{{"showCount", count + 1}});
  QVTableToDisk->write(counts, kCountsFile);
  app().native.showAlert("Special Offer", promotion.text, {promotion.refuseButton, promotion.acceptButton},
                         [product = promotion.product](const AlertEvent& event) {
                           if (event.index == kAccept) QVShop->buy(product, {.isIAP = product->productIsIAP()});
                         });
}
