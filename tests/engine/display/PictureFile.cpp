// Pictures that are damaged, or claim what they don't hold.
#include "PictureFile.h"

#include <SDL_image.h>
#include <SDL_stdinc.h>

#include <fstream>
#include <sstream>

#include "TestApplication.h"

namespace {

constexpr char kRing[] = TEST_DATA_FOLDER "/engine/display/data/ring.png";
// Offsets in a PNG: 8 bytes of signature, then parts made of length, type, content and checksum.
// The content of the first part starts at 16 with the width and the height.
constexpr std::size_t kFirstPart = 8, kWidth = 16, kHeight = 20;

std::uint32_t numberAt(const std::string& file, std::size_t at) {
  std::uint32_t number = 0;
  // PNG stores the highest byte first. Without the cast a byte above 127 would be negative where
  // char is signed, and would spoil the upper bits. Four bytes must remain from at.
  for (std::size_t i = at; i < at + 4; ++i) number = number << 8 | static_cast<unsigned char>(file[i]);
  return number;
}
void put(std::string& file, std::size_t at, std::uint32_t number) {
  for (int i = 0; i < 4; ++i) file[at + static_cast<std::size_t>(i)] = static_cast<char>(number >> (24 - 8 * i));
}

struct PictureFile : TestApplication {
  PictureFile() {
    std::ostringstream content;
    content << std::ifstream(kRing).rdbuf();
    ring = content.str();
  }
  std::string write(const std::string& content) const {
    std::ofstream(documents + "/picture") << content;
    return documents + "/picture";
  }
  std::string ring;
};

TEST_F(PictureFile, TooLargeAPictureIsNotBelieved) {
  for (const auto& [width, height] : {std::pair(30000, 30000), {9000, 10}, {8000, 8000}, {0, 10}, {1 << 30, 4}}) {
    std::string claiming = ring;
    put(claiming, kWidth, static_cast<std::uint32_t>(width));
    put(claiming, kHeight, static_cast<std::uint32_t>(height));
    // The checksum covers the type and 13 bytes of content, 17 in all from 12 on. Renewed, it
    // leaves the claimed size as the reason to refuse the file.
    put(claiming, 29, SDL_crc32(0, &claiming[12], 17));
    EXPECT_FALSE(readPixels(write(claiming))) << width;
    EXPECT_EQ(sizeOfPicture(write(claiming)).x, 0) << width;
  }
}

// The decoder would look for the rest of it for hours.
TEST_F(PictureFile, APartLongerThanTheFileIsRefused) {
  int parts = 0;
  for (std::size_t at = kFirstPart; at < ring.size(); at += 12 + numberAt(ring, at), ++parts) {
    std::string flipped = ring;
    // This is the top byte of the length, so the part now claims 4 << 24 = 67108864 bytes more
    // than it has.
    flipped[at] ^= 4;
    EXPECT_FALSE(readPixels(write(flipped))) << "part " << parts;
  }
  // A wrong step from part to part would end the loop early and leave little tested.
  EXPECT_GE(parts, 3);
  for (std::size_t length = 0; length < ring.size(); length += 7) {
    EXPECT_FALSE(readPixels(write(ring.substr(0, length)))) << length;
  }
}

TEST_F(PictureFile, PhotographsAreReadToo) {
  const Pixels pixels = readPixels(kRing);
  const std::string path = documents + "/photograph.jpg";
  ASSERT_EQ(IMG_SaveJPG(pixels.get(), path.c_str(), 90), 0);
  EXPECT_EQ(readPixels(path)->w, pixels->w);
  EXPECT_EQ(sizeOfPicture(path).y, pixels->h);
  EXPECT_FALSE(readPixels(write("\xFF\xD8 no photograph")));
  EXPECT_FALSE(readPixels(write("")));
  EXPECT_FALSE(readPixels(documents));
}

}  // namespace
