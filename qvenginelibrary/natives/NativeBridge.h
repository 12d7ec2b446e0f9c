#pragma once

#include <string>

#include "Value.h"

/// The way to a native plug-in, which a build may lack. Then the console hears of it once, and every call does nothing
/// and answers nothing.
class NativeBridge {
 public:
  NativeBridge() = default;  ///< to nothing
  /// On Windows Phone, a module with the same operations may stand in for the plug-in.
  explicit NativeBridge(const std::string& plugIn, const std::string& windowsPhoneModule = {});
  /// The same for a plug-in that nobody misses: the console hears nothing.
  static NativeBridge ifThere(const std::string& plugIn);

  explicit operator bool() const { return !operations.isAbsent(); }
  /// What the plug-in holds under a name: an operation, or a plain value.
  const Value& operator[](const char* name) const { return operations[name]; }
  bool has(const char* operation) const { return operations[operation].isCallable(); }
  template <class... Given>
  Value call(const char* operation, const Given&... arguments) const {
    const auto called = operations[operation].as<Callable>();
    return called ? (*called)(arguments...) : Value();
  }

 private:
  Value operations;
};
