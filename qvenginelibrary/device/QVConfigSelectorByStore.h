#pragma once

#include <map>
#include <optional>
#include <string>

#include "EnumNames.h"
#include "Handle.h"

enum class Store { kApple, kGoogle, kAmazon, kMicrosoft };
inline constexpr const char* kStoreNames[] = {"apple", "google", "amazon", "microsoft"};
constexpr Names<Store> namesOf(Store) { return kStoreNames; }

/// Names under which configurations keep a value for each store. A store without one goes by its own name.
using StoreMapping = std::map<Store, std::string>;

/// Tells which store this build serves, and picks the values meant for it.
class StoreSelector {
 public:
  StoreSelector();

  std::optional<Store> getCurrentStore() const { return current; }
  /// A build that names several stores is a mistake, and none of them is opened.
  bool getMultipleStoresDetected() const { return hasSeveral; }
  /// What the record holds for the current store; absent when there is no store.
  Value indexTable(const Record& record, const StoreMapping& mapping = {}) const;

  struct {
    StoreMapping ads, analytics, gtm;
  } const defaultMappings = {
      .ads = {{Store::kApple, "urliOS"},
              {Store::kGoogle, "urlAndroid"},
              {Store::kAmazon, "urlAmazon"},
              {Store::kMicrosoft, "urlMicrosoft"}},
      .analytics = {{Store::kApple, "iOS"},
                    {Store::kGoogle, "android"},
                    {Store::kAmazon, "amazon"},
                    {Store::kMicrosoft, "microsoft"}},
      .gtm = {{Store::kApple, "appleId"}, {Store::kGoogle, "googleId"}, {Store::kAmazon, "amazonId"}},
  };

 private:
  std::optional<Store> current;
  bool hasSeveral = false;
};

inline constexpr Handle<StoreSelector> QVConfigSelectorByStore{"qvenginelibrary.QVConfigSelectorByStore"};
