#pragma once

#include <cstdint>

// Reports count players by brackets, not by single numbers. Each function gives the lower end of the bracket that a
// number lies in.

int getTierForCoins(std::int64_t coins);
int getTierForScore(int score);
int getTierForPlayCount(int playCount);
