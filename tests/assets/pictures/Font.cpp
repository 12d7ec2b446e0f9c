#include <SDL_ttf.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <string>

TEST(GameFont, NumbersStandStillWhileTheyCount) {
  ASSERT_EQ(TTF_Init(), 0);
  TTF_Font* font = TTF_OpenFont(RESOURCES_FOLDER "/gamefont.ttf", 200);
  ASSERT_TRUE(font);
  const auto widthWith = [&](char digit) {
    std::string text = "0x0/0:00,0";
    std::replace(text.begin(), text.end(), '0', digit);
    int width = 0;
    TTF_SizeUTF8(font, text.c_str(), &width, nullptr);
    return width;
  };
  EXPECT_GT(widthWith('0'), 0);
  for (const char digit : std::string("123456789")) EXPECT_EQ(widthWith(digit), widthWith('0')) << digit;
  TTF_CloseFont(font);
  TTF_Quit();
}
