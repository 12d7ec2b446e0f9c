#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// An element of a drawing, or a run of text between elements (then it has no name).
struct Element {
  std::string name;
  std::string text;
  std::vector<std::pair<std::string, std::string>> attributes;
  std::vector<Element> children;

  const std::string* find(std::string_view attribute) const;
};

/// Reads a drawing. An error names the file and the line.
Element readMarkup(const std::filesystem::path& file);

/// The text as it has to stand in markup.
std::string escaped(std::string_view text);
