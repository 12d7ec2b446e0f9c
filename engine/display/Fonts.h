#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>

#include "Files.h"

struct _TTF_Font;

/// The fonts of the program: files among its resources, opened once for each size. A missing font is the system font,
/// which ships with the program, so that every machine measures the same.
class Fonts {
 public:
  explicit Fonts(std::string systemFont);
  ~Fonts();

  /// The name of the system font, and of its bold form.
  const std::string& systemName() const { return systemFont; }
  /// An opened font, `pixels` high. Raises an error when even the system font is missing.
  _TTF_Font* open(const std::string& name, int pixels);

 private:
  std::string systemFont;
  std::map<std::pair<std::string, int>, _TTF_Font*> opened;
};
