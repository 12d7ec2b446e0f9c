#pragma once

#include "StyleSheet.h"

/// How everything in the game looks that is asked for by the name of its style.
StyleSheet gameStyleSheet();
