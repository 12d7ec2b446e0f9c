#pragma once

#include <string>

#include "Application.h"
#include "Modules.h"

/// A global name of the system, such as `QVSettings`: it stands for one module of the running application.
/// The first use loads the module. Asking whether it is there looks it up and loads nothing.
///
///     inline constexpr Handle<SettingsStore> QVSettings{"qvenginelibrary.QVSettingsFile"};
///     QVSettings->write("kLastLevelReached", 5);
///
/// A module that a build may lack is asked for first; the step is left out where there is none:
///
///     if (const auto ads = QVAds.find()) ads->hideBanner();
template <class T>
class Handle {
 public:
  explicit constexpr Handle(const char* module) : name(module) {}

  T* operator->() const { return &module(); }
  T& operator*() const { return module(); }
  /// Loads the module for what that does, if it is not loaded yet.
  void load() const { module(); }
  /// The module, which is loaded if need be; nullptr when the program has none such.
  T* find() const { return isKnown() ? &module() : nullptr; }
  bool isLoaded() const { return app().modules.loaded(name).template peek<T>() != nullptr; }
  /// Whether the program has such a module, loaded or not.
  bool isKnown() const { return app().modules.isKnown(name); }
  /// Lets the name stand for another object from now on.
  void bind(Value object) const { app().modules.bind(name, std::move(object)); }
  const char* moduleName() const { return name; }

 private:
  T& module() const {
    if (void* const found = app().modules.slot(this)) return *static_cast<T*>(found);
    T* const loaded = app().modules.load(name).template peek<T>();
    if (!loaded) Modules::refuse(name);
    app().modules.slot(this) = loaded;
    return *loaded;
  }

  const char* name;
};
