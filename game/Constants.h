#pragma once

#include <array>
#include <initializer_list>
#include <span>

#include "EnumNames.h"

// The words that the game's modules share. Every text constant holds its own name, so that it can be stored in a file,
// sent in a notification or written to a log and still be read back by name.

// --- where things are found ----------------------------------------------------------------------------------------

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

// --- what the player owns ------------------------------------------------------------------------------------------

inline constexpr char kCreditNoAds[] = "kCreditNoAds";  // adverts are removed
inline constexpr char kCreditCoins[] = "kCreditCoins";
inline constexpr char kCreditGifts[] = "kCreditGifts";  // lives

inline constexpr char kProductRemoveAds[] = "kProductRemoveAds";
inline constexpr char kProductCoinsPack1[] = "kProductCoinsPack1";
inline constexpr char kProductCoinsPack2[] = "kProductCoinsPack2";
inline constexpr char kProductCoinsPack3[] = "kProductCoinsPack3";
inline constexpr char kProductCoinsPack4[] = "kProductCoinsPack4";
inline constexpr char kProductFacebookCoinsPack[] = "kProductFacebookCoinsPack";  // once, for a share
inline constexpr char kProductHeartsPack1[] = "kProductHeartsPack1";              // one life for coins

// Keys of the settings, and what stands under them.
inline constexpr char kCurrentGameMode[] = "kCurrentGameMode";
inline constexpr char kGameModeNormal[] = "kGameModeNormal";
inline constexpr char kGameModeClassic[] = "kGameModeClassic";
inline constexpr char kFacebookCoinPackKey[] = "kFacebookCoinPackKey";  // the coins for a share have been taken
inline constexpr char kLastLevelReached[] = "kLastLevelReached";

inline constexpr char kHighScoresCategoryPrefix[] = "kHighScoresCategoryPrefix";  // followed by the level's number
inline constexpr char kHighScoreCategoryClassic[] = "kHighScoreCategoryClassic";
inline constexpr char kLeaderboardClassicHighScores[] = "kLeaderboardClassicHighScores";

// --- notifications -------------------------------------------------------------------------------------------------

inline constexpr char kPauseNotification[] = "kPauseNotification";
inline constexpr char kRestartNotification[] = "kRestartNotification";
inline constexpr char kResumeNotification[] = "kResumeNotification";
inline constexpr char kExitGameNotification[] = "kExitGameNotification";          // the scene to go to
inline constexpr char kNextLevelNotification[] = "kNextLevelNotification";        // whether the map moves on to it
inline constexpr char kScoreChangedNotification[] = "kScoreChangedNotification";  // the score
inline constexpr char kStarsChangedNotification[] = "kStarsChangedNotification";  // stars, total stars
inline constexpr char kMovesChangedNotification[] = "kMovesChangedNotification";  // a struct: moves left, bonus of each
inline constexpr char kOutOfMovesNotification[] = "kOutOfMovesNotification";      // how often the player went on
inline constexpr char kGameOverNotification[] = "kGameOverNotification";          // the result
inline constexpr char kGridFirstMoveNotification[] = "kGridFirstMoveNotification";
inline constexpr char kMoreMovesNotification[] = "kMoreMovesNotification";  // how many more
inline constexpr char kGiveUpNotification[] = "kGiveUpNotification";
inline constexpr char kGridUpdateNotification[] = "kGridUpdateNotification";
inline constexpr char kGridRemovedBlocksNotification[] = "kGridRemovedBlocksNotification";  // the blocks
inline constexpr char kGridJoinedBlocksNotification[] = "kGridJoinedBlocksNotification";    // the blocks, the last one
inline constexpr char kGridCompletedShapeNotification[] = "kGridCompletedShapeNotification";  // the path
inline constexpr char kGridRemovedBlockWithPowerUpNotification[] =
    "kGridRemovedBlockWithPowerUpNotification";  // the block, x and y of its middle on the board
inline constexpr char kGridRemovedOozeNotification[] = "kGridRemovedOozeNotification";
inline constexpr char kGridExtraMovesBonus[] = "kGridExtraMovesBonus";  // the score of one move left after a win
inline constexpr char kPostWinGameMovesChangedNotification[] = "kPostWinGameMovesChangedNotification";
inline constexpr char kPostWinGameFinishedNotification[] = "kPostWinGameFinishedNotification";
inline constexpr char kGoalNotification[] = "kGoalNotification";  // how far the goal is

// --- the board -----------------------------------------------------------------------------------------------------

/// What a level asks for.
enum class GoalKind {
  kGoalScore,    // reach a score
  kGoalMatch,    // match so many blocks of some types
  kGoalCollect,  // bring the pills down and out
  kGoalShape,    // complete link shapes
  kGoalOoze,     // clear the ooze
};
inline constexpr const char* kGoalKindNames[] = {"kGoalScore", "kGoalMatch", "kGoalCollect", "kGoalShape", "kGoalOoze"};
constexpr std::span<const char* const> namesOf(GoalKind) { return kGoalKindNames; }

/// What the player can buy before a level. The first two are also the power-ups of the board.
enum class BoostType {
  kBoostType1,  // blaster
  kBoostType2,  // wiper
  kBoostType3,  // easy combine
};
inline constexpr const char* kBoostTypeNames[] = {"kBoostType1", "kBoostType2", "kBoostType3"};
constexpr std::span<const char* const> namesOf(BoostType) { return kBoostTypeNames; }

enum class BlockType {
  kSingleBlockType1,  // the six colours of creatures
  kSingleBlockType2,
  kSingleBlockType3,
  kSingleBlockType4,
  kSingleBlockType5,
  kSingleBlockType6,
  kDoubleBlockType1,  // the white creature, made by joining singles
  kWallBlockType1,    // wall
  kDestructableWallBlockType1,
  kBlockerBlockType2,  // pill
};
inline constexpr const char* kBlockTypeNames[] = {
    "kSingleBlockType1", "kSingleBlockType2", "kSingleBlockType3", "kSingleBlockType4",           "kSingleBlockType5",
    "kSingleBlockType6", "kDoubleBlockType1", "kWallBlockType1",   "kDestructableWallBlockType1", "kBlockerBlockType2"};
constexpr std::span<const char* const> namesOf(BlockType) { return kBlockTypeNames; }

/// By number: the n-th is colour n of a level's waves.
inline constexpr std::array kSingleBlockTypes = {BlockType::kSingleBlockType1, BlockType::kSingleBlockType2,
                                                 BlockType::kSingleBlockType3, BlockType::kSingleBlockType4,
                                                 BlockType::kSingleBlockType5, BlockType::kSingleBlockType6};

/// Some of the types: `if (kMovableBlocks.contains(block.type)) ...`
class BlockTypes {
 public:
  constexpr BlockTypes(std::initializer_list<BlockType> members) {
    for (const BlockType member : members) isMember[static_cast<std::size_t>(member)] = true;
  }
  constexpr bool contains(BlockType type) const { return isMember[static_cast<std::size_t>(type)]; }

 private:
  std::array<bool, std::size(kBlockTypeNames)> isMember{};
};

inline constexpr BlockTypes kDoubleBlockTypes = {BlockType::kDoubleBlockType1};
inline constexpr BlockTypes kWallBlockTypes = {BlockType::kWallBlockType1, BlockType::kDestructableWallBlockType1};
inline constexpr BlockTypes kBlockerBlockTypes = {BlockType::kBlockerBlockType2};
/// Those that can be linked.
inline constexpr BlockTypes kMatchableBlocks = {BlockType::kSingleBlockType1, BlockType::kSingleBlockType2,
                                                BlockType::kSingleBlockType3, BlockType::kSingleBlockType4,
                                                BlockType::kSingleBlockType5, BlockType::kSingleBlockType6,
                                                BlockType::kDoubleBlockType1};
inline constexpr BlockTypes kMovableBlocks = kMatchableBlocks;

// --- numbers -------------------------------------------------------------------------------------------------------

/// The home and the map offer an advert only from this level on.
inline constexpr int kMinLevelforInterstitial = 7;
inline constexpr int kTextYOffset = 2;  // moves texts down
