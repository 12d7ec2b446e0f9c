#pragma once

#include <string_view>

/// Which form of a word goes with a count in a language: "zero", "one", "two", "few", "many" or "other". A language
/// that is not known counts as English does.
std::string_view pluralForm(std::string_view language, double count);
