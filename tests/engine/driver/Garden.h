#pragma once

/// A little program of two scenes that shows one of everything: groups, a sheet, a sprite, texts, blend modes and a
/// clipped part. It prints what it hears. The tests of this room start it as players do, from the command line.
void startGarden();
