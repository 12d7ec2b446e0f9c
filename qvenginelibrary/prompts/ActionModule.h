#pragma once

#include "Handle.h"

/// A module that does one thing, for rules and buttons that are described in data and name it there.
class ActionModule : public Counted {
 public:
  /// Answers whether it could.
  virtual bool run(const Record& params) = 0;
};
