#pragma once

#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>

#include "Files.h"
#include "LibraryModules.h"
#include "QVConfiguration.h"
#include "QVServiceHooks.h"
#include "QVTableToDisk.h"
#include "TestApplication.h"

/// Starts the program again and again over the same documents, as a "simulator" or as a "device".
struct Stored : TestApplication {
  ~Stored() override { application.reset(); }  // its end still reports

  void start(const std::string& environment) {
    ApplicationSettings settings = testSettings();
    settings.facts->environment = environment;
    restart(std::move(settings));
    addLibraryModules();
    hits.clear();
    QVServiceHooks->sendErrorHit.replace([this](const std::string& description) { hits += description + "\n"; });
  }
  template <class Configuration>
  void configure(const std::string& name, Configuration configuration) {
    app().modules.add("QVConfig." + name, [configuration] { return Value(configuration); });
  }

  std::string pathOf(const std::string& file) const { return documents + "/" + file; }
  bool exists(const std::string& file) const { return std::filesystem::exists(pathOf(file)); }
  std::string contentOf(const std::string& file) const {
    std::ifstream stream(pathOf(file), std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
  }
  void put(const std::string& file, const std::string& content) const {
    std::ofstream(pathOf(file), std::ios::binary) << content;
  }
  /// Whether all that was written under the name is on the disk.
  static bool isStored(const std::string& file) {
    const auto told = std::make_shared<bool>(false);
    QVTableToDisk->whenStored(file, [told] { *told = true; });
    return *told;
  }

  std::string hits;  ///< the failures that the storage has reported, a line each
};
