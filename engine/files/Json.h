#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Value.h"

/// Reads a JSON document. Nothing for bad text, bad UTF-8 or nesting deeper than `kDeepestJson`; a null is absent.
std::optional<Value> decodeJson(std::string_view text);

/// Writes a value in the one form it has: keys sorted, whole numbers without a fraction, lists as arrays, an empty
/// record as an empty object. Callables and objects of ours are left out; a number that is not finite becomes null.
std::string encodeJson(const Value& value);

inline constexpr int kDeepestJson = 200;
