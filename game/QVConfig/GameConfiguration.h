#pragma once

#include "QVConfiguration.h"
#include "QVLocalNotifications.h"

// What this game tells the library: one function for each module that it configures. The list of the game's modules
// puts them where the library looks for them.

LibraryConfiguration libraryConfiguration();
StoreFlags storeFlags();
ModuleRedirections moduleRedirections();

QVLocalNotificationsConfig localNotifications();
inline constexpr char kBasicLocalNotification[] = "BasicLocalNotification";  // reminds the player of the game
