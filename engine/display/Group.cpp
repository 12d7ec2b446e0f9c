/*
 * Keeps the tree of display objects and passes drawing, touches and measuring down through it.
 * Transforms are multiplied from the outside in; children are drawn from the first to the last and
 * searched for touches the other way round. A `Group` takes its bounds from its children, whereas
 * a `Container` has a size of its own and clips to it. The `Stage` is the root, which also moves
 * playing sprites on and lists its contents as text.
 */
#include "Group.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "Canvas.h"
#include "Physics.h"
#include "Sprite.h"
#include "Value.h"

namespace {

// Keeps a reference to `wanted`, so the predicate must not outlive it. Objects are compared by
// identity.
auto is(const DisplayObject& wanted) {
  return [&wanted](const Ref<DisplayObject>& child) { return child.get() == &wanted; };
}

// Adding 0.0 turns a negative zero into a plain one: -0.04 rounds to -0 and would otherwise keep
// its sign.
std::string inTenths(double number) { return numberText(std::round(number * 10) / 10 + 0.0); }

/// The scale at which `size` measures `wanted`; a mirrored one stays mirrored.
double fitted(double wanted, double size, double scale) {
  // A size of 50 that should measure 100 at scale -1 gets -2. An empty group has no size to divide
  // by and keeps its scale.
  return size > 0 ? std::copysign(wanted / size, scale) : scale;
}

}  // namespace

Group::~Group() {
  // Children may live on through other references and must not point to a group that is gone.
  for (const Ref<DisplayObject>& child : children) child->group = nullptr;
}

void Group::insertAt(std::size_t position, Ref<DisplayObject> child) {
  if (!child || isDestroyed() || child->isDestroyed()) return;
  // Comes before `detach`, so that a refused child stays in its old group.
  check(!isWithin(*child), "a group cannot be inserted into itself");
  child->detach();
  // Clamped after `detach`, because the child may have come from this very group. With three
  // children, `insert` passes 4 for the top; if one of them is moved there, two remain, 4 becomes
  // 3, and it goes behind both.
  const std::size_t before = std::clamp<std::size_t>(position, 1, children.size() + 1) - 1;
  child->group = this;
  children.insert(children.begin() + static_cast<std::ptrdiff_t>(before), std::move(child));
}

// The child must be in this group: the result of the search is used without a test.
void Group::release(const DisplayObject& child) {
  // Mostly the last ones go.
  const auto found = std::find_if(children.rbegin(), children.rend(), is(child));
  (*found)->group = nullptr;
  // A reverse iterator's `base()` lies one element further on, hence the `next`. This may drop the
  // last reference to the child, so its `group` is cleared beforehand.
  children.erase(std::next(found).base());
}

std::size_t Group::positionOf(const DisplayObject& child) const {
  const auto found = std::ranges::find_if(children, is(child));
  return found == children.end() ? 0 : static_cast<std::size_t>(found - children.begin()) + 1;
}

void Group::empty() {
  const std::vector<Ref<DisplayObject>> leaving = children;  // what they do at their end may change the group
  for (auto child = leaving.rbegin(); child != leaving.rend(); ++child) (*child)->destroy();
}

void Group::centreOnChildren() {
  if (!childBounds({})) return;
  const Point middle = localBounds().centre();
  // Worked out before the children move, since `transform` can depend on their bounds. For an
  // unscaled group at x 100 with its children's middle at 10, the children go back by 10 and the
  // group goes to 110.
  const Point place = transform().apply(middle);
  for (const Ref<DisplayObject>& child : children) child->translate(-middle.x, -middle.y);
  x = place.x;
  y = place.y;
}

void Group::setWidth(double wanted) { xScale = fitted(wanted, width(), xScale); }
void Group::setHeight(double wanted) { yScale = fitted(wanted, height(), yScale); }

// Each child is boxed directly in the target space, which fits a turned group more closely than
// turning the joint box. Children without bounds are left out; if none has any, the result is
// empty.
std::optional<Bounds> Group::childBounds(const Transform& fromHere) const {
  std::optional<Bounds> joint;
  for (const Ref<DisplayObject>& child : children) {
    const std::optional<Bounds> box = child->boundsIn(fromHere);
    if (box) joint = joint ? joint->joinedWith(*box) : *box;
  }
  return joint;
}

Bounds Group::localBounds() const { return childBounds({}).value_or(Bounds{}); }
std::optional<Bounds> Group::boundsIn(const Transform& fromGroup) const { return childBounds(fromGroup * transform()); }

Transform Group::transform() const {
  const Transform placed = DisplayObject::transform();
  if (!anchorChildren || children.empty()) return placed;
  const Bounds box = localBounds();
  return placed * Transform{1, 0, 0, 1, -(box.xMin + anchorX * box.width()), -(box.yMin + anchorY * box.height())};
}

// `toContent` already contains this group's transform. With a mask, the children go into a layer
// of their own, and `popLayer` gets the mask's box and texture; each push needs its pop.
void Group::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  if (!mask.picture || canvas.isWireframe) return drawChildren(canvas, toContent, shownAlpha);
  canvas.pushLayer();
  drawChildren(canvas, toContent, shownAlpha);
  canvas.popLayer(mask.box(), toContent * mask.transform(), mask.picture->texture.get());
}

void Group::drawChildren(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  for (const Ref<DisplayObject>& child : children) {
    // Alpha multiplies on the way down: 0.5 within 0.5 shows 0.25. A child that is hidden or at 0
    // is skipped with all it holds.
    const double alphaOfChild = shownAlpha * child->alpha;
    if (child->isVisible && alphaOfChild > 0) child->draw(canvas, toContent * child->transform(), alphaOfChild);
  }
}

// The point is taken back into the group's own space, which is impossible when the group is scaled
// to nothing. A point that is masked away reaches no child. Going backwards puts the topmost
// objects first in `found`.
void Group::findAt(Point inGroup, std::vector<DisplayObject*>& found) {
  if (!canBeTouched() || children.empty()) return;
  const std::optional<Point> inside = transform().pointInside(inGroup);
  if (!inside || !isOpenAt(*inside)) return;
  for (auto child = children.rbegin(); child != children.rend(); ++child) (*child)->findAt(*inside, found);
}

// --- container -----------------------------------------------------------------------------------------------------

Container::Container(double width, double height) : ownWidth(width), ownHeight(height) {}

Bounds Container::localBounds() const { return {-ownWidth / 2, -ownHeight / 2, ownWidth / 2, ownHeight / 2}; }

std::optional<Bounds> Container::boundsIn(const Transform& fromGroup) const {
  // Passes over the version in `Group`, which would measure the children instead of the window.
  return DisplayObject::boundsIn(fromGroup);
}

Transform Container::transform() const {
  // The origin is the centre, so the anchor moves it: with a width of 100 and anchor 0, the centre
  // lies 50 to the right of `x`.
  return DisplayObject::transform() * Transform{1, 0, 0, 1, (0.5 - anchorX) * ownWidth, (0.5 - anchorY) * ownHeight};
}

bool Container::isOpenAt(Point point) const { return localBounds().contains(point) && Group::isOpenAt(point); }

void Container::drawChildren(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  // An upright window can be a clip rectangle. For a turned one, that rectangle would be the
  // larger box around it and show too much, so a layer is used, even at 90 degrees.
  if (toContent.b == 0 && toContent.c == 0) {
    canvas.pushClip(toContent.apply(localBounds()));
    Group::drawChildren(canvas, toContent, shownAlpha);
    canvas.popClip();
  } else {
    canvas.pushLayer();
    Group::drawChildren(canvas, toContent, shownAlpha);
    canvas.popLayer(localBounds(), toContent);
  }
}

// --- stage ---------------------------------------------------------------------------------------------------------

Stage::Stage() : scenes(insert(make<Group>())) {}

void Stage::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  canvas.isWireframe = drawMode == DrawMode::kWireframe;
  Group::draw(canvas, toContent, shownAlpha);
  // Reset before the physics bodies are drawn, and so that the flag does not outlast the stage.
  canvas.isWireframe = false;
  if (drawMode == DrawMode::kHybrid) app().physics.draw(canvas);
}

void Stage::addPlaying(Sprite& sprite) {
  // A second entry would update the sprite twice in a frame.
  const bool isThere = std::ranges::any_of(playing, [&](const auto& one) { return one == &sprite; });
  if (!isThere) playing.emplace_back(&sprite);
}

void Stage::updateSprites(double now) {
  const std::size_t count = playing.size();  // those that start meanwhile begin in the next frame
  // Goes by index, because an update may add to `playing` and move its elements. The locked
  // reference keeps the sprite alive during its own update; entries are erased only after the
  // loop, so the indices hold.
  for (std::size_t i = 0; i < count; ++i) {
    if (const Ref<Sprite> sprite = playing[i].lock()) sprite->update(now);
  }
  std::erase_if(playing, [](const Weak<Sprite>& sprite) { return !sprite || !sprite->isPlaying(); });
}

std::string Stage::describe() const {
  std::string lines;
  describe(*this, "", lines);
  return lines;
}

void Stage::describe(const Group& group, const std::string& indent, std::string& lines) {
  for (const Ref<DisplayObject>& child : group.children) {
    const Bounds box = child->DisplayObject::contentBounds();  // where it is seen, trimmed or not
    lines += indent + child->kindName();
    const std::string label = child->label();
    if (!label.empty()) lines += " \"" + label + "\"";
    for (const double edge : {box.xMin, box.yMin, box.xMax, box.yMax}) lines += " " + inTenths(edge);
    lines += " alpha " + inTenths(child->alpha);
    if (!child->isVisible) lines += " hidden";
    lines += "\n";
    // Each level is indented by two more spaces. The stage itself gets no line.
    if (const auto* inner = dynamic_cast<const Group*>(child.get())) describe(*inner, indent + "  ", lines);
  }
}
