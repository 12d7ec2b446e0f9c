#pragma once

#include "ButtonTwoImages.h"

/// The cross that closes an advert. Given its middle.
Ref<ButtonTwoImages> newAdCloseButton(const std::string& id, Point place, double size, Callback<> onRelease);

/// The same, in the upper right corner of the screen.
Ref<ButtonTwoImages> newAdCloseButton(const std::string& id, Callback<> onRelease);
