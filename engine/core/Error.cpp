/*
 * Records the addresses of the calls that lead to an error as it is made, and turns them into
 * names only when its trace is asked for. Exceptions of other types carry no such record, so their
 * trace is taken where they are handled.
 */
#include "Error.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <unwind.h>

#include <cstdlib>
#include <memory>

namespace {

std::string nameOf(void* address) {
  Dl_info found{};
  if (!dladdr(address, &found) || !found.dli_sname) return "?";
  int status = 0;
  std::unique_ptr<char, void (*)(void*)> plain(abi::__cxa_demangle(found.dli_sname, nullptr, nullptr, &status),
                                               std::free);
  // Demangling gives null for plain C names; the raw symbol is used then.
  return plain ? plain.get() : found.dli_sname;
}

}  // namespace

Error::Error(const std::string& message) : std::runtime_error(message), callCount(0) {
  const auto note = [](_Unwind_Context* call, void* noting) {
    Error& error = *static_cast<Error*>(noting);
    const auto place = reinterpret_cast<void*>(_Unwind_GetIP(call));
    // A deeper stack loses its outermost calls once the array is full.
    if (!place || error.callCount == std::ssize(error.calls)) return _URC_END_OF_STACK;
    error.calls[static_cast<std::size_t>(error.callCount++)] = place;
    return _URC_NO_REASON;
  };
  _Unwind_Backtrace(note, this);  // older phones lack backtrace()
}

std::string Error::stackTrace() const {
  // The first recorded call is the constructor itself.
  constexpr int kOwnCalls = 1;
  std::string text = "stack traceback:";
  for (int i = kOwnCalls; i < callCount; ++i) text += "\n\t" + nameOf(calls[static_cast<std::size_t>(i)]);
  return text;
}

void check(bool condition, const std::string& message) {
  if (!condition) throw Error(message);
}

std::string currentStackTrace() { return Error("").stackTrace(); }

CaughtError caughtError() {
  try {
    // Outside a catch this ends the program through std::terminate.
    throw;
  } catch (const Error& error) {
    return {error.what(), error.stackTrace()};
  } catch (const std::exception& error) {
    return {error.what(), currentStackTrace()};
  } catch (...) {
    return {"unknown error", currentStackTrace()};
  }
}
