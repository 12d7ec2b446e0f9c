#include "Error.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <array>
#include <cstdlib>
#include <memory>

namespace {

std::string nameOf(void* address) {
  Dl_info found{};
  if (!dladdr(address, &found) || !found.dli_sname) return "?";
  int status = 0;
  std::unique_ptr<char, void (*)(void*)> plain(abi::__cxa_demangle(found.dli_sname, nullptr, nullptr, &status),
                                               std::free);
  return plain ? plain.get() : found.dli_sname;
}

}  // namespace

std::string currentStackTrace() {
  constexpr int kOwnFrames = 1;
  std::array<void*, 48> frames{};
  const int count = backtrace(frames.data(), static_cast<int>(frames.size()));
  std::string text = "stack traceback:";
  for (int i = kOwnFrames; i < count; ++i) text += "\n\t" + nameOf(frames[static_cast<std::size_t>(i)]);
  return text;
}

Error::Error(const std::string& message) : std::runtime_error(message), stackTrace(currentStackTrace()) {}
