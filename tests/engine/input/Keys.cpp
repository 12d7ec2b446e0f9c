// Keys and their names.
#include "Keys.h"

#include <SDL.h>

#include "TestApplication.h"

using KeysOfProgram = TestApplication;

TEST_F(KeysOfProgram, GoToTheListeners) {
  std::string diary;
  application->events.addListener("key", [&](KeyEvent& event) {
    diary += event.keyName + " " + event.phase + " ";
    // Only "back" is claimed, and feed() hands that answer to its caller.
    return event.keyName == "back";
  });
  EXPECT_TRUE(application->keys.feed("back", "down"));
  EXPECT_FALSE(application->keys.feed("a", "up"));
  EXPECT_EQ(diary, "back down a up ");
}

TEST_F(KeysOfProgram, HaveTheNamesOfPhones) {
  // Escape stands in for a phone's back key, so both share one name.
  EXPECT_EQ(Keys::nameOf(SDLK_ESCAPE), "back");
  EXPECT_EQ(Keys::nameOf(SDLK_AC_BACK), "back");
  EXPECT_EQ(Keys::nameOf(SDLK_b), "b");
  EXPECT_EQ(Keys::nameOf(SDLK_VOLUMEUP), "volumeUp");
  for (const char* name : {"back", "b", "space", "5", "volumeUp"}) EXPECT_TRUE(Keys::isName(name)) << name;
  // Names are matched exactly: capitals don't count, nor does "escape", because that key is called
  // "back".
  for (const char* name : {"", "B", "escape", "any key"}) EXPECT_FALSE(Keys::isName(name)) << name;
}
