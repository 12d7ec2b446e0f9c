#pragma once

#include <string>

#include "Geometry.h"

/// Where a finger gets at what `Stage::describe` shows under a name, such as a button's id: in the middle of all that
/// is neither covered nor clipped away. Of several the topmost counts. Raises an error when there is none.
Point placeToTouch(const std::string& name);
