#pragma once

#include "Content.h"

/// Stands where a content could not be found. A touch takes it away; others go through it.
class QVDefaultContent : public Content {
 public:
  struct Params {};
  explicit QVDefaultContent(QVContentStack& host, Params = {});
};

/// What stands there, around the given middle.
void insertPlaceholder(Group& group, double x, double y);
