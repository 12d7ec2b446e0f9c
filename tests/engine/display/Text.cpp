// Texts: their boxes, which must be the same on every screen, and how they look.
#include "Text.h"

#include "Fonts.h"
#include "PictureComparison.h"
#include "Shapes.h"
#include "TestApplication.h"
#include "Textures.h"
#include "Utf8.h"

namespace {

class Texts : public TestApplication {
 protected:
  void openWindow(double width, double height) {
    ApplicationSettings settings = testSettings();
    settings.facts->windowWidth = width;
    settings.facts->windowHeight = height;
    restart(settings);
  }
  static double widthOf(const std::string& text) { return make<Text>({.text = text})->width(); }
  static double lineHeight() { return make<Text>({})->height(); }
  static double linesOf(const std::string& text, double width) {
    // Even an empty text is one line high, so this division counts lines. 20.25 has an exact
    // binary form: 60.75 gives exactly 3, and the results can be compared without a tolerance.
    return make<Text>({.text = text, .width = width})->height() / lineHeight();
  }
};

}  // namespace

TEST_F(Texts, MeasureTheirLines) {
  EXPECT_EQ(widthOf(""), 0);
  // The default size of 16 gives 20.224, which is 80.9 quarters of a unit and is rounded to 81.
  EXPECT_EQ(lineHeight(), 20.25);  // 1.264 times the size, at four pixels a unit
  EXPECT_NEAR(widthOf("0000000000"), 10 * 0.553 * 16, 0.25);
  EXPECT_EQ(widthOf("1111111111"), widthOf("8888888888"));  // numbers that count stand still
  EXPECT_GT(widthOf("12  "), widthOf("12"));
  EXPECT_LT(widthOf("AV"), widthOf("A") + widthOf("V"));
  EXPECT_EQ(widthOf("wide line\nx"), widthOf("wide line"));
  EXPECT_GE(widthOf("c\u200bd"), widthOf("cd"));  // a sign that the font lacks puts no letter over another
}

TEST_F(Texts, StayOpaqueWhenAFadeOvershoots) {
  auto text = application->stage.insert(make<Text>({.text = "I", .x = 160, .y = 240, .fontSize = 200}));
  // The stem of the letter covers the middle of its box, where the colour is read. An alpha above
  // 1 must draw just like 1.
  text->alpha = 1.2;
  EXPECT_EQ(colourAt(160, 240), Colour(1));
}

TEST_F(Texts, WrapWhereTheirBoxEnds) {
  const std::string words = "one two three";
  const double whole = widthOf(words);
  struct Case {
    std::string text;
    double width, lines;
  };
  // A width of 0 means that nothing wraps. A line that fits exactly stays whole, and one unit less
  // breaks it. A newline at the end opens an empty line, hence 3. In the last case the i stands
  // alone and the seven W follow as 3, 3 and 1, which makes 4.
  const Case cases[] = {
      {words, 0, 1},
      {words, whole, 1},
      {words, whole - 1, 2},
      {words, widthOf("three"), 3},
      {words + "   ", whole, 1},  // blanks at the end of a line need no room
      {"one\ntwo\n", 200, 3},
      {"", 50, 1},
      {"iiiiiiiiii", widthOf("iiiii"), 2},
      {"W", 1, 1},  // a letter that is too wide stands alone
      {"two-part", widthOf("part-"), 2},
      {"i WWWWWWW", widthOf("i WWW"), 4},  // nor does a broken word begin with a letter too many
  };
  for (const auto& [text, width, lines] : cases) EXPECT_EQ(linesOf(text, width), lines) << text << " in " << width;

  auto fixed = make<Text>({.text = words, .width = 40, .height = 33});
  EXPECT_EQ(fixed->width(), 40);
  EXPECT_EQ(fixed->height(), 33);
}

TEST_F(Texts, AreLaidOutTheSameOnEveryScreen) {
  std::vector<double> sizes;
  // The windows differ in pixels, and the last one in shape too. The sizes must agree to the last
  // bit: if the layout followed real pixels, a line could break at another word on another screen.
  for (const auto& [width, height] : {std::pair(320, 480), {640, 960}, {1280, 2274}}) {
    openWindow(width, height);
    const Text::Params params{.text = "A text of some length, in a box", .width = 77.5, .fontSize = 13.5};
    sizes.push_back(make<Text>(params)->height());
    sizes.push_back(widthOf(params.text));
  }
  EXPECT_EQ(sizes, (std::vector{sizes[0], sizes[1], sizes[0], sizes[1], sizes[0], sizes[1]}));
}

TEST_F(Texts, KeepTheirAnchorPointWhenTheyChange) {
  auto text = make<Text>({.text = "9", .x = 100, .y = 50});
  // The right edge now lies at x, so a longer text grows to the left, while the middle stays at y
  // 50. The height at size 32 is 40.448, rounded to 40.5.
  text->anchorX = 1;
  const double narrow = text->width();
  text->setText("1000");
  EXPECT_GT(text->width(), narrow);
  EXPECT_EQ(text->contentBounds().xMax, 100);
  EXPECT_EQ(text->contentBounds().centre().y, 50);
  text->setFontSize(32);
  EXPECT_EQ(text->contentBounds().xMax, 100);
  EXPECT_EQ(text->height(), 40.5);
}

TEST_F(Texts, UseTheSystemFontInPlaceOfAMissingOne) {
  // Comparing addresses shows that both names lead to the same font object; the empty name stands
  // for the system font.
  EXPECT_EQ(&app().fonts.find("NoSuchFont"), &app().fonts.find(""));
  EXPECT_EQ(&app().fonts.find("QVBuildSettings.json"), &app().fonts.find("")) << "which is no font";
  EXPECT_EQ(&app().fonts.find("gamefont"), &app().fonts.find("gamefont.ttf"));

  ApplicationSettings settings = testSettings();
  settings.systemFont = "missing.ttf";
  restart(settings);
  // With the system font itself missing there is nothing to fall back on, and the error comes when
  // a text is made, not at the restart.
  EXPECT_THROW(make<Text>({}), Error);
}

TEST_F(Texts, ReadBrokenBytesAsOneUnknownLetterEach) {
  struct Case {
    std::string_view text;
    std::u32string letters;
  };
  const Case cases[] = {{"a\u00e9\u20ac\U0001F600", U"a\u00e9\u20ac\U0001F600"},
                        {"\xE2\x82", U"\uFFFD"},      // cut off
                        {"\xC3(", U"\uFFFD("},        // not continued
                        {"\xC0\x80", U"\uFFFD"},      // longer than it need be
                        {"\xED\xA0\x80", U"\uFFFD"},  // half of a pair
                        {"\x80\xFF", U"\uFFFD\uFFFD"}};
  for (const auto& [text, letters] : cases) {
    std::u32string read;
    // takeLetter() cuts what it has read from the front of rest, so the loop ends only if broken
    // bytes are used up as well. A sequence cut short gives one letter for its two bytes, but the
    // bracket after \xC3 must survive.
    for (std::string_view rest = text; !rest.empty();) read += takeLetter(rest);
    EXPECT_EQ(read, letters);
  }
}

TEST_F(Texts, LookRight) {
  openWindow(640, 960);
  Stage& stage = application->stage;
  stage.insert(make<Rect>(160, 240, 320, 480))->fill = {0.25, 0.12, 0.45};
  double y = 20;
  for (const double size : {8, 12, 16, 24, 40}) {
    stage.insert(make<Text>({.text = "Level 1250", .x = 160, .y = y, .fontSize = size}));
    y += size * 1.4;
  }
  const std::string words = "Words that wrap in their box";
  double x = 55;
  for (const Alignment align : {Alignment::kLeft, Alignment::kCentre, Alignment::kRight}) {
    const auto text = stage.insert(make<Text>({.text = words, .x = x, .y = 210, .width = 95, .align = align}));
    // Laid over the text with the sizes it reports, so that the picture shows whether the letters
    // keep to their box.
    stage.insert(make<Rect>(x, 210, text->width(), text->height()))->fill = {1, 0.2};
    x += 105;
  }
  const auto turned = stage.insert(make<Text>({.text = "Turned", .x = 80, .y = 300, .fontSize = 24}));
  turned->rotation = -20;
  const auto grown = stage.insert(make<Text>({.text = "Grown", .x = 220, .y = 300, .fontSize = 16}));
  grown->xScale = grown->yScale = 2.2;
  grown->fill = {1, 0.85, 0.2};
  stage.insert(make<Rect>(160, 400, 200, 44, 12))->fill = {0.3, 0.7, 0.2};
  const auto faded = stage.insert(make<Text>({.text = "PLAY 0123", .x = 160, .y = 400, .fontSize = 30}));
  faded->alpha = 0.6;
  expectScreen(TEST_DATA_FOLDER "/engine/display/expected/texts.png");
}

TEST_F(Texts, DrawAnewWhatHadToMakeRoomForOtherSizes) {
  auto text = application->stage.insert(make<Text>({.text = "8", .x = 160, .y = 240, .fontSize = 300}));
  const Colour before = colourAt(160, 240);
  // Makes sure that the point lies on the letter; on bare background the comparison at the end
  // would pass whatever was drawn.
  EXPECT_GT(before.r, 0.9);
  std::size_t most = 0;
  for (int size = 100; size < 400; size += 4) {
    text->setText("WM@");
    text->setFontSize(size);
    // Drawing is what needs the letters in this size, so the memory is measured right after it. 75
    // sizes pass by, and older ones must give way to stay below 40 MiB.
    application->draw();
    most = std::max(most, application->textures.bytesInUse());
    advance(16);
  }
  EXPECT_LT(most, 40u << 20);
  text->setText("8");
  text->setFontSize(300);
  EXPECT_EQ(colourAt(160, 240), before);
}
