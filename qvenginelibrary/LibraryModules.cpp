#include "LibraryModules.h"

#include "QVConfigSelectorByStore.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVRequire.h"
#include "QVScreenDimensions.h"

namespace {

/// Loads a module whose value is a new object of the class.
template <class T>
Value load() {
  if constexpr (std::derived_from<T, Counted>) {
    return make<T>();
  } else {
    return Value(make<Boxed<T>>(T()));
  }
}

// Every module of the library that is found by name. The first three stand until the game puts its own in their place.
constexpr ModuleEntry kModules[] = {
    {"configQV", load<LibraryConfiguration>},
    {"QVStore", load<StoreFlags>},
    {"QVRequireConfig", load<ModuleRedirections>},
    {"qvenginelibrary.QVConfigSelectorByStore", load<StoreSelector>},
    {"qvenginelibrary.QVDevices", load<Platform>},
    {"qvenginelibrary.QVRequire", load<ModuleLoader>},
    {"qvenginelibrary.QVScreenDimensions", load<ScreenDimensions>},
};

}  // namespace

void addLibraryModules() { app().modules.add(kModules); }
