#pragma once

#include <span>
#include <vector>

#include "DisplayObject.h"

/// What the drawn shapes share: a fill, and an outline of its own colour and width, which lies on the edge.
class Shape : public Tinted {
 public:
  Colour stroke;
  double strokeWidth = 0;

  double width() const override { return ownWidth; }
  double height() const override { return ownHeight; }
  void setWidth(double width) override { ownWidth = width; }
  void setHeight(double height) override { ownHeight = height; }
  Bounds localBounds() const override;

 protected:
  Shape(double width, double height) : ownWidth(width), ownHeight(height) {}
  /// Fills the corners, given in order, and draws the line around them.
  void drawOutline(Canvas& canvas, std::span<const Point> corners, const Transform& toContent, double shownAlpha);
  double ownWidth, ownHeight;
};

/// A rectangle around (x, y).
class Rect : public Shape {
 public:
  Rect(double centreX, double centreY, double width, double height, double cornerRadius = 0);

  double cornerRadius;
  const char* kindName() const override { return cornerRadius > 0 ? "rounded rectangle" : "rectangle"; }
  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;
};

class Circle : public Shape {
 public:
  Circle(double centreX, double centreY, double radius);

  const char* kindName() const override { return "circle"; }
  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;
};

/// A convex outline, by its corners in order. The middle of the box around them comes to the given centre.
class Polygon : public Shape {
 public:
  Polygon(double centreX, double centreY, std::vector<Point> corners);

  const char* kindName() const override { return "polygon"; }
  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;

 private:
  std::vector<Point> corners;  ///< as fractions of the box, from its top left corner
};
