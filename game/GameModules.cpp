#include "GameModules.h"

#include "GameConfiguration.h"

namespace {

/// Loads a configuration: the value is what the function gives.
template <auto kConfiguration>
Value load() {
  return Value(make<Boxed<decltype(kConfiguration())>>(kConfiguration()));
}

// Every module of the game that is found by name.
constexpr ModuleEntry kModules[] = {
    {"configQV", load<libraryConfiguration>},
    {"QVStore", load<storeFlags>},
    {"QVRequireConfig", load<moduleRedirections>},
};

}  // namespace

void addGameModules() { app().modules.add(kModules); }
