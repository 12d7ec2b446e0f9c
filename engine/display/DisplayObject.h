#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Colour.h"
#include "Events.h"
#include "Geometry.h"
#include "Ref.h"

class Canvas;
class Group;
class PhysicsBody;

/// Something that can stand on the stage: a picture, a text, a group of them.
///
/// `x` and `y` say where its anchor point stands in its group, in content units with y downwards. Whoever makes an
/// object holds its `Ref`; a group owns its children. An object without a group is neither drawn nor touched.
/// A destroyed object stays safe to hold: its place and its content bounds read as NaN.
class DisplayObject : public Counted, public EventSource {
 public:
  double x = 0, y = 0;
  double anchorX = 0.5, anchorY = 0.5;  ///< fractions of its size
  double xScale = 1, yScale = 1;        ///< a negative one mirrors
  double rotation = 0;                  ///< degrees clockwise
  double alpha = 1;
  bool isVisible = true;
  std::optional<bool> isHitTestable;  ///< whether touches find it; absent means: when it can be seen
  BlendMode blendMode = BlendMode::kNormal;
  Ref<PhysicsBody> body;  ///< what `Physics::addBody` gave it; absent for most

  /// Its own size, before scaling. Setting it resizes what has a size of its own, and scales a group until it fits.
  virtual double width() const { return localBounds().width(); }
  virtual double height() const { return localBounds().height(); }
  virtual void setWidth(double width) = 0;
  virtual void setHeight(double height) = 0;

  void translate(double dx, double dy) { x += dx, y += dy; }
  void rotate(double degrees) { rotation += degrees; }

  /// Where it lies in the content area after all transforms, whether it is shown or not.
  virtual Bounds contentBounds() const;
  double contentWidth() const { return contentBounds().width(); }
  double contentHeight() const { return contentBounds().height(); }
  Point localToContent(Point point) const { return contentTransform().apply(point); }
  Point contentToLocal(Point point) const { return contentTransform().inverse().apply(point); }

  Group* parent() const { return group; }
  /// Whether it is the other one, or in it at any depth.
  bool isWithin(const DisplayObject& outer) const;
  bool isOnStage() const;
  void toFront();

  /// Takes it off the display whole, to be inserted again.
  Ref<DisplayObject> detach();
  /// Ends it and everything in it. Holders see that it is gone; whatever they still call does nothing.
  void destroy();
  bool isDestroyed() const { return destroyed; }

  /// What it looks like to readers of the stage: "image", "text", "group" ...
  virtual const char* kindName() const = 0;
  /// The picture or the text it shows, for the same readers.
  virtual std::string label() const { return {}; }

  // --- for the engine ---
  /// The box it fills around its anchor point.
  virtual Bounds localBounds() const = 0;
  /// The box it fills in a space that `fromGroup` leads to from the space of its group. An empty group fills none.
  virtual std::optional<Bounds> boundsIn(const Transform& fromGroup) const;
  /// `toContent` leads from its own space to the content area, and `shownAlpha` counts its own alpha in. Nobody draws
  /// what is invisible.
  virtual void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) = 0;
  /// Whether touches may find it (or, of a group, what is in it).
  bool canBeTouched() const { return isHitTestable.value_or(isVisible && alpha > 0); }
  /// Adds what touches find at a point of its group's space, the topmost first. Groups lead on to what is in them.
  virtual void findAt(Point inGroup, std::vector<DisplayObject*>& found);
  /// From its own space to that of its group.
  virtual Transform transform() const;
  Transform contentTransform() const;

 protected:
  DisplayObject();
  ~DisplayObject() override;
  /// Called once when it is destroyed, before its parts are.
  virtual void onDestroy() {}
  virtual void destroyParts() {}

 private:
  friend class Group;
  Group* group = nullptr;
  bool destroyed = false;
};

/// A display object that takes a fill colour, which multiplies what it shows.
class Tinted : public DisplayObject {
 public:
  Colour fill;

 protected:
  Colour shownFill(double shownAlpha) const { return {fill.r, fill.g, fill.b, fill.a * shownAlpha}; }
};
