#pragma once

#include <string>
#include <string_view>

/// The SHA-1 of a text, as 40 hexadecimal digits in lower case.
std::string sha1Text(std::string_view text);

/// The HMAC-SHA1 of a text, as its 20 bytes.
std::string hmacSha1(std::string_view key, std::string_view text);

/// In the usual alphabet of Base64.
std::string base64Text(std::string_view text);

/// Whether both are the same, in a time that doesn't tell where they differ.
bool equalsInConstantTime(std::string_view first, std::string_view second);
