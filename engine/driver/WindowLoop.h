#pragma once

/// Runs the application in its window by the real clock, until the player closes it or the program asks to end. Answers
/// true when it has to start anew: a phone may take all pictures away while the program is suspended.
bool runWindowLoop();
