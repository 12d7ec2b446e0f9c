#pragma once

#include <string>

#include "Application.h"
#include "Modules.h"

/// A global name of the system, such as `QVSettings`: it stands for one module of the running application.
/// The first use loads the module. Asking whether it is there looks it up and loads nothing.
///
///     inline constexpr Handle<SettingsStore> QVSettings{"qvenginelibrary.QVSettingsFile"};
///     QVSettings->write("kLastLevelReached", 5);
///     if (QVAds) QVAds->hideBanner();
template <class T>
class Handle {
 public:
  explicit constexpr Handle(const char* module) : name(module) {}

  T* operator->() const { return &module(); }
  T& operator*() const { return module(); }
  /// Whether the module is loaded.
  explicit operator bool() const { return app().modules.loaded(name).template peek<T>() != nullptr; }
  /// Whether the program has such a module, loaded or not.
  bool isKnown() const { return app().modules.isKnown(name); }
  /// Lets the name stand for another object from now on.
  void bind(Value object) const { app().modules.bind(name, std::move(object)); }
  const char* moduleName() const { return name; }

 private:
  T& module() const {
    void*& slot = app().modules.slot(this);
    if (!slot) {
      const Value value = app().modules.load(name);
      T* found = value.template peek<T>();
      check(found, std::string("module '") + name + "' is not what its name stands for");
      app().modules.slot(this) = found;  // the load may have moved the slot
      return *found;
    }
    return *static_cast<T*>(slot);
  }

  const char* name;
};
