#pragma once

#include <functional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "EntryPoint.h"
#include "Value.h"

/// A line of a layer's list of modules: where it is found, and what its load does. The load answers the module's value.
struct ModuleEntry {
  const char* name;
  Value (*load)();
};

/// Everything that is found by its dotted name: scenes, popups, configuration, the services behind the global names.
/// A module's load runs once, at its first use; modules end in the reverse order of their loading.
class Modules {
 public:
  Modules();
  ~Modules();

  /// Makes modules known without loading them.
  void add(std::span<const ModuleEntry> list);
  void add(const std::string& name, std::function<Value()> load);
  /// A last resort for names that nobody made known, such as those of data files. Absent means: not found either.
  void addFinder(std::function<Value(const std::string&)> finder);

  /// The value of the module, which is loaded at the first call; "true" for one whose load answers nothing. Raises an
  /// error when there is no such module, when its load fails, and when it is still loading or has ended.
  Value load(const std::string& name);
  /// How the program asks for modules by name; the same as `load` until it is replaced.
  EntryPoint<Value(const std::string&)> require;

  bool isKnown(const std::string& name) const;
  bool isLoaded(const std::string& name) const;
  /// The value of a module that is loaded, else absent.
  Value loaded(const std::string& name) const;
  /// Puts a value in the place of the module, as if it had been loaded with it.
  void bind(const std::string& name, Value value);

  /// Ends all modules, the last loaded first.
  void endAll();

  // --- for handles ---
  /// Where one remembers its module; nullptr until it does.
  void*& slot(const void* handle);
  [[noreturn]] static void refuse(const std::string& name);

 private:
  enum class State { kKnown, kLoading, kLoaded, kEnded };
  struct Module {
    std::function<Value()> load;
    State state = State::kKnown;
    Value value;
  };
  void keep(const std::string& name, Module& module, Value value);

  std::unordered_map<std::string, Module> modules;
  std::vector<std::string> order;
  std::vector<std::function<Value(const std::string&)>> finders;
  std::unordered_map<const void*, void*> slots;
};
