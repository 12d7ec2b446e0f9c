/*
 * Makes textures from picture files and from pixels of the program, and keeps those of resources
 * for later. A file read ahead waits in `readings`, goes to the GPU strip by strip as `arriving`,
 * and ends in `loaded`; `load` can take over at each of these stages. `update` drives this between
 * frames and handles one arrival at a time. Other threads only read and multiply pixels, while
 * textures are made and filled by the caller's thread. In `loaded` the file asked for last stands
 * at the end, so dropping starts at the front.
 */
#include "Textures.h"

#include <SDL_image.h>

#include <algorithm>
#include <chrono>
#include <utility>

#include "Application.h"
#include "Screen.h"
#include "Window.h"

namespace {

constexpr Uint32 kFormat = SDL_PIXELFORMAT_RGBA32;
constexpr int kBytesPerPixel = 4;
constexpr int kStrip = 1 << 20;  // bytes that reach the GPU in one frame, of what was read ahead

void multiplyByAlpha(unsigned char* pixel, std::size_t count) {
  for (const unsigned char* const end = pixel + count * kBytesPerPixel; pixel != end; pixel += kBytesPerPixel) {
    const unsigned alpha = pixel[3];
    if (alpha == 255) continue;
    for (int part = 0; part < 3; ++part) {
      // 200 at alpha 128 gives 25728, and then 100, as 200 * 128 / 255 does when rounded. No
      // division is needed.
      const unsigned product = pixel[part] * alpha + 128;  // rounded division by 255
      pixel[part] = static_cast<unsigned char>((product + (product >> 8)) >> 8);
    }
  }
}

std::size_t countOf(int width, int height) {
  return static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
}

std::string withSuffix(const std::string& name, const std::string& suffix) {
  const std::size_t dot = name.rfind('.');
  return dot == std::string::npos ? name + suffix : name.substr(0, dot) + suffix + name.substr(dot);
}

/// The finest form of a picture that the screen can show; the settings name the finest last.
std::string finestPath(const std::string& name, Directory directory, const std::string& plainPath) {
  const auto& suffixes = app().settings.imageSuffixes;
  for (auto form = suffixes.rbegin(); form != suffixes.rend(); ++form) {
    // Forms too fine for the screen are passed over, and so are those without a file; the plain
    // one is what remains.
    if (app().screen.pixelsPerUnit < form->fromPixelsPerUnit) continue;
    const std::string fine = withSuffix(name, form->suffix);
    if (!app().files.exists(fine, directory)) continue;
    if (auto path = app().files.path(fine, directory)) return *path;
  }
  return plainPath;
}

/// The pixels as the GPU wants them.
Pixels readMultiplied(const std::string& path) {
  // This may run on another thread, so it works on nothing but its own pixels.
  Pixels pixels = readPixels(path);
  if (pixels) multiplyByAlpha(static_cast<unsigned char*>(pixels->pixels), countOf(pixels->w, pixels->h));
  return pixels;
}

}  // namespace

Textures::Textures() {
  IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);  // not left to the threads that read ahead
}
Textures::~Textures() = default;

Ref<Texture> Textures::load(const std::string& name, Directory directory) {
  // Only what ships with the program is sure to stay as it is.
  const bool isKept = directory == Directory::kResource;
  if (isKept) {
    // A file that is half there gets all its other rows now, which moves it into `loaded`, where
    // the search below finds it.
    if (arriving && arriving->name == name) bringRows(arriving->pixels->h);
    const auto found = std::ranges::find(loaded, name, &Loaded::name);
    if (found != loaded.end()) {
      // Makes it the youngest: after asking for the first of a, b, c the order is b, c, a.
      std::rotate(found, found + 1, loaded.end());
      return loaded.back().texture;
    }
  }
  const auto plainPath = app().files.path(name, directory);
  if (!plainPath) return {};
  // The units come from the plain file, even if a finer one is read: 200 pixels may stand for 100
  // units.
  const SDL_Point size = sizeOfPicture(*plainPath);
  const std::string path = finestPath(name, directory, *plainPath);
  // Taking the entry out leaves the path free for a later reading. If its thread is not done yet,
  // `get` waits for it; a deferred one is read right here.
  auto reading = readings.extract(path);
  const Pixels pixels = reading ? reading.mapped().pixels.get() : readMultiplied(path);
  if (!pixels || size.x <= 0 || size.y <= 0) return {};

  Ref<Texture> texture = reading ? std::move(reading.mapped().room) : nullptr;
  // There is no room yet if nothing was read ahead, or in a fake world.
  if (!texture) texture = makeEmpty(pixels->w, pixels->h, size.x, size.y);
  if (texture) SDL_UpdateTexture(texture->handle, nullptr, pixels->pixels, pixels->pitch);
  if (isKept && texture) keep(name, texture);
  return texture;
}

void Textures::keep(const std::string& name, const Ref<Texture>& texture) {
  loaded.push_back({name, texture});
  dropUnused(budget);
}

// --- ahead of time ---------------------------------------------------------------------------------------------------

bool Textures::isHere(const std::string& name) const {
  return (arriving && arriving->name == name) || std::ranges::find(loaded, name, &Loaded::name) != loaded.end();
}

void Textures::readAhead(const std::string& name) {
  // Noted before anything else, so that a file already loaded also survives `dropUnexpected`.
  expected.insert(name);
  const auto plainPath = app().files.path(name, Directory::kResource);
  if (!plainPath || isHere(name)) return;
  const std::string path = finestPath(name, Directory::kResource, *plainPath);
  // Without this, a second thread would read the same file, and dropping its future would wait for
  // it to end.
  if (readings.contains(path)) return;
  if (app().settings.isFake) {  // such a world is in no hurry, and may never load it
    // A deferred future never reports that it is ready, so `update` passes it over and only `load`
    // makes it read.
    readings.emplace(path, Reading{name, std::async(std::launch::deferred, readMultiplied, path), {}});
    return;
  }
  // Some drivers take long to make room, so that is done now, while the screens change, and not in the middle of a
  // game.
  const SDL_Point size = sizeOfPicture(*plainPath), pixels = sizeOfPicture(path);
  // If no room can be made, nothing is read ahead, and `load` has to do all of it later.
  if (const Ref<Texture> room = makeEmpty(pixels.x, pixels.y, size.x, size.y)) {
    readings.emplace(path, Reading{name, std::async(std::launch::async, readMultiplied, path), room});
  }
}

void Textures::expect(std::span<const std::string> names) {
  // Readings that are no longer expected still run to their end; `startArrival` then drops them.
  expected.clear();
  for (const std::string& name : names) readAhead(name);
  isScreenNew = true;
}

void Textures::dropUnexpected() {
  // Goes by the names alone, whatever the budget. Files that someone still holds stay, and later
  // fall under `dropUnused`.
  std::erase_if(loaded,
                [this](const Loaded& file) { return !file.texture.isShared() && !expected.contains(file.name); });
}

void Textures::update() {
  if (std::exchange(isScreenNew, false)) dropUnexpected();  // the old screen has ended by now
  // A picture 1024 pixels wide has 4096 bytes a row, so 256 rows go in one frame. At least one row
  // must go, or a very wide picture would never arrive.
  if (arriving) return bringRows(std::max(1, kStrip / (arriving->pixels->w * kBytesPerPixel)));
  const auto isRead = [](const auto& entry) {
    // Waiting for no time at all only asks, so a slow file doesn't hold up the frame.
    return entry.second.pixels.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  };
  const auto read = std::ranges::find_if(readings, isRead);
  if (read != readings.end()) startArrival(std::move(readings.extract(read).mapped()));
}

void Textures::startArrival(Reading reading) {
  Pixels pixels = reading.pixels.get();
  // While it was read the screen may have changed, or the file may have come in another way. Its
  // pixels and its room are then let go together.
  const bool isWanted = pixels && expected.contains(reading.name) && !isHere(reading.name);
  if (isWanted) arriving = Arriving{std::move(reading.name), std::move(pixels), std::move(reading.room)};
}

void Textures::bringRows(int most) {
  const SDL_Surface& pixels = *arriving->pixels;
  // The last strip is cut to the rows that remain, so callers may ask for more than there are.
  const SDL_Rect strip{0, arriving->rows, pixels.w, std::min(most, pixels.h - arriving->rows)};
  const auto* const first = static_cast<const unsigned char*>(pixels.pixels);
  SDL_UpdateTexture(arriving->texture->handle, &strip, first + strip.y * pixels.pitch, pixels.pitch);
  arriving->rows += strip.h;
  if (arriving->rows < pixels.h) return;
  // `arriving` is emptied first, so that `update` can start the next one. `arrived` holds the
  // texture during `keep`, which therefore can't drop the newcomer at once, even over budget.
  const Arriving arrived = std::move(*std::exchange(arriving, std::nullopt));
  keep(arrived.name, arrived.texture);
}

// --- made by the program ---------------------------------------------------------------------------------------------

Ref<Texture> Textures::fromPixels(const void* rgba, int width, int height, double unitWidth, double unitHeight) {
  if (width <= 0 || height <= 0) return {};
  const auto* first = static_cast<const unsigned char*>(rgba);
  // Multiplying works in place, so it is done on a copy and the caller's pixels stay as they were.
  std::vector<unsigned char> pixels(first, first + countOf(width, height) * kBytesPerPixel);
  multiplyByAlpha(pixels.data(), countOf(width, height));
  return upload(pixels.data(), width, height, unitWidth, unitHeight);
}

Ref<Texture> Textures::upload(const void* multiplied, int width, int height, double unitWidth, double unitHeight) {
  Ref<Texture> texture = makeEmpty(width, height, unitWidth, unitHeight);
  if (texture) SDL_UpdateTexture(texture->handle, nullptr, multiplied, width * kBytesPerPixel);
  return texture;
}

Ref<Texture> Textures::makeEmpty(int width, int height, double unitWidth, double unitHeight) {
  return add(SDL_CreateTexture(app().window.renderer(), kFormat, SDL_TEXTUREACCESS_STATIC, width, height), width,
             height, unitWidth, unitHeight);
}

Ref<Texture> Textures::makeTarget(int width, int height, double unitWidth, double unitHeight) {
  return add(SDL_CreateTexture(app().window.renderer(), kFormat, SDL_TEXTUREACCESS_TARGET, width, height), width,
             height, unitWidth, unitHeight);
}

Ref<Texture> Textures::add(SDL_Texture* picture, int width, int height, double unitWidth, double unitHeight) {
  // SDL gives null when it can't make a texture. That passes on as an empty reference, which the
  // callers check before they fill it.
  if (!picture) return {};
  app().window.canvas().forgetShown();  // it may lie where one lay that the window shows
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
  // Goes from the oldest on and stops dropping as soon as the rest fits: of three unused files of
  // 40 MB with 96 allowed, the first goes and 80 remain. Files in use neither count nor go.
  std::erase_if(loaded, [&](const Loaded& file) {
    if (unused <= most || file.texture.isShared()) return false;
    unused -= file.texture->bytes();
    return true;
  });
}
