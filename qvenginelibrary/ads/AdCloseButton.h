#pragma once

#include "QVStyle.h"

/// The cross that closes an advert. Given its middle.
Ref<WidgetButton> newAdCloseButton(const std::string& id, Point place, double size, std::function<void()> onRelease);

/// The same, in the upper right corner of the screen.
Ref<WidgetButton> newAdCloseButton(const std::string& id, std::function<void()> onRelease);
