#pragma once

#include <cstddef>

/// How often this thread has asked for memory so far. Using it puts a counting `new` in the place of the usual one.
std::size_t allocationCount();
