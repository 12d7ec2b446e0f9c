#pragma once

#include "Value.h"

/// The store of the Windows Phone host, with the operations of a store plug-in.
Value newIAPWrapper();
