#pragma once

#include <optional>

#include "Colors.h"
#include "Group.h"

/// The drawing of the way through a map screen, by the number of its path. Where the colour changes below the screen,
/// the lower end is drawn in the next one.
Ref<Group> newPath(ColorTheme color, int pathType, std::optional<ColorTheme> nextColor);
/// Has its pictures read on another thread, for a path that is made soon.
void readPathAhead(int pathType);
/// The same for all paths that show when the map opens at a level.
void readPathsAround(int level);
