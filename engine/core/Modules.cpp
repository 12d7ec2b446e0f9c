/*
 * Loads modules by name at their first use, keeps their values and ends them in reverse order. A
 * name goes from known through loading to loaded, and a failed load puts it back to known; finders
 * are asked only for names without an entry. The pointers remembered for handles are dropped when
 * a value is bound or ended.
 */
#include "Modules.h"

Modules::Modules() : require([this](const std::string& name) { return load(name); }) {}
Modules::~Modules() { endAll(); }

void Modules::add(std::span<const ModuleEntry> list) {
  for (const ModuleEntry& entry : list) add(entry.name, entry.load);
}

void Modules::add(const std::string& name, std::function<Value()> load) { modules[name].load = std::move(load); }

void Modules::addFinder(std::function<Value(const std::string&)> finder) { finders.push_back(std::move(finder)); }

Value Modules::load(const std::string& name) {
  auto found = modules.find(name);
  if (found == modules.end()) {
    for (const auto& finder : finders) {
      Value value = finder(name);
      if (value.isAbsent()) continue;
      // Entered like a loaded module, so that the finders aren't asked for this name again.
      keep(name, modules[name], value);
      return value;
    }
    throw Error("module '" + name + "' not found");
  }
  Module& module = found->second;  // stays in place when others are added
  switch (module.state) {
    case State::kLoaded:
      return module.value;
    case State::kLoading:
      throw Error("module '" + name + "' is used while it is still loading");
    case State::kEnded:
      throw Error("module '" + name + "' has ended");
    case State::kKnown:
      break;
  }
  module.state = State::kLoading;
  Value value;
  try {
    value = module.load();
  } catch (...) {
    module.state = State::kKnown;
    throw;
  }
  keep(name, module, value.isAbsent() ? Value(true) : std::move(value));
  return module.value;
}

void Modules::keep(const std::string& name, Module& module, Value value) {
  module.value = std::move(value);
  module.state = State::kLoaded;
  // A name that is bound again moves to the end, so it stands in the order once, at its latest
  // place.
  std::erase(order, name);
  order.push_back(name);
}

void*& Modules::slot(const void* handle) { return slots[handle]; }
void Modules::refuse(const std::string& name) { throw Error("module '" + name + "' is not what its name stands for"); }

bool Modules::isKnown(const std::string& name) const { return modules.contains(name); }

bool Modules::isLoaded(const std::string& name) const {
  const auto found = modules.find(name);
  return found != modules.end() && found->second.state == State::kLoaded;
}

Value Modules::loaded(const std::string& name) const {
  const auto found = modules.find(name);
  return found == modules.end() ? Value() : found->second.value;
}

void Modules::bind(const std::string& name, Value value) {
  // Handles remember bare pointers into the old values, so they must look their modules up anew.
  slots.clear();
  keep(name, modules[name], std::move(value));
}

void Modules::endAll() {
  // Tested anew each round, since an ending value may load further modules, which then end next.
  while (!order.empty()) {
    Module& module = modules[order.back()];
    order.pop_back();
    slots.clear();
    // Set before the value ends, so that a load of this name during its end raises an error
    // instead of starting it again.
    module.state = State::kEnded;
    const Value ending = std::exchange(module.value, {});  // its end may still ask for the modules loaded before it
  }
}
