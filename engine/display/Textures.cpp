#include "Textures.h"

#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <cstring>

#include "Application.h"
#include "Screen.h"
#include "Window.h"

namespace {

constexpr Uint32 kFormat = SDL_PIXELFORMAT_RGBA32;
constexpr int kBytesPerPixel = 4;

void multiplyByAlpha(unsigned char* pixel, std::size_t count) {
  for (const unsigned char* const end = pixel + count * kBytesPerPixel; pixel != end; pixel += kBytesPerPixel) {
    const unsigned alpha = pixel[3];
    if (alpha == 255) continue;
    for (int part = 0; part < 3; ++part) {
      const unsigned product = pixel[part] * alpha + 128;  // rounded division by 255
      pixel[part] = static_cast<unsigned char>((product + (product >> 8)) >> 8);
    }
  }
}

std::size_t countOf(int width, int height) {
  return static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
}

/// The size of a picture without reading all of it, which PNG files tell at their start.
SDL_Point sizeOf(const std::string& path) {
  std::array<unsigned char, 24> start{};
  const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> file(SDL_RWFromFile(path.c_str(), "rb"), SDL_RWclose);
  const bool isRead = file && SDL_RWread(file.get(), start.data(), start.size(), 1) == 1;
  if (isRead && std::memcmp(start.data() + 1, "PNG", 3) == 0) {
    auto number = [&](std::size_t at) {
      return start[at] << 24 | start[at + 1] << 16 | start[at + 2] << 8 | start[at + 3];
    };
    return {number(16), number(20)};
  }
  const Pixels pixels = readPixels(path);
  return pixels ? SDL_Point{pixels->w, pixels->h} : SDL_Point{0, 0};
}

std::string withSuffix(const std::string& name, const std::string& suffix) {
  const std::size_t dot = name.rfind('.');
  return dot == std::string::npos ? name + suffix : name.substr(0, dot) + suffix + name.substr(dot);
}

/// The finest form of a picture that the screen can show; the settings name the finest last.
std::string finestPath(const std::string& name, Directory directory, const std::string& plainPath) {
  const auto& suffixes = app().settings.imageSuffixes;
  for (auto form = suffixes.rbegin(); form != suffixes.rend(); ++form) {
    if (app().screen.pixelsPerUnit < form->fromPixelsPerUnit) continue;
    const std::string fine = withSuffix(name, form->suffix);
    if (!app().files.exists(fine, directory)) continue;
    if (auto path = app().files.path(fine, directory)) return *path;
  }
  return plainPath;
}

/// The pixels as the GPU wants them.
Pixels readMultiplied(const std::string& path) {
  Pixels pixels = readPixels(path);
  if (pixels) multiplyByAlpha(static_cast<unsigned char*>(pixels->pixels), countOf(pixels->w, pixels->h));
  return pixels;
}

}  // namespace

Pixels readPixels(const std::string& path) {
  Pixels read(IMG_Load(path.c_str()), SDL_FreeSurface);
  if (read && read->format->format == kFormat) return read;
  return {read ? SDL_ConvertSurfaceFormat(read.get(), kFormat, 0) : nullptr, SDL_FreeSurface};
}

Textures::Textures() {
  IMG_Init(IMG_INIT_PNG);  // not left to the threads that read ahead
}
Textures::~Textures() = default;

Ref<Texture> Textures::load(const std::string& name, Directory directory) {
  // Only what ships with the program is sure to stay as it is.
  const bool isKept = directory == Directory::kResource;
  if (isKept) {
    const auto found = std::ranges::find(loaded, name, &Loaded::name);
    if (found != loaded.end()) {
      std::rotate(found, found + 1, loaded.end());
      return loaded.back().texture;
    }
  }
  const auto plainPath = app().files.path(name, directory);
  if (!plainPath) return {};
  const SDL_Point size = sizeOf(*plainPath);
  const std::string path = finestPath(name, directory, *plainPath);
  auto reading = readings.extract(path);
  const Pixels pixels = reading ? reading.mapped().get() : readMultiplied(path);
  if (!pixels || size.x <= 0 || size.y <= 0) return {};

  Ref<Texture> texture = upload(pixels->pixels, pixels->w, pixels->h, size.x, size.y);
  if (isKept && texture) {
    loaded.push_back({name, texture});
    dropUnused(budget);
  }
  return texture;
}

void Textures::readAhead(const std::string& name) {
  const auto plainPath = app().files.path(name, Directory::kResource);
  if (!plainPath || std::ranges::find(loaded, name, &Loaded::name) != loaded.end()) return;
  const std::string path = finestPath(name, Directory::kResource, *plainPath);
  // A played world is in no hurry, and may never load it.
  const std::launch when = app().settings.isPlayed ? std::launch::deferred : std::launch::async;
  if (!readings.contains(path)) readings.emplace(path, std::async(when, readMultiplied, path));
}

Ref<Texture> Textures::fromPixels(const void* rgba, int width, int height, double unitWidth, double unitHeight) {
  if (width <= 0 || height <= 0) return {};
  const auto* first = static_cast<const unsigned char*>(rgba);
  std::vector<unsigned char> pixels(first, first + countOf(width, height) * kBytesPerPixel);
  multiplyByAlpha(pixels.data(), countOf(width, height));
  return upload(pixels.data(), width, height, unitWidth, unitHeight);
}

Ref<Texture> Textures::upload(const void* multiplied, int width, int height, double unitWidth, double unitHeight) {
  SDL_Texture* picture = SDL_CreateTexture(app().window.renderer(), kFormat, SDL_TEXTUREACCESS_STATIC, width, height);
  if (picture) SDL_UpdateTexture(picture, nullptr, multiplied, width * kBytesPerPixel);
  return add(picture, width, height, unitWidth, unitHeight);
}

Ref<Texture> Textures::makeTarget(int width, int height, double unitWidth, double unitHeight) {
  return add(SDL_CreateTexture(app().window.renderer(), kFormat, SDL_TEXTUREACCESS_TARGET, width, height), width,
             height, unitWidth, unitHeight);
}

Ref<Texture> Textures::add(SDL_Texture* picture, int width, int height, double unitWidth, double unitHeight) {
  if (!picture) return {};
  return make<Texture>(picture, width, height, unitWidth, unitHeight, bytes);
}

void Textures::setBudget(std::size_t forUnused) {
  budget = forUnused;
  dropUnused(budget);
}

void Textures::dropUnused(std::size_t most) {
  std::size_t unused = 0;
  for (const Loaded& file : loaded) {
    if (!file.texture.isShared()) unused += file.texture->bytes();
  }
  std::erase_if(loaded, [&](const Loaded& file) {
    if (unused <= most || file.texture.isShared()) return false;
    unused -= file.texture->bytes();
    return true;
  });
}
