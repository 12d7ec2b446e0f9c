#pragma once

#include <map>
#include <string>

#include "QVProducts.h"

struct QVPromoConfig {
  std::string url{};  ///< of the promotions document; without one, there are no promotions
};

/// Special offers that the maker describes from afar, each shown a limited number of times. The one with the tag
/// "InitPromotion" shows by itself, whenever the document has come: at the start, and when the player returns.
class Promotions : public Counted {
 public:
  Promotions();

  void displayPromo(const std::string& tag);

 private:
  struct Promotion {
    Ref<Product> product{};
    std::string text{}, id{};
    double limit = 1;  ///< below 0 is without limit
    std::string acceptButton{}, refuseButton{};
  };

  void load();
  void read(const std::string& document);
  static Promotion readEntry(const Record& entry);

  const QVPromoConfig config;
  std::map<std::string, Promotion> promotions;
};

inline constexpr Handle<Promotions> QVPromo{"qvenginelibrary.QVPromo"};
