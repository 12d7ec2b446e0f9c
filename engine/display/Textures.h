#pragma once

#include <cstddef>
#include <string>

#include "Canvas.h"
#include "Files.h"
#include "Value.h"

/// Loads picture files. Each is looked for with the finest suffix that the screen can show, then without; its size in
/// units stays that of the plain file. What nobody holds any more stays loaded up to a budget, the oldest goes first.
class Textures {
 public:
  Textures();
  ~Textures();

  /// Nothing when there is no such file.
  Ref<Texture> load(const std::string& name, Directory directory = Directory::kResource);
  /// From pixels that the program made, four bytes each, not yet multiplied by alpha.
  Ref<Texture> fromPixels(const void* rgba, int width, int height, double unitWidth, double unitHeight);
  std::size_t bytesInUse() const;

 private:
  struct Loaded;
  std::vector<Loaded> loaded;
  std::size_t budget = std::size_t{96} << 20;
};
