#pragma once

/// Tells the player that what a button leads to isn't there yet: its address or account isn't set.
void tellNotReadyYet();
