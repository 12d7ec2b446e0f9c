#pragma once

#include <string>

#include "DisplayObject.h"
#include "Value.h"

/// Shows one object and nothing else, its origin in the middle of the screen: a popup, a button, a whole view.
///
///     showAlone(QVStyle->newBox("defaultBox", {.width = 290, .height = 180}));
///     saveScreen("box.png");  // to look at it
void showAlone(const Ref<DisplayObject>& object);
/// The same with a screen of the program, found by its dotted name, as soon as it has been entered.
void showScreenAlone(const std::string& name, const Value& params = {});
