#pragma once

#include "Group.h"

// Colours and blend modes for all that is in a group.

/// Colours everything in the group, or the object itself when it is none. What has a fill colour of its own, such as a
/// text with its shadows, is coloured as one thing.
void setGroupFillColor(DisplayObject& object, const Colour& colour);
/// The same without the texts.
void setGroupFillColorNoText(DisplayObject& object, const Colour& colour);
/// Sets the mode of the group's children, but not of what is in these; or that of the object when it is no group.
void setGroupBlendMode(DisplayObject& object, BlendMode blendMode);
