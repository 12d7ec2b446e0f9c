#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "DisplayObject.h"
#include "EnumNames.h"
#include "Mask.h"

class Sprite;

/// Holds other display objects and moves, scales, turns and fades them together. The first child lies at the bottom.
class Group : public DisplayObject {
 public:
  Group() = default;

  /// The anchor refers to the joint bounds of the children; otherwise the group's place is that of its own origin.
  bool anchorChildren = false;
  /// Hides parts of it, from touches too: `group->mask = {.picture = MaskPicture::load("round.png")}`.
  Mask mask;

  /// Puts the child on top, or at a position from 1 (the bottom). It leaves its old group and keeps its own place,
  /// scale and rotation. Gives the child back: `auto box = insert(make<Rect>(...))`.
  template <class T>
  Ref<T> insert(Ref<T> child) {
    insertAt(children.size() + 1, Ref<DisplayObject>(child));
    return child;
  }
  template <class T>
  Ref<T> insert(std::size_t position, Ref<T> child) {
    insertAt(position, Ref<DisplayObject>(child));
    return child;
  }

  std::size_t numChildren() const { return children.size(); }
  /// The child at a position from 1; nullptr beyond.
  DisplayObject* child(std::size_t position) const {
    return position >= 1 && position <= children.size() ? children[position - 1].get() : nullptr;
  }
  /// The position of a child; 0 when it is in another group.
  std::size_t positionOf(const DisplayObject& child) const;
  /// Destroys all children.
  void empty();
  /// Puts its origin into the middle of its children. Nothing moves on the screen.
  void centreOnChildren();

  void setWidth(double width) override;
  void setHeight(double height) override;
  const char* kindName() const override { return "group"; }
  Bounds localBounds() const override;
  std::optional<Bounds> boundsIn(const Transform& fromGroup) const override;
  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;
  void findAt(Point inGroup, std::vector<DisplayObject*>& found) override;
  Transform transform() const override;

 protected:
  ~Group() override;
  void destroyParts() override { empty(); }
  virtual void drawChildren(Canvas& canvas, const Transform& toContent, double shownAlpha);
  /// Whether a point of its own space is neither clipped nor masked away.
  virtual bool isOpenAt(Point point) const { return mask.showsAt(point); }

 private:
  friend class DisplayObject;
  friend class Stage;
  void insertAt(std::size_t position, Ref<DisplayObject> child);
  void release(const DisplayObject& child);
  /// The joint box of the children in a space that `fromHere` leads to from the group's own.
  std::optional<Bounds> childBounds(const Transform& fromHere) const;

  std::vector<Ref<DisplayObject>> children;
};

/// A window onto its children: drawing and touches end at its edges. It lies by its centre, where its children have
/// their origin, and measures its own size whatever it holds.
class Container : public Group {
 public:
  Container(double width, double height);

  double width() const override { return ownWidth; }
  double height() const override { return ownHeight; }
  void setWidth(double width) override { ownWidth = width; }
  void setHeight(double height) override { ownHeight = height; }
  const char* kindName() const override { return "container"; }
  Bounds localBounds() const override;
  std::optional<Bounds> boundsIn(const Transform& fromGroup) const override;
  Transform transform() const override;

 protected:
  void drawChildren(Canvas& canvas, const Transform& toContent, double shownAlpha) override;
  bool isOpenAt(Point point) const override;

 private:
  double ownWidth, ownHeight;
};

/// How the stage shows what is on it. The names serve the debug overlay.
enum class DrawMode { kDefault, kWireframe, kHybrid };  ///< as it is, outlines only, physics bodies on top
inline constexpr const char* kDrawModeNames[] = {"default", "wireframe", "hybrid"};
constexpr Names<DrawMode> namesOf(DrawMode) { return kDrawModeNames; }

/// The root of everything that is shown: the layer of scene views, and above it whatever is inserted here.
class Stage : public Group {
 public:
  Stage();

  const Ref<Group> scenes;
  DrawMode drawMode = DrawMode::kDefault;

  /// What is on the stage, an object a line: kind, picture or text, content bounds, alpha.
  std::string describe() const;
  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;

  // --- for the engine ---
  /// Sprites that play are moved on here in every frame, wherever they are.
  void addPlaying(Sprite& sprite);
  void updateSprites(double now);

 private:
  static void describe(const Group& group, const std::string& indent, std::string& lines);

  std::vector<Weak<Sprite>> playing;
};
