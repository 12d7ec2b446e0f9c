#pragma once

// The coins that were paid for boosts of a level that has not begun. They are kept beside the player's coins, so that
// both are always saved as one, and come back whatever ends the choice; with the next start, when the program was
// ended in the middle of it.

namespace PaidBoosts {

void pay(int coins);
void giveBack(int coins);
void giveAllBack();
/// The level is there: from now on they are spent.
void spend();

}  // namespace PaidBoosts
