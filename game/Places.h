#pragma once

// Where the game's modules, pictures and sounds are found.

// How the names of modules begin.
inline constexpr char spritesPath[] = "Sprites.";
inline constexpr char screensPath[] = "Screens.";
inline constexpr char utilsPath[] = "Utils.";
inline constexpr char levelsPath[] = "Levels.";
inline constexpr char particlesPath[] = "Particles.";
inline constexpr char popupsFolder[] = "Screens.Popups.";

inline constexpr char homeScreenFolder[] = "Screens.ScreenHome.";
inline constexpr char homeScreenScriptFile[] = "Screens.ScreenHome.ScreenHome";  // the scene that is entered first
inline constexpr char settingsScreenFolder[] = "Screens.ScreenSettings.";
inline constexpr char settingsScreenScriptFile[] = "Screens.ScreenSettings.ScreenSettings";
inline constexpr char mapScreenFolder[] = "Screens.ScreenMap.";
inline constexpr char mapScreenScriptFile[] = "Screens.ScreenMap.ScreenMap";
inline constexpr char gameScreenFolder[] = "Screens.ScreenGame.";
inline constexpr char gameScreenScriptFile[] = "Screens.ScreenGame.ScreenGame";

// A sheet is the picture file "<Folder><Name>-sheet.png" with the descriptor "<Path><Name>-sheet".
inline constexpr char resourcesPath[] = "assets.";
inline constexpr char resourcesFolder[] = "assets/";
inline constexpr char soundsResourcesFolder[] = "assets/Sounds/";
inline constexpr char generalResourcesPath[] = "assets.General.";
inline constexpr char generalResourcesFolder[] = "assets/General/";
inline constexpr char homeResourcesPath[] = "assets.ScreenHome.";
inline constexpr char homeResourcesFolder[] = "assets/ScreenHome/";
inline constexpr char tutorialResourcesPath[] = "assets.ScreenTutorial.";
inline constexpr char tutorialResourcesFolder[] = "assets/ScreenTutorial/";
inline constexpr char mapResourcesPath[] = "assets.ScreenMap.";
inline constexpr char mapResourcesFolder[] = "assets/ScreenMap/";
inline constexpr char gameResourcesPath[] = "assets.ScreenGame.";
inline constexpr char gameResourcesFolder[] = "assets/ScreenGame/";
