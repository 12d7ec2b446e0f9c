#pragma once

#include "Group.h"
#include "ImageSheets.h"
#include "Transitions.h"

/// What a scroll bar is drawn with: its two ends, and a middle that is stretched between them.
struct ScrollBarOptions {
  SheetSource sheet = "qvenginelibrary/QVAssets/QVScrollBar-sheet.png";
  Key topFrame = "scrollbar_top", middleFrame = "scrollbar_middle", bottomFrame = "scrollbar_bottom";
};

/// Shows how far something has been scrolled, by a thin line at the right edge of its view. It appears and fades.
class ScrollBar : public Group {
 public:
  /// Its origin is the middle of the view, as that of a container's children.
  ScrollBar(const ScrollBarOptions& options, double viewWidth, double viewHeight, double contentHeight);

  /// Goes where it belongs when the top of the content is at `contentY`, counted from the top of the view.
  void follow(double contentY);
  void show();
  void hide();

 private:
  const double viewHeight, contentHeight, length;
  Ref<Transition> fade;  // there since it was hidden
};
