#pragma once

#include "StyleSheet.h"

/// How everything in the game looks that is asked for by the name of its style. The names stand in the tables at the
/// top of the source file.
StyleSheet gameStyleSheet();
