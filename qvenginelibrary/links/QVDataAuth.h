#pragma once

#include <string>

#include "Handle.h"

struct QVDataAuthConfig {
  std::string sharedKey{};  ///< the same in all apps of the maker; without one, nothing is authentic
};

/// Wraps values for another app of the maker, which can tell that one of us made them and nobody changed them since.
class DataAuth : public Counted {
 public:
  DataAuth();

  /// `types` names what else the digest should cover; peers read it.
  Record secureData(const Value& data, const Value& types = {}) const;

  struct Verdict {
    bool isAuthentic;
    Value data;  ///< of whatever envelope it was
  };
  Verdict authenticateData(const Value& envelope) const;

 private:
  std::string digestOf(const Value& contents) const;

  const std::string sharedKey;
};

inline constexpr Handle<DataAuth> QVDataAuth{"qvenginelibrary.QVDataAuth"};
