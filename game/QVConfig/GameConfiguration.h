#pragma once

#include "QVConfiguration.h"

// What this game tells the library: one function for each module that it configures. The list of the game's modules
// puts them where the library looks for them.

LibraryConfiguration libraryConfiguration();
StoreFlags storeFlags();
ModuleRedirections moduleRedirections();
