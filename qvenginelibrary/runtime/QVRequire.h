#pragma once

#include <string>
#include <unordered_map>

#include "Handle.h"

/// Loads modules by name for the whole program, once it is loaded itself. It knows redirections and versioned names
/// ("QVStyle-v1" is looked for among the older versions first), and never raises an error: a module that is missing or
/// fails is reported on the console and loads as absent.
class ModuleLoader : public Counted {
 public:
  ModuleLoader();
  ~ModuleLoader() override;

  /// The same as `app().modules.require`.
  Value require(const std::string& name);

 private:
  EntryPoint<Value(const std::string&)>::Operation oldRequire;
  std::unordered_map<std::string, std::string> servedBy;  // the module that answered a request before
};

inline constexpr Handle<ModuleLoader> QVRequire{"qvenginelibrary.QVRequire"};
