#pragma once

#include "QVAds.h"
#include "QVAnalytics.h"
#include "QVAppTracker.h"
#include "QVConfiguration.h"
#include "QVCredits.h"
#include "QVDataAuth.h"
#include "QVFBConfig.h"
#include "QVHighScoresManager.h"
#include "QVLegalLinks.h"
#include "QVLocalNotifications.h"
#include "QVMoreGames.h"
#include "QVProducts.h"
#include "QVRatingConfig.h"
#include "QVSettings.h"
#include "QVShare.h"
#include "QVStoreRedirector.h"
#include "QVVersion.h"

/// All texts that name the game are made from this.
inline constexpr char kGameName[] = "zIzivud Wendrel";

// What this game tells the library: one function for each module that it configures. The list of the game's modules
// puts them where the library looks for them.

LibraryConfiguration libraryConfiguration();
StoreFlags storeFlags();
ModuleRedirections moduleRedirections();

QVCreditsConfig initialCredits();
QVSettingsConfig initialSettings();
QVVersionConfig dataVersion();
QVHighScoresManagerConfig highScores();
QVProductsConfig products();

QVAnalyticsConfig eventLog();
QVAppTrackerConfig attribution();
QVDataAuthConfig signing();
QVFBConfig socialNetwork();
QVShareConfig sharing();
QVMoreGamesConfig moreGames();
QVStoreRedirectorConfig storePages();
QVLegalLinksConfig legalLinks();
QVAdsConfig adverts();
QVRatingConfig ratingPrompt();

QVLocalNotificationsConfig localNotifications();
inline constexpr char kBasicLocalNotification[] = "BasicLocalNotification";  // reminds the player of the game

// Events of games with achievements.
inline constexpr char kAchievementEvent[] = "kAchievementEvent";
inline constexpr char kAchievementEvent2[] = "kAchievementEvent2";
