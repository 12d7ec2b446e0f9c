/*
 * Reads PNG and JPEG files into surfaces of one pixel format, and tells their sizes. The file is
 * first taken into memory and its headers are examined here; the decoder gets it only when the
 * claimed size is within the limits and, for a PNG, the parts fit the file. Every failure on the
 * way ends in an empty result or a size of 0. sizeOfPicture takes a short way for PNG files and
 * falls back on readPixels.
 */
#include "PictureFile.h"

#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace {

constexpr Uint32 kFormat = SDL_PIXELFORMAT_RGBA32;

// Whoever claims more is not believed: the memory is taken before the first pixel is read.
constexpr std::uint32_t kLargestSide = 8192;
constexpr std::uint32_t kMostPixels = 4096 * 4096;
constexpr Sint64 kLargestFile = 64 << 20;  // a folder, too, says that it is larger

using Bytes = std::span<const unsigned char>;
// The length is given because the literal holds zero bytes, at the first of which it would
// otherwise end.
constexpr std::string_view kPngStart("\x89PNG\r\n\x1A\n\0\0\0\x0DIHDR", 16), kPngEnd = "IEND";
constexpr std::string_view kJpegStart = "\xFF\xD8";

using File = std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)>;

std::vector<unsigned char> contentOf(const std::string& path) {
  const File file(SDL_RWFromFile(path.c_str(), "rb"), SDL_RWclose);
  const Sint64 size = file ? SDL_RWsize(file.get()) : 0;
  if (size <= 0 || size > kLargestFile) return {};
  std::vector<unsigned char> content(static_cast<std::size_t>(size));
  // A read that falls short leaves only the bytes that came.
  content.resize(SDL_RWread(file.get(), content.data(), 1, content.size()));
  return content;
}

// Does not check the range: callers must know that the file reaches to at + length.
std::string_view textAt(Bytes file, std::size_t at, std::size_t length) {
  return {reinterpret_cast<const char*>(file.data()) + at, length};
}
bool startsWith(Bytes file, std::string_view start) {
  return file.size() >= start.size() && textAt(file, 0, start.size()) == start;
}

// Puts the high byte first, as both formats do: the bytes 1 and 44 give 256 + 44 = 300. The range
// must lie within the file, and more than four bytes would not fit.
std::uint32_t numberAt(Bytes file, std::size_t at, int length) {
  std::uint32_t number = 0;
  for (const unsigned char byte : file.subspan(at, static_cast<std::size_t>(length))) number = number << 8 | byte;
  return number;
}

SDL_Point believed(std::uint32_t width, std::uint32_t height) {
  // The sides are tested before they are multiplied, so the product is at most 8192 * 8192 and
  // cannot overflow. A picture of 8192 x 2048 just passes.
  const bool isShowable = width <= kLargestSide && height <= kLargestSide && width * height <= kMostPixels;
  return isShowable ? SDL_Point{static_cast<int>(width), static_cast<int>(height)} : SDL_Point{0, 0};
}

SDL_Point sizeInPngStart(Bytes file) {
  // 16 bytes of fixed start, then width and height of 4 bytes each.
  constexpr std::size_t kNeeded = 24;
  if (file.size() < kNeeded || !startsWith(file, kPngStart)) return {0, 0};
  return believed(numberAt(file, 16, 4), numberAt(file, 20, 4));
}

/// The decoder reads on for hours behind the end of a file whose parts claim to be longer than they are.
bool isWholePng(Bytes file) {
  constexpr std::size_t kFirst = 8, kAround = 12;  // length, kind and checksum of each part
  // The subtraction cannot wrap: the caller has seen at least 24 bytes, and the test of the length
  // keeps each step within the file. A part at 8 with 13 bytes of content leads to 8 + 12 + 13 =
  // 33.
  for (std::size_t at = kFirst; file.size() - at >= kAround;) {
    const std::size_t length = numberAt(file, at, 4);
    if (length > file.size() - at - kAround) return false;
    if (textAt(file, at + 4, 4) == kPngEnd) return true;
    at += kAround + length;
  }
  return false;
}

SDL_Point sizeOfJpeg(Bytes file) {
  constexpr std::size_t kNeeded = 9;
  for (std::size_t at = kJpegStart.size(); file.size() >= at + kNeeded && file[at] == 0xFF;) {
    const unsigned kind = file[at + 1];
    // These three kinds lie in the range of the frame headers but carry no picture size.
    const bool isFrame = kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
    if (isFrame) return believed(numberAt(file, at + 7, 2), numberAt(file, at + 5, 2));
    // A doubled 0xFF is filling, so one byte is skipped. Otherwise the length counts its own two
    // bytes but not the two of the marker.
    at += kind == 0xFF ? 1 : 2 + numberAt(file, at + 2, 2);
  }
  return {0, 0};
}

bool isEmpty(SDL_Point size) { return size.x <= 0 || size.y <= 0; }

/// How the decoder is told what it gets; nothing when it had better not get it.
const char* decodableKind(Bytes file) {
  if (!isEmpty(sizeInPngStart(file)) && isWholePng(file)) return "PNG";
  if (startsWith(file, kJpegStart) && !isEmpty(sizeOfJpeg(file))) return "JPG";
  return nullptr;
}

}  // namespace

Pixels readPixels(const std::string& path) {
  const std::vector<unsigned char> file = contentOf(path);
  const char* const kind = decodableKind(file);
  if (!kind) return {nullptr, SDL_FreeSurface};
  // The stream reads straight from the vector, which must therefore outlive the decoding; the 1
  // lets the decoder close the stream. The limit on the file size keeps the cast to int in range.
  Pixels read(IMG_LoadTyped_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1, kind),
              SDL_FreeSurface);
  if (read && read->format->format == kFormat) return read;
  // The converted surface is a new one, and the decoded one is freed on return. A failed
  // conversion gives nothing.
  return {read ? SDL_ConvertSurfaceFormat(read.get(), kFormat, 0) : nullptr, SDL_FreeSurface};
}

SDL_Point sizeOfPicture(const std::string& path) {
  std::array<unsigned char, 24> start{};  // where PNG files tell it
  const File file(SDL_RWFromFile(path.c_str(), "rb"), SDL_RWclose);
  const bool isRead = file && SDL_RWread(file.get(), start.data(), start.size(), 1) == 1;
  // Only the header is looked at, so a size found here does not promise that the rest can be
  // decoded.
  if (isRead && startsWith(start, kPngStart)) return sizeInPngStart(start);
  const Pixels pixels = readPixels(path);
  return pixels ? SDL_Point{pixels->w, pixels->h} : SDL_Point{0, 0};
}
