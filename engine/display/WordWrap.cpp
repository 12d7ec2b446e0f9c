#include "WordWrap.h"

#include <algorithm>

namespace {

constexpr char kBlanks[] = " \t\r\v\f", kBehindWords[] = " \t\r\v\f-";

std::size_t endOfWord(std::string_view line, std::size_t start) {
  return std::min(line.find_first_not_of(kBehindWords, line.find_first_of(kBlanks, start)), line.size());
}

}  // namespace

std::vector<std::string_view> wrapWords(std::string_view line, const std::function<bool(std::string_view)>& fits) {
  std::vector<std::string_view> pieces;
  std::size_t start = 0;
  for (std::size_t word = 0; word < line.size();) {
    const std::size_t next = endOfWord(line, word);
    if (word > start && !fits(line.substr(start, next - start))) {
      pieces.push_back(line.substr(start, word - start));
      start = word;
    }
    word = next;
  }
  pieces.push_back(line.substr(start));
  return pieces;
}
