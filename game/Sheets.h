#pragma once

// The packed pictures of the game. What is in each stands in assets/pictures/sheets, in the recipe of the same name. A
// zIbb for the board is made by `SpriteBlock->newSprite(type)`.

inline constexpr char kBackgroundSheet[] = "assets/General/Background-sheet.png";
inline constexpr char kGeneralSheet[] = "assets/General/General-sheet.png";
inline constexpr char kPopupSheet[] = "assets/General/Popup-sheet.png";
inline constexpr char kTilesSheet[] = "assets/General/Tiles-sheet.png";
inline constexpr char kHomeSheet[] = "assets/ScreenHome/Home-sheet.png";
inline constexpr char kMapSheet[] = "assets/ScreenMap/Map-sheet.png";
inline constexpr char kMapHudSheet[] = "assets/ScreenMap/Hud-sheet.png";
inline constexpr char kBlocksSheet[] = "assets/ScreenGame/Blocks-sheet.png";
inline constexpr char kGameSheet[] = "assets/ScreenGame/Game-sheet.png";
inline constexpr char kGameHudSheet[] = "assets/ScreenGame/GameHud-sheet.png";
inline constexpr char kTutorialSheet1[] = "assets/ScreenTutorial/Tutorial1-sheet.png";
inline constexpr char kTutorialSheet2[] = "assets/ScreenTutorial/Tutorial2-sheet.png";

// What the screens need. It is read ahead, while the player still looks at something else.
inline constexpr const char* kMapSheets[] = {kMapSheet, kMapHudSheet, kGeneralSheet};
inline constexpr const char* kLevelSheets[] = {kBlocksSheet, kTilesSheet, kGameSheet, kGameHudSheet};
inline constexpr const char* kLevelTutorialSheet = kTutorialSheet2;  // where the level has one
inline constexpr const char* kPopupSheets[] = {kPopupSheet, kMapHudSheet};
