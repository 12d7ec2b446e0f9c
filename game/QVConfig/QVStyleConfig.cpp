#include "QVStyleConfig.h"

#include "Colors.h"
#include "QVScreenDimensions.h"
#include "Sheets.h"

namespace {

constexpr char kFont[] = "gamefont";
constexpr Colour kBlack{0}, kWhite{1};

// --- texts -----------------------------------------------------------------------------------------------------------

constexpr struct {
  const char* identifier;
  double size;
  Colour color;
} kTexts[] = {
    {"hudMoves", 30, kWhite},
    {"popupTitle", 30, kBlack},
    {"pauseText1", 30, rgb(241, 169, 255)},
    {"pauseText2", 14, {0.756078, 0.530196, 0.8}},
    {"settingsHeader", 30, kWhite},
    {"coinsHolder", 16, rgb(255, 236, 36)},
    {"heartsHolder", 16, rgb(88, 5, 13)},
    {"nextHeartText", 12, rgb(255, 212, 212)},
    {"newLifeText", 30, rgb(255, 136, 137)},
    {"hudLevelText", 14, kWhite},
    {"settingsOptions", 22, kWhite},
    {"HudTimeTitleText", 18, kWhite},
    {"HudTimeText", 19, kWhite},
    {"HudLevelText", 20, kWhite},
    {"HudScoreTitleText", 18, kWhite},
    {"HudScoreText", 16, rgb(255, 0, 0)},
    {"HudGoalsTextTitle", 18, kWhite},
    {"HudGoalIndicatorText", 13, kWhite},
    {"PositivePointsText", 20, rgb(250, 240, 35)},
    {"NegativePointsText", 20, rgb(255, 45, 45)},
    {"ExtraTimeText", 20, rgb(220, 175, 255)},
    {"HudCrystalAmountText", 20, kWhite},
    {"HudShapeAmountText", 20, kWhite},
    {"GameGoalText", 16, kWhite},
    {"GameGoalText2", 12, rgb(0, 255, 220)},
    {"BoxTextTitle", 17, rgb(69, 5, 26)},
    {"BoxTextTitle2", 24, rgb(69, 5, 26)},
    {"PopupDescription", 14, rgb(241, 169, 255)},
    {"coinsShopText", 14, rgb(69, 18, 84)},
    {"InGameShapeCompleteScore", 25, kWhite},
    {"InGameShapeCompleteScoreShadow", 25, kBlack},
};

StyleSection<TextStyle> textStyles() {
  StyleSection<TextStyle> styles;
  for (const auto& [identifier, size, color] : kTexts) {
    styles[identifier] = {.font = kFont, .size = size, .color = color};
  }
  styles["InGameShapeCompleteScore"].shadowStyle = "InGameShapeCompleteScoreShadow";
  styles["InGameShapeCompleteScore"].shadowOffset = {{4, 4}};
  return styles;
}

// --- buttons ---------------------------------------------------------------------------------------------------------

/// The label of a button that has no word drawn into its picture.
struct Label {
  double size = 14;
  Colour color = kWhite;
  double x = 0, y = 0;  // from the middle of the picture
};

// The pictures of each are "..._notpressed" and "..._pressed".
const struct {
  const char* identifier;
  const char* sheet;
  const char* picture;
  Label label{};
} kButtons[] = {
    // home, settings and map
    {"playButton", kGeneralSheet, "bt_play"},
    {"backButton", kGeneralSheet, "bt_back"},
    {"homeButton", kGeneralSheet, "bt_menu"},
    {"removeAdsButton", kGeneralSheet, "bt_removeads"},
    {"restorePurchasesButton", kGeneralSheet, "bt_restore"},
    {"homeSettingsButton", kHomeSheet, "bt_config"},
    {"homeFacebookButton", kHomeSheet, "bt_like"},
    {"homeMoreGamesButton", kHomeSheet, "bt_moregames"},
    {"coinsShopButton", kMapHudSheet, "hud_coin_bt", {16, rgb(255, 236, 36), -2, 0}},
    {"heartsShopButton", kMapHudSheet, "hud_life_bt"},

    // before a level
    {"boostPriceTag", kPopupSheet, "bt_coin2", {16, rgb(255, 236, 36), 8, 0}},

    // in a level
    {"HudPauseButton", kGameHudSheet, "bt_pause"},
    {"popupResumeButton", kPopupSheet, "bt_play"},
    {"pauseMenu", kPopupSheet, "bt_map"},
    {"pauseTutorial", kPopupSheet, "bt_tutorial"},
    // these two take any short word
    {"exitLevelOk", kPopupSheet, "bt_short2", {16, kWhite, 0, -2}},
    {"popupGreenButton", kPopupSheet, "bt_short", {16, kWhite, 0, -2}},
    {"outOfMovesContinue", kPopupSheet, "bt_continue", {18, kWhite, 8, 6}},
    {"outOfMovesGiveUp", kPopupSheet, "bt_giveup", {20, kWhite, 0, -2}},

    // after a level
    {"popupNextButton", kPopupSheet, "bt_next"},
    {"pauseRetry", kPopupSheet, "bt_retry"},
    {"loseGameRetry", kPopupSheet, "bt_retrygreen"},

    // shops, offers and the gate
    {"popupCloseButton", kPopupSheet, "bt_close"},
    {"popupGetButton", kPopupSheet, "bt_get"},
    {"buyiAPButton", kPopupSheet, "bt_cash"},
    {"buyCoinsButton", kPopupSheet, "bt_coin", {18, kWhite, 10, -2}},
    {"coinsShopFacebookButton", kPopupSheet, "bt_free"},
    {"popupGateFacebookButton", kPopupSheet, "bt_facebook"},
};

ButtonStyle buttonStyle(const char* sheet, const std::string& released, const std::string& pressed,
                        const Label& label) {
  return {.imageSheet = sheet,
          .defaultImage = released,
          .overImage = pressed,
          .font = kFont,
          .fontSize = label.size,
          .labelColor = {label.color},
          .labelXOffset = label.x,
          .labelYOffset = label.y};
}

StyleSection<ButtonStyle> buttonStyles() {
  StyleSection<ButtonStyle> styles;
  for (const auto& [identifier, sheet, picture, label] : kButtons) {
    const std::string name = picture;
    styles[identifier] = buttonStyle(sheet, name + "_notpressed", name + "_pressed", label);
  }

  // A finger on a switch shows what lifting it will bring.
  styles["checkboxOn"] = buttonStyle(kGeneralSheet, "checked_pressed", "checked_notpressed", {});
  styles["checkboxOff"] = buttonStyle(kGeneralSheet, "checked_notpressed", "checked_pressed", {});

  // The player's creature stands on the upper half of the level that is open.
  const auto level = [](const char* picture, const Label& label) {
    return buttonStyle(kMapSheet, picture, picture, label);
  };
  styles["levelButtonCompleted"] = level("lvl_holder_completed", {18, rgb(110, 52, 0), 0, -3});
  styles["levelButtonUnlocked"] = level("lvl_holder_selected", {13, kWhite, 0, 4});
  styles["levelButtonLocked"] = level("lvl_holder_notcompleted", {18, rgb(47, 53, 96), 0, -3});
  return styles;
}

// --- frames ----------------------------------------------------------------------------------------------------------

ImageParams tile(const char* name) { return {.name = name, .imageSheet = kTilesSheet}; }

// Edges that are stretched between two corners of that size.
BorderPiece across(const char* name, double corner) {
  return {.image = tile(name), .scaled = true, .insetLeft = corner, .insetRight = corner};
}
BorderPiece upright(const char* name, double corner) {
  return {.image = tile(name), .scaled = true, .insetTop = corner, .insetBottom = corner};
}

/// A row of a shop is one edge, as high as the row.
BorderStyle rowStyle(const char* left, const char* middle, const char* right) {
  return {.topBorder = across(middle, 30),
          .topLeftCorner = BorderPiece{.image = tile(left)},
          .topRightCorner = BorderPiece{.image = tile(right)}};
}

StyleSection<BorderStyle> borderStyles() {
  const BorderPiece top = across("hud_border_top", 32), left = upright("hud_border_left", 32);
  const BorderPiece corner{.image = tile("hud_corner_topleft")};
  const auto mirrored = [](BorderPiece piece, double xScale, double yScale) {
    piece.xScale = xScale;
    piece.yScale = yScale;
    return piece;
  };
  return {
      {"coinShopButtonBox", rowStyle("box_coin_left", "box_coin_mid", "box_coin_right")},
      {"coinShopButton2Box", rowStyle("box_coin2_left", "box_coin2_mid", "box_coin2_right")},
      {"heartsShopButtonBox", rowStyle("box_heart_left", "box_heart_mid", "box_heart_right")},
      {"hudBorder",
       {.topBorder = top,
        .bottomBorder = mirrored(top, 1, -1),
        .leftBorder = left,
        .rightBorder = mirrored(left, -1, 1),
        .topLeftCorner = corner,
        .topRightCorner = mirrored(corner, -1, 1),
        .bottomRightCorner = mirrored(corner, -1, -1),
        .bottomLeftCorner = mirrored(corner, 1, -1)}},
  };
}

// --- panels ----------------------------------------------------------------------------------------------------------

StyleSection<BoxStyle> boxStyles() {
  constexpr double kCorner = 68;
  const BorderStyle frame{.topBorder = across("box_border_top", kCorner),
                          .bottomBorder = across("box_border_bottom", kCorner),
                          .leftBorder = upright("box_border_left", kCorner),
                          .rightBorder = upright("box_border_right", kCorner),
                          .topLeftCorner = BorderPiece{.image = tile("box_corner_topleft")},
                          .topRightCorner = BorderPiece{.image = tile("box_corner_topright")},
                          .bottomRightCorner = BorderPiece{.image = tile("box_corner_botright")},
                          .bottomLeftCorner = BorderPiece{.image = tile("box_corner_botleft")}};
  return {{"defaultBox", {.color = rgb(85, 32, 119), .inset = {8, 8, 8, 8}, .border = frame}}};
}

StyleSection<HolderStyle> holderStyles() {
  const ImageParams ribbon{.name = "title_holder", .imageSheet = kPopupSheet};
  constexpr double kMiddleOfRibbon = -3;
  const auto glass = [](const char* name) {
    return HolderStyle{.image = {.name = name, .imageSheet = kGameHudSheet}, .text = "GameGoalText"};
  };
  const TextStyle caption{.font = kFont, .size = 11, .color = rgb(230, 230, 240)};
  return {
      {"BoxTitleHolder", {.image = ribbon, .text = "BoxTextTitle", .yOffset = kMiddleOfRibbon}},
      {"BoxTitleHolder2", {.image = ribbon, .text = "BoxTextTitle2", .yOffset = kMiddleOfRibbon}},
      {"goalHolder", glass("hud_goal")},
      {"movesHolder", {.image = {.name = "hud_moves", .imageSheet = kGameHudSheet}, .text = caption, .yOffset = 15}},
      {"starsHolder", glass("hud_star")},
  };
}

StyleSection<BackgroundStyle> backgroundStyles() {
  return {{"popupBackground", {.color = rgb(43, 9, 32, 0.8), .width = screenWidth, .height = screenHeight}}};
}

std::vector<ImageParams> tutorialPages() {
  constexpr double kToMiddle = -6;  // what is drawn on a page stands a little to the right
  const auto page = [](const char* name, const char* sheet) {
    return ImageParams{.name = name, .imageSheet = sheet, .x = kToMiddle};
  };
  return {page("tutorial01", kTutorialSheet1), page("tutorial02", kTutorialSheet1),
          page("tutorial03", kTutorialSheet1), page("tutorial04", kTutorialSheet1),
          page("tutorial05", kTutorialSheet2), page("tutorial06", kTutorialSheet2)};
}

}  // namespace

StyleSheet gameStyleSheet() {
  return {.text = textStyles(),
          .background = backgroundStyles(),
          .border = borderStyles(),
          .buttons = buttonStyles(),
          .box = boxStyles(),
          .holder = holderStyles(),
          .tutorial = tutorialPages()};
}
