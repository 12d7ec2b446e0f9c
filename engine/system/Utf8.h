#pragma once

#include <algorithm>
#include <cstddef>
#include <string_view>

/// Takes the first letter off a text that is not empty. Bytes that are no UTF-8 read as U+FFFD.
inline char32_t takeLetter(std::string_view& text) {
  const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  const unsigned char first = byte(0);
  const std::size_t length = first < 0x80 ? 1 : first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
  char32_t letter = length == 1 ? first : first & (0x7F >> length);
  std::size_t taken = 1;
  while (taken < std::min(length, text.size()) && (byte(taken) & 0xC0) == 0x80) {
    letter = letter << 6 | (byte(taken++) & 0x3F);
  }
  constexpr char32_t kLowest[] = {0, 0, 0x80, 0x800, 0x10000};
  const bool isStart = first < 0x80 || (first >= 0xC0 && first < 0xF8);
  const bool isWhole = isStart && taken == length && letter >= kLowest[length] && letter <= 0x10FFFF;
  text.remove_prefix(taken);
  return isWhole && letter >> 11 != 0x1B ? letter : U'\uFFFD';
}

/// Whether the byte goes on with a letter that began before it.
constexpr bool isInsideLetter(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) == 0x80; }

/// As many whole letters from the start of a text as so many bytes hold.
inline std::string_view wholeLetters(std::string_view text, std::size_t bytes) {
  if (bytes >= text.size()) return text;
  while (bytes > 0 && isInsideLetter(text[bytes])) --bytes;
  return text.substr(0, bytes);
}

/// Where the letter ends that begins at a place of the text.
inline std::size_t endOfLetter(std::string_view text, std::size_t start) {
  std::size_t end = std::min(start + 1, text.size());
  while (end < text.size() && isInsideLetter(text[end])) ++end;
  return end;
}
