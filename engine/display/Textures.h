#pragma once

#include <cstddef>
#include <future>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "Canvas.h"
#include "Files.h"
#include "PictureFile.h"

/// Loads picture files. Each is looked for with the finest suffix that the screen can show, then without; its size in
/// units stays that of the plain file. What nobody holds any more stays loaded up to a budget, the oldest goes first.
class Textures {
 public:
  Textures();
  ~Textures();
  Textures(const Textures&) = delete;

  /// Nothing when there is no such file.
  Ref<Texture> load(const std::string& name, Directory directory = Directory::kResource);
  /// Starts to read a resource on another thread, for a `load` that comes soon. Frame by frame it goes to the GPU, and
  /// waits there.
  void readAhead(const std::string& name);
  /// What the program needs now and soon: reads it ahead, and lets go of all other files as soon as nobody holds them.
  /// To be called when a screen has taken the place of another.
  void expect(std::span<const std::string> names);
  /// From pixels that the program made, four bytes each, not yet multiplied by alpha.
  Ref<Texture> fromPixels(const void* rgba, int width, int height, double unitWidth, double unitHeight);
  /// An empty one to draw into.
  Ref<Texture> makeTarget(int width, int height, double unitWidth, double unitHeight);

  /// Of the GPU, by all textures that live.
  std::size_t bytesInUse() const { return *bytes; }
  void setBudget(std::size_t forUnused);
  /// Lets go of the oldest files that nobody holds any more, until the rest of them takes so many bytes.
  void dropUnused(std::size_t most);

  // --- for the engine ---
  /// Between two frames: hands a strip of what has been read ahead to the GPU.
  void update();

 private:
  struct Loaded {
    std::string name;
    Ref<Texture> texture;
  };
  struct Reading {
    std::string name;
    std::future<Pixels> pixels;
    Ref<Texture> room;  ///< for them; none in a fake world
  };
  /// On its way to the GPU.
  struct Arriving {
    std::string name;
    Pixels pixels;
    Ref<Texture> texture;
    int rows = 0;  ///< that are there
  };
  bool isHere(const std::string& name) const;  ///< or nearly
  void startArrival(Reading reading);
  void bringRows(int most);
  void keep(const std::string& name, const Ref<Texture>& texture);
  void dropUnexpected();
  Ref<Texture> upload(const void* multiplied, int width, int height, double unitWidth, double unitHeight);
  Ref<Texture> makeEmpty(int width, int height, double unitWidth, double unitHeight);
  Ref<Texture> add(SDL_Texture* picture, int width, int height, double unitWidth, double unitHeight);

  std::set<std::string> expected;
  bool isScreenNew = false;
  std::map<std::string, Reading> readings;  ///< that were started ahead, by path
  std::optional<Arriving> arriving;
  std::vector<Loaded> loaded;  ///< in the order in which they were last asked for
  std::size_t budget = std::size_t{96} << 20;
  std::shared_ptr<std::size_t> bytes = std::make_shared<std::size_t>(0);
};
