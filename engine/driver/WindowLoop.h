#pragma once

/// Runs the application in its window by the real clock, until the player closes it or the program asks to end.
void runWindowLoop();
