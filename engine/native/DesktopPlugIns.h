#pragma once

class PlugIns;

/// The plug-in of the store that this build sells through.
inline constexpr const char* kBillingPlugIn = "GooglePlayBilling";

/// Adds what stands in on the desktop for plug-ins of a phone: a store in a sandbox, where nothing costs money and what
/// was bought is forgotten at the end, and a +1 button that stays invisible. Only a fake world lacks the keyring.
void addDesktopPlugIns(PlugIns& plugIns);
