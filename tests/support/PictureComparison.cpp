#include "PictureComparison.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "Application.h"
#include "Capture.h"
#include "Screen.h"
#include "Textures.h"
#include "Window.h"

namespace {

constexpr int kSameShade = 24;        // of 255
constexpr double kOddPixels = 0.005;  // so many may differ by more
constexpr double kSameOnAverage = 1.5;

const unsigned char* pixel(const SDL_Surface& surface, int x, int y) {
  return static_cast<const unsigned char*>(surface.pixels) + y * surface.pitch + 4 * x;
}

}  // namespace

std::string newPicture(const std::string& name) {
  return std::filesystem::temp_directory_path() / (std::to_string(getpid()) + "-" + name);
}

void expectScreen(const std::string& expectedFile) {
  const std::string path = newPicture(std::filesystem::path(expectedFile).filename());
  saveScreen(path);
  expectPicture(path, expectedFile);
}

void expectPicture(const std::string& path, const std::string& expectedFile) {
  const Pixels seen = readPixels(path), expected = readPixels(expectedFile);
  ASSERT_TRUE(seen) << "there is no " << path;
  ASSERT_TRUE(expected) << "there is no " << expectedFile << "; the new picture is " << path;
  ASSERT_TRUE(seen->w == expected->w && seen->h == expected->h) << "the new picture is " << path;

  double sum = 0;
  int odd = 0;
  for (int y = 0; y < seen->h; ++y) {
    for (int x = 0; x < seen->w; ++x) {
      int most = 0;
      for (int part = 0; part < 3; ++part) {
        most = std::max(most, std::abs(pixel(*seen, x, y)[part] - pixel(*expected, x, y)[part]));
      }
      sum += most;
      odd += most > kSameShade;
    }
  }
  const double count = seen->w * seen->h;
  ASSERT_TRUE(odd / count <= kOddPixels && sum / count <= kSameOnAverage)
      << odd << " pixels differ from " << expectedFile << ", on average by " << sum / count << "; the new picture is "
      << path;
  std::filesystem::remove(path);
}

Colour colourAt(double x, double y) { return coloursAt({{x, y}}).front(); }

std::vector<Colour> coloursAt(const std::vector<Point>& places) {
  const std::string path = newPicture("colours.png");
  saveScreen(path);
  const Pixels seen = readPixels(path);
  std::filesystem::remove(path);
  std::vector<Colour> colours;
  for (const Point& place : places) {
    const Point shown = app().screen.toPixels(app().window).apply(place);
    const unsigned char* found = pixel(*seen, static_cast<int>(shown.x), static_cast<int>(shown.y));
    colours.push_back(rgb(found[0], found[1], found[2]));
  }
  return colours;
}
