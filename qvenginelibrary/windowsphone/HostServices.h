#pragma once

#include "Value.h"

// Services of the Windows Phone host, as records with the operations of the plug-ins that other systems have for them.

Value newRateWrapper();
Value newSystemInfoWrapper();
Value newWPShareWrapper();
Value newWPLocalNotifications();
/// The social network. Without operations where the host doesn't know it.
Value newWPFacebookWrapper();
