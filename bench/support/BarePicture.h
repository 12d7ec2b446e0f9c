#pragma once

#include <vector>

#include "BareLoop.h"
#include "Canvas.h"
#include "Screen.h"
#include "StillGroup.h"

/// All that can be seen, without the groups that it stands in.
class BarePicture {
 public:
  void take(const Group& group, const Transform& toContent, double alpha) {
    for (std::size_t i = 1; i <= group.numChildren(); ++i) {
      DisplayObject& child = *group.child(i);
      const double shownAlpha = alpha * child.alpha;
      if (!child.isVisible || shownAlpha == 0) continue;
      const Transform whole = toContent * child.transform();
      const auto* inner = dynamic_cast<const Group*>(&child);
      if (inner && !dynamic_cast<const StillGroup*>(&child)) {
        take(*inner, whole, shownAlpha);
      } else if (isSeen(whole.apply(child.localBounds()))) {
        parts.push_back({Ref<DisplayObject>(&child), whole, shownAlpha});
      }
    }
  }

  void draw() {
    Canvas& canvas = app().window.canvas();
    canvas.forgetShown();
    canvas.begin(app().screen.toPixels(app().window));
    for (const Part& part : parts) part.object->draw(canvas, part.toContent, part.alpha);
    canvas.end();
    finishPicture();
  }

  std::size_t size() const { return parts.size(); }

 private:
  static bool isSeen(const Bounds& box) {
    const Bounds screen = app().screen.visibleBounds();
    return box.xMax > screen.xMin && box.xMin < screen.xMax && box.yMax > screen.yMin && box.yMin < screen.yMax;
  }

  struct Part {
    Ref<DisplayObject> object;
    Transform toContent;
    double alpha;
  };
  std::vector<Part> parts;
};
