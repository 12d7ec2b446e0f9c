#pragma once

#include "QVConfiguration.h"
#include "QVCredits.h"
#include "QVHighScoresManager.h"
#include "QVLocalNotifications.h"
#include "QVProducts.h"
#include "QVSettings.h"
#include "QVVersion.h"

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

QVLocalNotificationsConfig localNotifications();
inline constexpr char kBasicLocalNotification[] = "BasicLocalNotification";  // reminds the player of the game
