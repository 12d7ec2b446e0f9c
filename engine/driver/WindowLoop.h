#pragma once

/// Runs the application in its window by the real clock, until the player closes it or the program asks to end.
void runWindowLoop();

/// How large a window of that shape may be to fit well on this screen.
double fittingScale(double width, double height);
