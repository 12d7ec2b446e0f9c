#pragma once

#include <vector>

#include "Group.h"

/// A line through several points.
class OpenLine : public Group {
 public:
  OpenLine(const std::vector<Point>& points, double width, const Colour& colour);

  void setColour(const Colour& colour);
};
