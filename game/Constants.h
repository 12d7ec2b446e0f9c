#pragma once

// What the player owns and buys, and the keys under which it is stored. Every text holds its own name, so that it can
// be stored in a file, sent in a notification or written to a log and still be read back by name.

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

/// The home and the map offer an advert only from this level on.
inline constexpr int kMinLevelforInterstitial = 7;
inline constexpr int kTextYOffset = 2;  // moves texts down
