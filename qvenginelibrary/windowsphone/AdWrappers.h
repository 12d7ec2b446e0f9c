#pragma once

#include "Value.h"

// The advertising networks of the Windows Phone host, with the operations of their plug-ins elsewhere.

Value newInMobiWrapper();
Value newSmaatoWrapper();
Value newVmaxWrapper();
/// Its `new` makes a plug-in of its own each time, and answers the name of the module that it is.
Value newAdxFactoryWrapper();
