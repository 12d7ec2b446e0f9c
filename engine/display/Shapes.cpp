#include "Shapes.h"
#include "Canvas.h"
Bounds Shape::localBounds() const { return {-anchorX * ownWidth, -anchorY * ownHeight, (1 - anchorX) * ownWidth, (1 - anchorY) * ownHeight}; }
Rect::Rect(double centreX, double centreY, double width, double height, double radius) : Shape(width, height), cornerRadius(radius) { x = centreX; y = centreY; }
void Rect::draw(Canvas&, const Transform&, double) {}
Circle::Circle(double centreX, double centreY, double radius) : Shape(2 * radius, 2 * radius) { x = centreX; y = centreY; }
void Circle::draw(Canvas&, const Transform&, double) {}
