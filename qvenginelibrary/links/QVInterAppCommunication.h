#pragma once

#include <map>
#include <string>

#include "QVStoreRedirector.h"

/// Another app of the maker.
struct LinkTarget {
  std::string scheme{};  ///< addresses that begin with it open the app
  StorePage page{};      ///< shown to a player who doesn't have it
};

struct QVInterAppCommunicationConfig {
  std::map<std::string, LinkTarget> targets{};
};

/// Opens other apps of the maker and hands them a signed value.
class InterAppCommunication : public Counted {
 public:
  InterAppCommunication();

  void redirectTo(const LinkTarget& target, const Value& data, const Value& types = Record()) const;
  /// One that the configuration names; does nothing for any other.
  void redirectTo(const std::string& id, const Value& data, const Value& types = Record()) const;
};

inline constexpr Handle<InterAppCommunication> QVInterAppCommunication{"qvenginelibrary.QVInterAppCommunication"};
