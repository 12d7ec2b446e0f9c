#include "QVRequire.h"

#include <optional>

#include "Console.h"
#include "QVConfiguration.h"

namespace {

constexpr char kOldVersions[] = "qvenginelibrary.old.";

struct ModuleName {
  std::string folder;  ///< with its last dot
  std::string name;
  std::string version;  ///< empty when there is none
};

ModuleName parse(const std::string& requested) {
  const std::size_t dot = requested.rfind('.');
  const std::size_t start = dot == std::string::npos ? 0 : dot + 1;
  const std::string last = requested.substr(start);
  const std::size_t hyphen = last.find('-');
  return {requested.substr(0, start), last.substr(0, hyphen),
          hyphen == std::string::npos ? std::string() : last.substr(hyphen + 1)};
}

}  // namespace

ModuleLoader::ModuleLoader()
    : oldRequire(app().modules.require.replace([this](const std::string& name) { return require(name); })) {}

ModuleLoader::~ModuleLoader() { app().modules.require.replace(oldRequire); }

Value ModuleLoader::require(const std::string& requested) {
  ModuleName wanted = parse(requested);
  std::string path = requested;
  if (wanted.version.empty()) {
    const auto redirection = QVRequireConfig->find(wanted.name);
    if (redirection != QVRequireConfig->end()) {
      const ModuleName other = parse(redirection->second);
      if (!other.folder.empty()) wanted.folder = other.folder;
      wanted.name = other.name;
      wanted.version = other.version;
      path = wanted.folder + wanted.name + (wanted.version.empty() ? "" : "-" + wanted.version);
    }
  }

  const auto attempt = [&](const std::string& name, bool isReported) -> std::optional<Value> {
    try {
      Value value = oldRequire(name);
      servedBy[requested] = name;
      return value;
    } catch (const std::exception& error) {
      if (isReported) app().console.print(error.what());
      return std::nullopt;
    }
  };
  if (const auto known = servedBy.find(requested); known != servedBy.end()) {
    const std::string module = known->second;
    return attempt(module, true).value_or(Value());
  }
  if (!wanted.version.empty()) {
    if (const auto old = attempt(kOldVersions + wanted.name + "-" + wanted.version, false)) return *old;
  }
  if (const auto found = attempt(path, true)) return *found;
  return attempt(wanted.folder + wanted.name, true).value_or(Value());
}
