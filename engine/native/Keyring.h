#pragma once

#include "Value.h"

/// The plug-in for what must not lie on the disk as plain text, such as the token that opens a player's account. Phones
/// bring their own. `read(name, answer)` answers later, with the text or nothing; `write(name, text)` stores a text, or
/// removes it where there is none.
inline constexpr const char* kKeyringPlugIn = "keyring";

/// The desktop's, which may have none: it then keeps nothing. A locked one asks the player for a password, so a thread
/// of its own waits for it, and no frame does.
Record desktopKeyring();
