#pragma once

#include <string>

#include "Handle.h"

class QVContentStack;

/// A module that does one thing, for rules and buttons that are described in data and name it there.
class ActionModule : public Counted {
 public:
  /// Answers whether it could.
  virtual bool run(const Record& params) = 0;
};

/// What a rule, a star or a button in data leads to: a content, or an `ActionModule`.
struct InteractionAction {
  std::string config{};  ///< the module's name
  Record params{};

  static InteractionAction read(const Value& described);
  /// Puts the content onto the stack, or runs the module. Answers false when there is neither.
  bool perform(QVContentStack* contentStack = nullptr) const;
};
