#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>

#include "Expression.h"
#include "Fonts.h"
#include "Markup.h"

/// The drawings of a folder, put together into SVG documents.
///
/// A drawing is SVG with a few additions, described in assets/pictures/README.md: {expressions}, `when`, `repeat`,
/// `<part>` and `<slot/>`.
class Drawings {
 public:
  Drawings(std::filesystem::path folder, Fonts& fonts);

  /// An SVG document of the given size in units that holds one part. `names` can be used in its attributes.
  std::string document(const Element& part, double width, double height, const Scope::Names& names);

  const std::set<std::filesystem::path>& filesRead() const { return files; }
  const std::string& fontFamily() const { return fonts.family(); }

 private:
  std::filesystem::path folder;
  Fonts& fonts;
  std::set<std::filesystem::path> files;
  std::map<std::string, Element> loaded;
  Scope::Names palette;
  int partCount = 0;

  void readPalette();
  const Element& load(const std::string& drawing);
  std::string write(const Element& element, const Scope& scope);
  std::string writeChildren(const Element& element, const Scope& scope);
  std::string writeRepeated(const Element& element, const Scope& scope, const std::string& repeat);
  std::string writeOnce(const Element& element, const Scope& scope);
  std::string writePart(const Element& part, const Scope& scope);
  void checkFonts(const Element& element, const Scope& scope);
};
