#pragma once

#include <map>
#include <optional>
#include <string>

#include "Handle.h"

/// What the game tells the library about itself.
struct LibraryConfiguration {
  bool debug = false;           ///< extra warnings, the log and the debug overlay
  std::string appstoreID{};     ///< the application's number in the App Store
  std::string androidBundle{};  ///< its bundle identifier
  std::optional<std::string> nookAppEAN{};
  std::string libPath = "qvenginelibrary.";                   ///< where the library's modules are found
  std::string libAssetsFolder = "qvenginelibrary/QVAssets/";  ///< and its pictures
  std::string libConfigPath = "QVConfig.";                    ///< where the game's settings for its modules are found
  bool forceImmersive = false;                                ///< hides the system's bars, in builds for Google Play
  std::optional<std::string> assetsFolder{}, libFolder{};
};

/// Which store this build serves. A build sets exactly one.
struct StoreFlags {
  bool apple = false, google = false, amazon = false, microsoft = false;
  bool dummystore = false;            ///< debug builds only pretend to sell
  bool bypassOnlineProducts = false;  ///< the store is asked for products that it has not listed
};

/// Module names that stand for other modules: from a bare name to the full dotted one.
using ModuleRedirections = std::map<std::string, std::string>;

inline constexpr Handle<LibraryConfiguration> configQV{"configQV"};
inline constexpr Handle<StoreFlags> QVStore{"QVStore"};
inline constexpr Handle<ModuleRedirections> QVRequireConfig{"QVRequireConfig"};

/// The game's settings for one module of the library, by their name ("QVCreditsConfig"); nothing when the game ships
/// none, and the module then goes by its defaults.
template <class Configuration>
std::optional<Configuration> gameConfiguration(const std::string& name) {
  const std::string path = configQV->libConfigPath + name;
  if (!app().modules.isKnown(path)) return std::nullopt;
  return app().modules.require(path).template as<Configuration>();
}
