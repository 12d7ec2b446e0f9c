// Draws every style of the game once, in the size and with the label that it has on its screen. The pages lie beside
// the test program, in the folder "styles", for people to look at.
#include <SDL.h>
#include <gmock/gmock.h>

#include <filesystem>

#include "Capture.h"
#include "Colors.h"
#include "GameModules.h"
#include "LibraryModules.h"
#include "QVStyle.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

using testing::ElementsAre;
using testing::Pair;

constexpr struct {
  const char* identifier;
  const char* label = "";
} kButtons[] = {
    {"playButton"},
    {"backButton"},
    {"homeButton"},
    {"removeAdsButton"},
    {"restorePurchasesButton"},
    {"homeSettingsButton"},
    {"homeFacebookButton"},
    {"homeMoreGamesButton"},
    {"checkboxOn"},
    {"checkboxOff"},
    {"coinsShopButton", "12500"},
    {"heartsShopButton"},
    {"levelButtonCompleted", "27"},
    {"levelButtonUnlocked", "128"},
    {"levelButtonLocked", "129"},
    {"boostPriceTag", "500"},
    {"HudPauseButton"},
    {"popupResumeButton"},
    {"pauseMenu"},
    {"pauseTutorial"},
    {"exitLevelOk", "EXIT"},
    {"popupGreenButton", "CANCEL"},
    {"outOfMovesContinue", "1500"},
    {"outOfMovesGiveUp", "GIVE UP"},
    {"popupNextButton"},
    {"pauseRetry"},
    {"loseGameRetry"},
    {"popupCloseButton"},
    {"popupGetButton"},
    {"buyiAPButton"},
    {"buyCoinsButton", "300"},
    {"coinsShopFacebookButton"},
    {"popupGateFacebookButton"},
};

constexpr const char* kTexts[] = {
    "hudMoves",
    "popupTitle",
    "pauseText1",
    "pauseText2",
    "settingsHeader",
    "coinsHolder",
    "heartsHolder",
    "nextHeartText",
    "newLifeText",
    "hudLevelText",
    "settingsOptions",
    "HudTimeTitleText",
    "HudTimeText",
    "HudLevelText",
    "HudScoreTitleText",
    "HudScoreText",
    "HudGoalsTextTitle",
    "HudGoalIndicatorText",
    "PositivePointsText",
    "NegativePointsText",
    "ExtraTimeText",
    "HudCrystalAmountText",
    "HudShapeAmountText",
    "GameGoalText",
    "GameGoalText2",
    "BoxTextTitle",
    "BoxTextTitle2",
    "PopupDescription",
    "coinsShopText",
    "InGameShapeCompleteScore",
    "InGameShapeCompleteScoreShadow",
};

constexpr struct {
  const char* identifier;
  const char* label = "";
} kHolders[] = {{"BoxTitleHolder", "NOT ENOUGH COINS!"},
                {"BoxTitleHolder2", "LEVEL 128"},
                {"goalHolder"},
                {"movesHolder"},
                {"starsHolder"}};

constexpr struct {
  const char* identifier;
  double width, height;
} kBorders[] = {{"coinShopButtonBox", 260, 68},
                {"coinShopButton2Box", 260, 68},
                {"heartsShopButtonBox", 260, 124},
                {"hudBorder", 324, 200}};

class StylePages : public TestApplication {
 protected:
  StylePages() {
    ApplicationSettings settings = testSettings();
    settings.facts->windowWidth = 640;
    settings.facts->windowHeight = 960;
    restart(settings);
    addLibraryModules();
    addGameModules();
    app().modules.load("QVStyleConfig");
    page = app().stage.insert(make<Group>());
    page->insert(make<Rect>(centerX, centerY, screenWidth, screenHeight))->fill = rgb(140, 60, 170);
  }

  /// Puts an element under the last one, or beside it while there is room, with its identifier below.
  void show(const Ref<DisplayObject>& element, const char* identifier, double width, double height) {
    const double needed = std::max(width, 70.0) + 6;
    if (left + needed > screenWidth) {
      left = 4;
      top += rowHeight;
      rowHeight = 0;
    }
    element->x = left + needed / 2;
    element->y = top + height / 2;
    page->insert(element);
    page->insert(make<Text>(TextParams{.text = identifier, .x = element->x, .y = top + height + 5, .fontSize = 6}));
    left += needed;
    rowHeight = std::max(rowHeight, height + 12);
  }
  void save(const std::string& name) {
    char* programFolder = SDL_GetBasePath();
    const std::string pages = std::string(programFolder) + "styles/";
    SDL_free(programFolder);
    std::filesystem::create_directories(pages);
    saveScreen(pages + name + ".png");
    EXPECT_EQ(takePrinted(), "");
  }

  Ref<Group> page;
  double left = 4, top = 6, rowHeight = 0;
};

template <class Section, class List>
void expectSame(const Section& section, const List& list) {
  EXPECT_EQ(section.size(), std::size(list));
}

TEST_F(StylePages, Buttons) {
  for (const auto& [identifier, label] : kButtons) {
    const Ref<WidgetButton> button = QVStyle->newButton(identifier, {.label = label});
    show(button, identifier, button->width(), button->height());
  }
  expectSame(configQVStyle->buttons, kButtons);
  save("buttons");
}

TEST_F(StylePages, Texts) {
  for (const char* identifier : kTexts) {
    const Ref<TextObject> text = QVStyle->newText(identifier, {.label = "Level 128"});
    show(text, identifier, text->width(), text->height());
  }
  expectSame(configQVStyle->text, kTexts);
  save("texts");
}

TEST_F(StylePages, Holders) {
  for (const auto& [identifier, label] : kHolders) {
    const Ref<Holder> holder = QVStyle->newHolder(identifier, {.label = label});
    show(holder, identifier, holder->width(), holder->height());
  }
  expectSame(configQVStyle->holder, kHolders);
  save("holders");
}

TEST_F(StylePages, Borders) {
  for (const auto& [identifier, width, height] : kBorders) {
    show(QVStyle->newBorder(identifier, {.width = width, .height = height}), identifier, width, height);
  }
  expectSame(configQVStyle->border, kBorders);
  save("borders");
}

TEST_F(StylePages, BoxesAndTutorial) {
  const Ref<DisplayObject> background = page->insert(QVStyle->newBackground("popupBackground"));
  background->x = centerX;
  background->y = centerY;
  const Ref<Box> box = page->insert(QVStyle->newBox("defaultBox", {.width = 300, .height = 380}));
  box->insert(QVStyle->newHolder("BoxTitleHolder", {.label = "TUTORIAL", .x = 0, .y = -175}));
  for (std::size_t i = 0; i < configQVStyle->tutorial.size(); ++i) {
    const Ref<Image> shown = box->insert(QVStyle->newImage(configQVStyle->tutorial[i]));
    save("tutorial-" + std::to_string(i + 1));
    shown->destroy();
  }
}

}  // namespace
