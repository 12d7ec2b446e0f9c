#include <SDL_image.h>
#include <gtest/gtest.h>
#include <rapidjson/document.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <memory>
#include <set>
#include <sstream>
#include <string>
#include <vector>

namespace {

struct Resolution {
  const char* suffix;
  int scale;
  int sourceMayMissBy[2];  // the untrimmed size is the picture's own at that resolution
};
constexpr Resolution kResolutions[] = {{"", 1, {0, 0}}, {"-ipad", 2, {-1, 1}}, {"-ipadhd", 4, {-2, 1}}};
constexpr const char* kFields[] = {"x", "y", "width", "height", "sourceX", "sourceY"};

// Of a map path that is drawn whole, these run from the top edge to the bottom; of the others, these end at the bottom.
const std::set<std::string> kFullHeight = {"path2_layer2", "path2_layer3a", "path2_layer3b", "path2_layer4",
                                           "path4_layer2", "path4_layer3a", "path4_layer3b", "path4_layer4",
                                           "path5_layer2", "path5_layer3a", "path5_layer3b", "path5_layer4"};
const std::set<std::string> kToTheBottom = {"path3_layer2", "path3_layer3a", "path3_layer3b", "path3_layer4a"};

struct ExpectedSheet {
  std::string path;
  double width = 0, height = 0;
  bool isTrimmed = false;
  std::map<std::string, std::string> sizes;  // by name, which is the order of the frames
  std::set<std::string> whole, turning;
  std::map<std::string, std::vector<std::string>> places;
  std::vector<SDL_Point> levels;
};

bool readSize(const std::string& text, double& width, double& height) {
  char times = 0;
  std::istringstream stream(text);
  return static_cast<bool>(stream >> width >> times >> height);
}

std::vector<ExpectedSheet> readExpectations() {
  std::ifstream lines(TEST_DATA_FOLDER "/assets/pictures/sheets.txt");
  std::vector<ExpectedSheet> sheets;
  for (std::string line, first, word; std::getline(lines, line);) {
    std::istringstream words(line);
    if (!(words >> first) || first == "#") continue;
    if (first == "sheet") {
      ExpectedSheet& sheet = sheets.emplace_back();
      words >> sheet.path >> word;
      readSize(word, sheet.width, sheet.height);
      sheet.isTrimmed = static_cast<bool>(words >> word);
    } else if (first == "place") {
      words >> word;
      sheets.back().places[word].assign(std::istream_iterator<std::string>(words), {});
    } else if (first == "levels") {
      for (SDL_Point level; words >> level.x >> level.y;) sheets.back().levels.push_back(level);
    } else {
      while (words >> word) {
        if (first == "whole") {
          sheets.back().whole.insert(word);
        } else if (first == "turning") {
          sheets.back().turning.insert(word);
        } else {
          sheets.back().sizes[word] = first;
        }
      }
    }
  }
  return sheets;
}

struct Sheet {
  rapidjson::Document descriptor;
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> image{nullptr, SDL_FreeSurface};

  explicit Sheet(const std::string& path) {
    std::ifstream file(path + ".json");
    std::ostringstream content;
    content << file.rdbuf();
    descriptor.Parse(content.str().c_str());
    image.reset(IMG_Load((path + ".png").c_str()));
  }

  bool isThere() const { return image && descriptor.IsObject(); }
  const rapidjson::Value& frames() const { return descriptor["frames"]; }

  SDL_Rect placeOf(const rapidjson::Value& frame) const {
    return {frame["x"].GetInt(), frame["y"].GetInt(), frame["width"].GetInt(), frame["height"].GetInt()};
  }
};

bool showsSomething(const SDL_Surface& image, const SDL_Rect& place, int faintest = 1) {
  for (int y = place.y; y < place.y + place.h; ++y) {
    const auto* row = static_cast<const Uint8*>(image.pixels) + y * image.pitch;
    for (int x = place.x; x < place.x + place.w; ++x) {
      if (row[x * 4 + 3] >= faintest) return true;
    }
  }
  return false;
}

void checkPlaces(const Sheet& sheet) {
  const SDL_Rect content{0, 0, sheet.image->w, sheet.image->h};
  const auto& frames = sheet.frames().GetArray();
  for (rapidjson::SizeType i = 0; i < frames.Size(); ++i) {
    const SDL_Rect place = sheet.placeOf(frames[i]);
    SDL_Rect shared;
    SDL_IntersectRect(&place, &content, &shared);
    EXPECT_TRUE(SDL_RectEquals(&place, &shared)) << frames[i]["name"].GetString() << " lies outside";
    for (rapidjson::SizeType j = 0; j < i; ++j) {
      const SDL_Rect other = sheet.placeOf(frames[j]);
      EXPECT_FALSE(SDL_HasIntersection(&place, &other))
          << frames[i]["name"].GetString() << " overlaps " << frames[j]["name"].GetString();
    }
    EXPECT_TRUE(showsSomething(*sheet.image, place)) << frames[i]["name"].GetString() << " is empty";
  }
}

/// A picture that is turned has a soft edge only if nothing of it lies along the edge of its frame.
void checkMargin(const Sheet& sheet, const SDL_Rect& place, int pixels) {
  constexpr int kVisible = 24;  // the ends of a glow may be cut
  const int margin = pixels / 2;
  const SDL_Rect edges[] = {{place.x, place.y, place.w, margin},
                            {place.x, place.y + place.h - margin, place.w, margin},
                            {place.x, place.y, margin, place.h},
                            {place.x + place.w - margin, place.y, margin, place.h}};
  for (const SDL_Rect& edge : edges) EXPECT_FALSE(showsSomething(*sheet.image, edge, kVisible));
}

void checkSize(const rapidjson::Value& frame, const std::string& size, int scale) {
  double width = 0, height = 0;
  if (!readSize(size, width, height)) return;
  const bool isTrimmed = frame.HasMember("sourceWidth");
  EXPECT_EQ(frame[isTrimmed ? "sourceWidth" : "width"].GetInt(), std::ceil(width * scale));
  EXPECT_EQ(frame[isTrimmed ? "sourceHeight" : "height"].GetInt(), std::ceil(height * scale));
}

void checkStatedPlace(const rapidjson::Value& frame, const std::vector<std::string>& place, int scale) {
  for (std::size_t i = 0; i < place.size(); ++i) {
    if (place[i] == "*") continue;
    EXPECT_EQ(frame[kFields[i]].GetInt(), std::stoi(place[i]) * scale) << kFields[i];
  }
}

void checkTrimming(const rapidjson::Value& frame, const rapidjson::Value& base, const Resolution& resolution) {
  for (const auto& [offset, size, source] :
       {std::tuple{"sourceX", "width", "sourceWidth"}, {"sourceY", "height", "sourceHeight"}}) {
    const int full = frame[source].GetInt(), missing = full - base[source].GetInt() * resolution.scale;
    EXPECT_LE(frame[offset].GetInt() + frame[size].GetInt(), full + resolution.scale) << source;
    EXPECT_GE(missing, resolution.sourceMayMissBy[0]) << source;
    EXPECT_LE(missing, resolution.sourceMayMissBy[1]) << source;
  }
}

class Sheets : public testing::TestWithParam<ExpectedSheet> {};

std::string nameOfTest(const testing::TestParamInfo<ExpectedSheet>& sheet) {
  return sheet.param.path.substr(sheet.param.path.rfind('/') + 1);
}

}  // namespace

TEST_P(Sheets, KeepTheirRulesInEachResolution) {
  const ExpectedSheet& expected = GetParam();
  const std::string path = RESOURCES_FOLDER "/" + expected.path + "-sheet";
  const Sheet base(path);
  ASSERT_TRUE(base.isThere());

  for (const Resolution& resolution : kResolutions) {
    SCOPED_TRACE("resolution '" + std::string(resolution.suffix) + "'");
    const Sheet sheet(path + resolution.suffix);
    ASSERT_TRUE(sheet.isThere());
    EXPECT_EQ(sheet.descriptor["sheetContentWidth"].GetInt(), expected.width * resolution.scale);
    EXPECT_EQ(sheet.descriptor["sheetContentHeight"].GetInt(), expected.height * resolution.scale);
    EXPECT_EQ(sheet.image->w, expected.width * resolution.scale);
    EXPECT_EQ(sheet.image->h, expected.height * resolution.scale);
    ASSERT_EQ(sheet.frames().Size(), expected.sizes.size()) << "sheets.txt beside this test names all frames";
    checkPlaces(sheet);

    rapidjson::SizeType number = 0;
    for (const auto& [name, size] : expected.sizes) {
      const rapidjson::Value &frame = sheet.frames()[number], &baseFrame = base.frames()[number];
      ++number;
      SCOPED_TRACE(name);
      ASSERT_EQ(frame["name"].GetString(), name);
      const bool isTrimmed = expected.isTrimmed && !expected.whole.contains(name);
      ASSERT_EQ(frame.HasMember("sourceWidth"), isTrimmed);
      for (const char* field : kFields) {
        if (!baseFrame.HasMember(field)) continue;
        EXPECT_EQ(frame[field].GetInt(), baseFrame[field].GetInt() * resolution.scale) << field;
      }
      checkSize(frame, size, resolution.scale);
      if (expected.turning.contains(name)) checkMargin(sheet, sheet.placeOf(frame), resolution.scale);
      if (isTrimmed) checkTrimming(frame, baseFrame, resolution);
      if (const auto place = expected.places.find(name); place != expected.places.end()) {
        checkStatedPlace(frame, place->second, resolution.scale);
      }
    }
  }
}

INSTANTIATE_TEST_SUITE_P(All, Sheets, testing::ValuesIn(readExpectations()), nameOfTest);

TEST(MapPaths, ReachTheEdgesWhereTheyGoOn) {
  for (const ExpectedSheet& expected : readExpectations()) {
    if (expected.path.find("/Path") == std::string::npos) continue;
    const Sheet sheet(RESOURCES_FOLDER "/" + expected.path + "-sheet");
    ASSERT_TRUE(sheet.isThere()) << expected.path;
    for (const rapidjson::Value& frame : sheet.frames().GetArray()) {
      const std::string name = frame["name"].GetString();
      const int top = frame["sourceY"].GetInt(), bottom = top + frame["height"].GetInt();
      const bool isFull = kFullHeight.contains(name);
      EXPECT_EQ(bottom == frame["sourceHeight"].GetInt(), isFull || kToTheBottom.contains(name)) << name;
      EXPECT_TRUE(!isFull || top == 0) << name;
    }
  }
}

TEST(MapPaths, LeadToEveryLevel) {
  for (const ExpectedSheet& expected : readExpectations()) {
    if (expected.levels.empty()) continue;
    const Sheet sheet(RESOURCES_FOLDER "/" + expected.path + "-sheet");
    ASSERT_TRUE(sheet.isThere()) << expected.path;
    for (const SDL_Point& level : expected.levels) {
      const bool isOnPath = std::ranges::any_of(sheet.frames().GetArray(), [&](const rapidjson::Value& frame) {
        if (std::string(frame["name"].GetString()).find("layer2") == std::string::npos) return false;
        // The map draws the paths at twice their size around the centre of a screen.
        const SDL_Point point{frame["sourceWidth"].GetInt() / 2 + level.x / 2 - frame["sourceX"].GetInt(),
                              frame["sourceHeight"].GetInt() / 2 + level.y / 2 - frame["sourceY"].GetInt()};
        const SDL_Rect place = sheet.placeOf(frame), picture{0, 0, place.w, place.h};
        return SDL_PointInRect(&point, &picture) &&
               showsSomething(*sheet.image, {place.x + point.x, place.y + point.y, 1, 1});
      });
      EXPECT_TRUE(isOnPath) << expected.path << ": " << level.x << " " << level.y;
    }
  }
}
