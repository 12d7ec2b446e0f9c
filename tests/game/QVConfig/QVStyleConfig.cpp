// Draws every style of the game once, in the size and with the label that it has on its screen. The pages lie beside
// the test program, in the folder "styles", for people to look at.
#include <SDL.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "Capture.h"
#include "Colour.h"
#include "GameModules.h"
#include "LibraryModules.h"
#include "QVStyle.h"
#include "Shapes.h"
#include "TestApplication.h"
#include "Textures.h"

namespace {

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
                {"hudBorder", 300, 160}};

class StylePages : public TestApplication {
 protected:
  StylePages() { open(2); }

  /// With so many pixels for a unit.
  void open(double scale) {
    ApplicationSettings settings = testSettings();
    settings.facts->windowWidth = 320 * scale;
    settings.facts->windowHeight = 480 * scale;
    page = nullptr;
    restart(settings);
    addLibraryModules();
    addGameModules();
    app().modules.load("QVStyleConfig");
    beginPage();
  }

  void beginPage() {
    if (page) page->destroy();
    page = app().stage.insert(make<Group>());
    page->insert(make<Rect>(centerX, centerY, screenWidth, screenHeight))->fill = rgb(140, 60, 170);
    left = top = kMargin;
    rowHeight = 0;
  }
  /// Saves the page under the name of the test.
  void endPage() {
    char* programFolder = SDL_GetBasePath();
    const std::string folderOfPages = std::string(programFolder) + "styles/";
    SDL_free(programFolder);
    std::filesystem::create_directories(folderOfPages);
    const std::string name = testing::UnitTest::GetInstance()->current_test_info()->name();
    saveScreen(folderOfPages + name + "-" + std::to_string(++pages) + ".png");
    EXPECT_EQ(takePrinted(), "");
    beginPage();
  }

  /// Puts an element beside the last one, or where else there is room, with its identifier below.
  void show(const Ref<DisplayObject>& element, const char* identifier) {
    const double width = std::max(element->width(), kLeastWidth) + kMargin, height = element->height() + kLineHeight;
    if (left + width > screenWidth) {
      left = kMargin;
      top += std::exchange(rowHeight, 0);
    }
    if (top + height > screenHeight) endPage();
    element->x = left + width / 2;
    element->y = top + element->height() / 2;
    page->insert(element);
    page->insert(make<Text>(
        {.text = identifier, .x = element->x, .y = top + height - kLineHeight / 2, .fontSize = kLineHeight / 2}));
    left += width;
    rowHeight = std::max(rowHeight, height);
  }

  static constexpr double kMargin = 5, kLeastWidth = 70, kLineHeight = 12;
  Ref<Group> page;
  int pages = 0;
  double left = 0, top = 0, rowHeight = 0;
};

TEST_F(StylePages, Texts) {
  for (const char* identifier : kTexts) show(QVStyle->newText(identifier, {.label = "Level 128"}), identifier);
  endPage();
  EXPECT_EQ(configQVStyle->text.size(), std::size(kTexts));
}

TEST_F(StylePages, Buttons) {
  for (const auto& [identifier, label] : kButtons) show(QVStyle->newButton(identifier, {.label = label}), identifier);
  endPage();
  EXPECT_EQ(configQVStyle->buttons.size(), std::size(kButtons));
}

TEST_F(StylePages, Holders) {
  for (const auto& [identifier, label] : kHolders) show(QVStyle->newHolder(identifier, {.label = label}), identifier);
  endPage();
  EXPECT_EQ(configQVStyle->holder.size(), std::size(kHolders));
}

TEST_F(StylePages, Borders) {
  for (const auto& [identifier, width, height] : kBorders) {
    show(QVStyle->newBorder(identifier, {.width = width, .height = height}), identifier);
  }
  endPage();
  EXPECT_EQ(configQVStyle->border.size(), std::size(kBorders));
}

// Even where a unit has no whole number of the picture's own pixels.
TEST_F(StylePages, LinesOfAFrameGoOnFromPieceToPiece) {
  constexpr int kScale = 3, kCorner = 68 * kScale, kSameShade = 8;
  open(kScale);
  const auto box = page->insert(QVStyle->newBox("defaultBox", {.width = 300, .height = 300}));
  const std::string file = documents + "/box.png";
  saveBounds(file, box->contentBounds());
  const Pixels picture = readPixels(file);
  const auto red = [&](int x, int y) {
    return int{static_cast<const unsigned char*>(picture->pixels)[y * picture->pitch + 4 * x]};
  };
  int step = 0;  // the largest, over all seams
  for (const int seam : {kCorner, picture->w - kCorner}) {
    for (int i = 0; i < picture->w; ++i) {
      step = std::max(step, std::abs(red(seam - 1, i) - red(seam, i)));
      step = std::max(step, std::abs(red(i, seam - 1) - red(i, seam)));
    }
  }
  EXPECT_LE(step, kSameShade);
}

// As the tutorial popup shows them.
TEST_F(StylePages, BackgroundBoxAndTutorial) {
  for (const ImageParams& picture : configQVStyle->tutorial) {
    const auto background = page->insert(QVStyle->newBackground("popupBackground"));
    background->x = centerX;
    background->y = centerY;
    const auto box = page->insert(QVStyle->newBox("defaultBox", {.width = 300, .height = 380}));
    box->insert(QVStyle->newImage(picture));
    endPage();
  }
  EXPECT_EQ(pages, 6);
}

}  // namespace
