#include "BitmapText.h"

#include <filesystem>

#include "Alone.h"
#include "LibraryModules.h"
#include "PictureComparison.h"
#include "QVBitmapText.h"
#include "QVConfiguration.h"
#include "QVLibrary.h"
#include "QVStyle.h"
#include "QVTextField.h"
#include "TestApplication.h"
#include "TouchablePlace.h"

namespace {

// The four signs are squares of 16 pixels in different colours. One of them takes two bytes.
constexpr char kFont[] = R"(info face="Tiles" size=20 outline=0
common lineHeight=32 base=20 scaleW=64 scaleH=16 pages=1
page id=0 file="four tiles.png"
chars count=5
char id=32 x=0 y=0 width=0 height=0 xoffset=0 yoffset=0 xadvance=10 page=0
char id=65 x=0 y=0 width=16 height=16 xoffset=1 yoffset=4 xadvance=18 page=0
char id=66 x=16 y=0 width=16 height=16 xoffset=1 yoffset=4 xadvance=18 page=0
char id=67 x=32 y=0 width=16 height=16 xoffset=1 yoffset=4 xadvance=18 page=0 chnl15=0 ignored=1
char id=233 x=48 y=0 width=16 height=16 xoffset=1 yoffset=4 xadvance=18 page=0
kerning first=65 second=66 amount=-2
)";
constexpr double kPixelSize = 21;  // at which a pixel is a unit

std::string replaced(std::string text, const std::string& part, const std::string& other) {
  return text.replace(text.find(part), part.size(), other);
}

}  // namespace

class BitmapTextsTest : public TestApplication {
 protected:
  BitmapTextsTest() {
    std::filesystem::copy(RESOURCES_FOLDER "/gamefont.ttf", documents);
    std::filesystem::copy(TEST_DATA_FOLDER "/engine/display/data/tiles.png", documents + "/four tiles.png");
    ApplicationSettings settings = testSettings();
    settings.resourceFolder = documents;
    restart(settings);
    addLibraryModules();
    write("tiles", kFont);
  }

  static void write(const std::string& name, const std::string& content) {
    app().files.write(name + ".fnt", Directory::kDocuments, content);
  }
  static Ref<Text> newText(Text::Params params) {
    if (params.font.empty()) params.font = "tiles";
    return QVBitmapText->newText(params);
  }
  static bool isOfPictures(const Ref<Text>& text) { return static_cast<bool>(text.as<BitmapText>()); }
};

TEST_F(BitmapTextsTest, StandAsTheFontSays) {
  const struct {
    const char* text;
    double width, height;  // of the room in which it wraps, and of its box
    double fontSize = kPixelSize;
    double room = 0;
  } kCases[] = {
      {"A", 16, 20},
      {"AC", 34, 20},
      {"AB", 32, 20},     // closer by the kerning
      {"A\tB", 32, 20},   // which also reaches over what the font lacks
      {"A B", 44, 20},    // between words it moves only what follows
      {"A B C", 70, 20},  //
      {"A", 32, 40, 41},
      {"C\nC", 16, 52},
      {"C\n\nC", 16, 84},
      {"CC CC", 50, 52, kPixelSize, 50},
      {"CC CC", 80, 20, kPixelSize, 80},
      {"CCCC", 40, 52, kPixelSize, 40},  // longer than a line
      {"C", 16, 52, kPixelSize, 16},     // the last word wants a unit more than it needs
      {"", 1, 20},
  };
  for (const auto& [text, width, height, fontSize, room] : kCases) {
    const auto made = newText({.text = text, .width = room, .fontSize = fontSize});
    EXPECT_EQ(made->width(), width) << text;
    EXPECT_EQ(made->height(), height) << text;
  }

  write("outlined", replaced(kFont, "outline=0", "outline=2"));
  EXPECT_EQ(newText({.text = "CC", .font = "outlined", .fontSize = kPixelSize})->width(), 35);
}

TEST_F(BitmapTextsTest, AreLaidOutAnewWhenTheyChange) {
  const auto text = newText({.text = "C", .fontSize = 0}).as<BitmapText>();
  EXPECT_EQ(text->fontSize(), 20);
  text->setFontSize(kPixelSize);
  text->setText("CC");
  EXPECT_EQ(text->width(), 34);
  text->setFont({});
  EXPECT_EQ(text->width(), 0);
}

TEST_F(BitmapTextsTest, ShowTheirLettersInTheirColours) {
  // A square of each colour, of which the yellow one has one of its own. It ends at the third byte.
  const auto text =
      newText({.text = "A\xC3\xA9\x43", .fontSize = kPixelSize, .colorForCharacter = {{3, Colour(0, 1, 0)}}});
  showAlone(text);
  const auto seen = [&] {  // the box is 52 wide, and each letter 2 below the middle
    std::string colours;
    for (const double x : {-18, 0, 18}) {
      const Colour colour = colourAt(160 + x, 242);
      colours += colour.r > 0.5 ? 'r' : colour.g > 0.5 ? 'g' : colour.b > 0.5 ? 'b' : '-';
    }
    return colours;
  };
  EXPECT_EQ(seen(), "rgb");
  text->fill = Colour(0);
  EXPECT_EQ(seen(), "-g-");
}

TEST_F(BitmapTextsTest, StandInTheirBoxAsTheyAreAligned) {
  const auto text = newText({.text = "A", .width = 90, .height = 60, .fontSize = kPixelSize}).as<BitmapText>();
  showAlone(text);
  const std::pair<Alignment, double> kPlaces[] = {
      {Alignment::kLeft, -37}, {Alignment::kCentre, 0}, {Alignment::kRight, 37}};
  for (const auto& [alignment, place] : kPlaces) {
    text->setAlignment(alignment);
    for (const auto& [other, x] : kPlaces) EXPECT_EQ(colourAt(160 + x, 242).r > 0.5, x == place);
  }
}

TEST_F(BitmapTextsTest, AreUsualTextsWhereTheFontIsNoGood) {
  const std::pair<const char*, const char*> kFaults[] = {
      {"four tiles.png", "no such page.png"},
      {"page id=0", "page id=1"},
      {"base=20", "base=0"},
      {"outline=0", "colour=0"},
      {"x=16", "x=60"},
      {"x=16", "x=-1"},
      {"width=16", "width=nan"},
      {"scaleW=64", "scaleW=0"},
      {"amount=-2", "amount=much"},
      {"xadvance=10", "xadvance1=10"},
  };
  for (const auto& [part, fault] : kFaults) {
    write("faulty", replaced(kFont, part, fault));
    EXPECT_FALSE(QVBitmapText->loadFont("faulty")) << fault;
    EXPECT_FALSE(isOfPictures(newText({.text = "A", .font = "faulty"}))) << fault;
  }
  write("faulty", "info outline=0\ncommon base=20\nchars count=0");
  EXPECT_FALSE(QVBitmapText->loadFont("faulty"));
  EXPECT_EQ(takePrinted(), "");
}

TEST_F(BitmapTextsTest, FindTheirFontOnce) {
  EXPECT_FALSE(isOfPictures(newText({.text = "A", .font = "late"})));
  write("late", kFont);
  EXPECT_FALSE(isOfPictures(newText({.text = "A", .font = "late"})));
  const Ref<BitmapFont> font = QVBitmapText->loadFont("late");
  EXPECT_TRUE(font);
  EXPECT_EQ(QVBitmapText->loadFont("late", "elsewhere/"), font);
  EXPECT_TRUE(isOfPictures(newText({.text = "A", .font = "late"})));
}

TEST_F(BitmapTextsTest, TakeThePlaceOfAllTextsWhenTheyAreToldTo) {
  const TextStyle style{.font = "tiles", .size = kPixelSize};
  QVBitmapText->loadFont("tiles");
  EXPECT_FALSE(isOfPictures(QVStyle->newText(style, {.label = "AC"})->main));
  QVBitmapText->overwriteDisplayNewText();
  QVBitmapText->overwriteDisplayNewText();
  const auto text = QVStyle->newText(style, {.label = "AC"});
  EXPECT_TRUE(isOfPictures(text->main));
  text->setText("A");
  EXPECT_EQ(text->width(), 16);
  EXPECT_FALSE(isOfPictures(QVStyle->newText(TextStyle{.font = "gamefont"}, {.label = "AC"})->main));

  QVTextFieldParams params;
  params.text = "AC";
  params.font = "tiles";
  EXPECT_NE(findTopmost<BitmapText>(*make<QVTextField>(params)), nullptr);
}

TEST_F(BitmapTextsTest, ServeTheWholeProgramOnWindowsPhones) {
  for (const std::string platformName : {"Android", "WinPhone"}) {
    ApplicationSettings settings = testSettings();
    settings.facts->platformName = platformName;
    restart(settings);
    addLibraryModules();
    QVLibrary.load();
    QVBitmapText->loadFont("ZUzurazovadiv", configQV->libAssetsFolder + "Fonts/");
    const auto text = QVStyle->newText(TextStyle{.font = "ZUzurazovadiv"}, {.label = "1999"});
    EXPECT_EQ(isOfPictures(text->main), platformName == "WinPhone");
  }
}
