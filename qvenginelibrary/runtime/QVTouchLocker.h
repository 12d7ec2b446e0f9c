#pragma once

#include "Group.h"
#include "Shapes.h"

// A group is locked by an invisible rectangle that keeps all touches from what lies beneath it. What is inserted later
// lies above it and can be touched.

/// From now on the object lets no touch and no tap through to what lies beneath it.
void keepTouches(DisplayObject& object);

/// Locks all that can be seen. A group has one lock: a new one takes the place of the earlier, and one `unlockTouch`
/// ends it.
void lockGlobalTouch(Group& group, double margin = 0);
/// Locks what the group covers now.
void lockLocalTouch(Group& group, double margin = 0);
void unlockTouch(Group& group);

/// Such a rectangle to be inserted by the caller, who also removes it.
Ref<Rect> newTouchLocker(double margin, double width, double height, double left = 0, double top = 0);
Ref<Rect> newGlobalLocker(double margin = 0);
Ref<Rect> newLocalLocker(const Group& group, double margin = 0);
