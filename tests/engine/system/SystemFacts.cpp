#include "SystemFacts.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

TEST(SystemFacts, KnowTheMachinesThatTheProgramIsMadeFor) {
  struct Case {
    const char* name;
    const char* platform;
    const char* model;
    bool isTablet;
  };
  const Case cases[] = {
      {"iphone", "iPhone OS", "iPhone", false},   {"ipad", "iPhone OS", "iPad", true},
      {"android", "Android", "Phone", false},     {"android-tablet", "Android", "Tablet", true},
      {"amazon", "Android", "Kindle Fire", true}, {"windowsphone", "WinPhone", "Windows Phone", false}};
  for (const auto& [name, platform, model, isTablet] : cases) {
    const auto facts = SystemFacts::ofMachine(name);
    ASSERT_TRUE(facts) << name;
    EXPECT_EQ(facts->platformName, platform);
    EXPECT_EQ(facts->model, model);
    EXPECT_EQ(facts->environment, "device");
    EXPECT_LE(*facts->windowHeight, 900) << name << " does not fit on a desktop";
    if (facts->displayDensity) {
      EXPECT_EQ(std::hypot(*facts->displayWidthInches, *facts->displayHeightInches) >= 7, isTablet) << name;
      EXPECT_NEAR(*facts->windowWidth / *facts->displayWidthInches, *facts->displayDensity, 10) << name;
    }
  }
  EXPECT_FALSE(SystemFacts::ofMachine("iPhone"));
}

TEST(SystemFacts, TheDesktopIsNoneOfTheKnownSystems) {
  const SystemFacts facts = SystemFacts::ofThisMachine();
  EXPECT_EQ(facts.platformName, "Desktop");
  EXPECT_EQ(facts.environment, "simulator");
  EXPECT_FALSE(facts.systemVersion.empty());
  EXPECT_FALSE(facts.displayWidthInches);
  EXPECT_TRUE(facts.locale.starts_with(facts.language));
}
