#pragma once

/// Makes all modules of the game known to the running application.
void addGameModules();
