#include "QVRequire.h"

#include <vector>

#include "Console.h"
#include "QVConfiguration.h"

namespace {

constexpr char kOldVersions[] = "qvenginelibrary.old.";

struct ModuleName {
  std::string full;
  std::string folder;  ///< with its last dot
  std::string name;
  std::string version;  ///< empty when there is none
};

ModuleName parse(const std::string& full) {
  const std::size_t dot = full.rfind('.');
  const std::size_t start = dot == std::string::npos ? 0 : dot + 1;
  const std::string last = full.substr(start);
  const std::size_t hyphen = last.find('-');
  return {full, full.substr(0, start), last.substr(0, hyphen),
          hyphen == std::string::npos ? std::string() : last.substr(hyphen + 1)};
}

/// The module that stands for the wanted one. Without a folder of its own it lies in the same.
ModuleName redirected(const ModuleName& wanted) {
  if (!wanted.version.empty()) return wanted;
  const auto redirection = QVRequireConfig->find(wanted.name);
  if (redirection == QVRequireConfig->end()) return wanted;
  const ModuleName other = parse(redirection->second);
  return other.folder.empty() ? parse(wanted.folder + other.full) : other;
}

struct Place {
  std::string module;
  bool isReported = true;  ///< when nothing is found there
};

/// Where to look for a module, one place after the other.
std::vector<Place> placesOf(const std::string& requested) {
  const ModuleName wanted = redirected(parse(requested));
  std::vector<Place> places{{wanted.full}, {wanted.folder + wanted.name}};
  if (!wanted.version.empty()) {
    places.insert(places.begin(), {kOldVersions + wanted.name + "-" + wanted.version, false});
  }
  return places;
}

}  // namespace

ModuleLoader::ModuleLoader()
    : oldRequire(app().modules.require.replace([this](const std::string& name) { return require(name); })) {}

ModuleLoader::~ModuleLoader() { app().modules.require.replace(oldRequire); }

Value ModuleLoader::require(const std::string& requested) {
  const auto known = servedBy.find(requested);
  for (const Place& place : known == servedBy.end() ? placesOf(requested) : std::vector<Place>{{known->second}}) {
    try {
      Value value = oldRequire(place.module);
      servedBy[requested] = place.module;
      return value;
    } catch (const std::exception& error) {
      if (place.isReported) app().console.print(error.what());
    }
  }
  return {};
}
