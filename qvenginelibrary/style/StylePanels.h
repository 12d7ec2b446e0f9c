#pragma once

#include <string>
#include <vector>

#include "Image.h"
#include "QVText.h"

// The panels that `QVStyle` makes. Their origin is their middle.

/// A background, and a frame around it where the style has one.
class Box : public Group {
 public:
  Ref<DisplayObject> background;
  Ref<Group> border;
};

/// A picture with a text that changes.
class Holder : public Group {
 public:
  void setValue(const std::string& text) { label->setText(text); }

  Ref<Image> background;
  Ref<TextObject> label;
};

class Header : public Group {
 public:
  void setText(const std::string& text) { label->setText(text); }

  Ref<TextObject> label;
};

/// A row of dots, one a page, with the current one marked.
class PageMarker : public Group {
 public:
  /// Marks a page from 1; there is nothing to mark beyond the last.
  void setIndex(int index);

  std::vector<Ref<Image>> markers;
  Ref<Image> currentMarker;
};
