#pragma once

#include "Application.h"

/// What the engine has to know of the game before the window opens.
ApplicationSettings gameSettings();

/// Starts the game: the library, the game's own services, then the first screen.
void startUp();
