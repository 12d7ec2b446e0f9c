#pragma once

#include <functional>
#include <string_view>
#include <vector>

/// Breaks a line between its words wherever it gets too long. A word takes the blanks and hyphens behind it along, so
/// that the pieces together are the line again. One that is too long stands alone.
std::vector<std::string_view> wrapWords(std::string_view line, const std::function<bool(std::string_view)>& fits);
