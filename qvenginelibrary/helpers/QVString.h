#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The pieces of a text between the separators. An empty piece counts only between two separators.
std::vector<std::string> split(std::string_view text, std::string_view separator);

/// The text with small letters for A to Z.
std::string lowerCase(std::string text);
