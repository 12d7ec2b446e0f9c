#include "QVString.h"

#include <algorithm>

std::vector<std::string> split(std::string_view text, std::string_view separator) {
  std::vector<std::string> pieces;
  std::size_t start = 0;
  for (std::size_t end; !separator.empty() && (end = text.find(separator, start)) != std::string_view::npos;
       start = end + separator.size()) {
    if (end > 0) pieces.emplace_back(text.substr(start, end - start));
  }
  if (start < text.size()) pieces.emplace_back(text.substr(start));
  return pieces;
}

std::string lowerCase(std::string text) {
  std::ranges::transform(text, text.begin(), [](char letter) {
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
  });
  return text;
}
