#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Value.h"

/// Reads a JSON document. Nothing for bad text, bad UTF-8, numbers too large for a `double` or nesting deeper than
/// `kDeepestJson`. A null is absent, and keeps its place in a list.
std::optional<Value> decodeJson(std::string_view text);

/// Writes a value in the one form it has: keys sorted, whole numbers without a fraction, lists as arrays with null in
/// their gaps (unless they are mostly gaps), an empty record as an empty object. Callables and objects of ours are left
/// out; a number that is not finite becomes null.
std::string encodeJson(const Value& value);

inline constexpr int kDeepestJson = 200;
