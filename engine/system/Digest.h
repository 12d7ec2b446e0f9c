#pragma once

#include <string>
#include <string_view>

/// The SHA-1 of a text, as 40 hexadecimal digits in lower case.
std::string sha1Text(std::string_view text);

/// Whether both are the same, in a time that doesn't tell where they differ.
bool equalsInConstantTime(std::string_view first, std::string_view second);
