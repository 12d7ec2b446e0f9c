#pragma once

#include <vector>

#include "Group.h"

/// Dots that run around in a ring while the player has to wait.
class ActivityIndicatorView : public Group {
 public:
  ActivityIndicatorView();
  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;

 private:
  std::vector<Ref<DisplayObject>> dots;
};
