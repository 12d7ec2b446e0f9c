#pragma once

#include <string>

#include "QVProducts.h"

// What popups report of themselves.

/// With the level that is played.
void reportOfLevel(const std::string& event);
/// With how far the player has got.
void reportOfShop(const std::string& event);
/// Nothing for what gives no coins.
void reportAddedCoins(const Product& bought);
