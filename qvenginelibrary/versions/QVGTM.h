#pragma once

#include <map>
#include <optional>
#include <string>

#include "Handle.h"
#include "NativeBridge.h"

/// Values that the maker can change from afar, by key. What it does not have is absent.
class TagContainer : public Counted {
 public:
  /// Settled when the module loads.
  virtual bool hasLoaded() const = 0;
  virtual std::optional<std::string> getString(const std::string& key) = 0;
  virtual std::optional<double> getNumber(const std::string& key) = 0;
  virtual std::optional<bool> getBoolean(const std::string& key) = 0;
  virtual std::optional<Record> getTable(const std::string& key) = 0;

  // What the container may choose its values by.
  virtual void pushString(const std::string&, const std::string&) {}
  virtual void pushNumber(const std::string&, double) {}
  virtual void pushBoolean(const std::string&, bool) {}
};

/// The container of the maker's plug-in.
class PlugInTags final : public TagContainer {
 public:
  PlugInTags();

  bool hasLoaded() const override { return isLoaded; }
  std::optional<std::string> getString(const std::string& key) override { return ask<std::string>("getString", key); }
  std::optional<double> getNumber(const std::string& key) override { return ask<double>("getNumber", key); }
  std::optional<bool> getBoolean(const std::string& key) override { return ask<bool>("getBoolean", key); }
  /// One that was found once stays the same record.
  std::optional<Record> getTable(const std::string& key) override;

  void pushString(const std::string& key, const std::string& text) override { bridge.call("pushString", key, text); }
  void pushNumber(const std::string& key, double number) override { bridge.call("pushNumber", key, number); }
  void pushBoolean(const std::string& key, bool flag) override { bridge.call("pushBoolean", key, flag); }

 private:
  template <class T>
  std::optional<T> ask(const char* operation, const std::string& key) const {
    return bridge.call(operation, key).template as<T>();
  }

  const NativeBridge bridge{"QVNTagsManager"};
  bool isLoaded = false;
  std::map<std::string, Record> tables;
};

inline constexpr Handle<TagContainer> QVGTM{"qvenginelibrary.QVNatives.QVGTM"};
