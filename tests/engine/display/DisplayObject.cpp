// The tree of display objects: places, bounds, owners, ends.
#include <cmath>

#include "Callback.h"
#include "Group.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

using Objects = TestApplication;

constexpr double kClose = 1e-9;

void expectBounds(const Bounds& seen, const Bounds& expected) {
  EXPECT_NEAR(seen.xMin, expected.xMin, kClose);
  EXPECT_NEAR(seen.yMin, expected.yMin, kClose);
  EXPECT_NEAR(seen.xMax, expected.xMax, kClose);
  EXPECT_NEAR(seen.yMax, expected.yMax, kClose);
}

// A rectangle that hands onDestroy() on to atEnd, so that a test can look at the object while its
// ending is still under way.
struct Ending : Rect {
  using Rect::Rect;
  Callback<> atEnd;
  void onDestroy() override { atEnd(); }
};

}  // namespace

TEST_F(Objects, ChildrenAreOrderedFromTheBottom) {
  auto group = make<Group>();
  auto a = group->insert(make<Rect>(0, 0, 1, 1)), b = group->insert(make<Rect>(0, 0, 1, 1));
  // Positions count from 1 at the bottom, and 0 stands for no child. Put in at 1, c goes beneath
  // the two others: the order is c, a, b, and b is third.
  auto c = group->insert(1, make<Rect>(0, 0, 1, 1));
  EXPECT_EQ(group->child(1), c.get());
  EXPECT_EQ(group->positionOf(*b), 3u);
  EXPECT_EQ(group->child(0), nullptr);
  EXPECT_EQ(group->child(4), nullptr);

  c->toFront();
  EXPECT_EQ(group->positionOf(*c), 3u);
  EXPECT_EQ(group->positionOf(*b), 2u);

  auto other = make<Group>();
  other->insert(99, a);
  EXPECT_EQ(a->parent(), other.get());
  EXPECT_EQ(group->numChildren(), 2u);
  EXPECT_EQ(group->positionOf(*a), 0u);
  EXPECT_FALSE(a->isOnStage());
  application->stage.insert(other);
  EXPECT_TRUE(a->isOnStage());
}

TEST_F(Objects, AGroupCannotHoldItself) {
  auto outer = make<Group>();
  auto inner = outer->insert(make<Group>());
  // Either call would close a ring of parents, and a walk along the tree would not end. The
  // refusal leaves inner where it was.
  EXPECT_THROW(inner->insert(outer), Error);
  EXPECT_THROW(inner->insert(inner), Error);
  EXPECT_EQ(inner->parent(), outer.get());
}

TEST_F(Objects, BoundsFollowAllTransforms) {
  auto outer = application->stage.insert(make<Group>());
  auto inner = outer->insert(make<Group>());
  auto box = inner->insert(make<Rect>(10, 0, 20, 10));
  // From the inside out: the box covers x 0 to 20 and y -5 to 5 in inner. The quarter turn makes
  // (x, y) into (-y, x), so x is -5 to 5 and y 0 to 20. Doubled and moved by 100, that is 90 to
  // 110 and 0 to 40.
  outer->x = 100;
  outer->xScale = outer->yScale = 2;
  inner->rotation = 90;
  expectBounds(box->contentBounds(), {90, 0, 110, 40});
  EXPECT_NEAR(box->contentWidth(), 20, kClose);
  expectBounds(outer->contentBounds(), {90, 0, 110, 40});

  const Point corner = box->localToContent({10, 5});
  EXPECT_NEAR(corner.x, 90, kClose);
  EXPECT_NEAR(corner.y, 40, kClose);
  const Point back = box->contentToLocal(corner);
  EXPECT_NEAR(back.x, 10, kClose);
  EXPECT_NEAR(back.y, 5, kClose);

  // What cannot be seen gives its group an extent all the same; an empty group gives none.
  inner->insert(make<Rect>(100, 0, 2, 2))->isVisible = false;
  // If this empty group counted as a point, xMax would be 2100 and not 110.
  outer->insert(make<Group>())->x = 1000;
  EXPECT_NEAR(outer->contentBounds().yMax, 202, kClose);
  EXPECT_NEAR(outer->contentBounds().xMax, 110, kClose);
  EXPECT_EQ(make<Group>()->width(), 0);
}

TEST_F(Objects, SizesAndAnchors) {
  auto box = make<Rect>(50, 50, 20, 10);
  box->anchorX = 0;
  box->anchorY = 1;
  expectBounds(box->contentBounds(), {50, 40, 70, 50});
  box->xScale = -2;
  box->setWidth(30);
  EXPECT_EQ(box->width(), 30);
  expectBounds(box->contentBounds(), {-10, 40, 50, 50});

  auto group = make<Group>();
  group->insert(make<Rect>(20, 20, 40, 20));
  // A group is sized through its scale: 80 for 40 units gives 2, and 5 for 20 gives 0.25. Setting
  // both scales back to 1 below therefore brings the 40 by 20 back.
  group->setWidth(80);
  group->setHeight(5);
  EXPECT_NEAR(group->contentWidth(), 80, kClose);
  EXPECT_NEAR(group->contentHeight(), 5, kClose);

  // With its children anchored, a group lies by their joint bounds wherever they are.
  group->xScale = group->yScale = 1;
  group->anchorChildren = true;
  group->x = 100;
  group->y = 100;
  expectBounds(group->contentBounds(), {80, 90, 120, 110});
  group->anchorX = 0;
  group->insert(make<Rect>(60, 20, 40, 20));
  expectBounds(group->contentBounds(), {100, 90, 180, 110});
}

TEST_F(Objects, AGroupIsCentredWithoutAVisibleMove) {
  auto group = application->stage.insert(make<Group>());
  group->x = 100;
  group->rotation = 90;
  group->xScale = 2;
  auto box = group->insert(make<Rect>(50, 10, 20, 10));
  group->insert(make<Rect>(10, 10, 20, 10));
  const Bounds before = box->contentBounds();
  // The children span 0 to 60 and 5 to 15, so their centre is (30, 10) and box shifts from 50 to
  // 20. The group makes up for it: (30, 10) is scaled to (60, 10), turned to (-10, 60) and added
  // to (100, 0), giving (90, 60).
  group->centreOnChildren();
  expectBounds(box->contentBounds(), before);
  EXPECT_EQ(box->x, 20);
  EXPECT_NEAR(group->x, 90, kClose);
  EXPECT_NEAR(group->y, 60, kClose);
}

TEST_F(Objects, AContainerMeasuresItselfAndClipsTouches) {
  auto window = application->stage.insert(make<Container>(40, 20));
  window->x = 100;
  auto wide = window->insert(make<Rect>(0, 0, 400, 10));
  expectBounds(window->contentBounds(), {80, -10, 120, 10});
  EXPECT_EQ(window->width(), 40);

  std::vector<DisplayObject*> found;
  application->stage.findAt({119, 2}, found);
  EXPECT_EQ(found, std::vector<DisplayObject*>{wide.get()});
  found.clear();
  application->stage.findAt({121, 2}, found);
  EXPECT_TRUE(found.empty());
}

TEST_F(Objects, TouchesFindWhatCanBeSeenTopmostFirst) {
  auto& stage = application->stage;
  auto low = stage.insert(make<Rect>(10, 10, 20, 20));
  auto group = stage.insert(make<Group>());
  auto high = group->insert(make<Rect>(10, 10, 10, 10));
  auto foundAt = [&](Point place) {
    std::vector<DisplayObject*> found;
    stage.findAt(place, found);
    return found;
  };
  using Found = std::vector<DisplayObject*>;
  EXPECT_EQ(foundAt({10, 10}), (Found{high.get(), low.get()}));
  EXPECT_EQ(foundAt({1, 1}), (Found{low.get()}));

  // Set by hand, isHitTestable decides in place of what can be seen, in both directions: high is
  // found at alpha 0, and low drops out though it is visible. A hidden group shuts out its
  // children whatever their own flags say, until its own flag is set.
  high->alpha = 0;
  EXPECT_EQ(foundAt({10, 10}), (Found{low.get()}));
  high->isHitTestable = true;
  EXPECT_EQ(foundAt({10, 10}), (Found{high.get(), low.get()}));
  group->isVisible = false;
  EXPECT_EQ(foundAt({10, 10}), (Found{low.get()}));
  group->isHitTestable = true;
  low->isHitTestable = false;
  EXPECT_EQ(foundAt({10, 10}), (Found{high.get()}));

  // What has shrunk to nothing covers no point, nor does what it holds.
  for (DisplayObject* shrunk : {static_cast<DisplayObject*>(high.get()), static_cast<DisplayObject*>(group.get())}) {
    // A scale of 0 has no inverse, so a point cannot be carried into the object's own units. The
    // far point would show a box that suddenly covers everything.
    shrunk->xScale = 0;
    EXPECT_EQ(foundAt({10, 10}), Found{});
    EXPECT_EQ(foundAt({300, 400}), Found{});
    shrunk->xScale = 1;
  }
}

TEST_F(Objects, ADestroyedObjectIsSafeToHold) {
  auto group = application->stage.insert(make<Group>());
  int ends = 0;
  auto child = group->insert(make<Ending>(5, 5, 10, 10));
  // Parent and place can still be read here, and destroy() on an object that is already ending
  // does not start over, or ends would exceed 1. The lambda refers to child without copying it,
  // since a copy kept in the child's own callback would hold the child for good.
  child->atEnd = [&] {
    ++ends;
    EXPECT_EQ(child->parent(), group.get());
    EXPECT_EQ(child->x, 5);
    child->destroy();
  };
  child->addListener("touch", [] { FAIL(); });
  group->destroy();
  EXPECT_EQ(ends, 1);
  EXPECT_TRUE(group->isDestroyed() && child->isDestroyed());
  EXPECT_EQ(child->parent(), nullptr);
  EXPECT_EQ(application->stage.positionOf(*group), 0u);
  EXPECT_TRUE(std::isnan(child->x));
  EXPECT_TRUE(std::isnan(child->contentBounds().xMin));

  Event touch("touch");
  child->dispatch(touch);
  child->toFront();
  child->destroy();
  application->stage.insert(child);
  group->insert(make<Rect>(0, 0, 1, 1));
  EXPECT_EQ(child->parent(), nullptr);
  EXPECT_EQ(group->numChildren(), 0u);
}

TEST_F(Objects, AnObjectMayEndInItsOwnCallback) {
  auto* box = application->stage.insert(make<Rect>(0, 0, 10, 10)).get();
  // The stage holds the one strong reference, as box is a plain pointer. The object must outlive
  // the callback that destroys it and go when dispatch() returns; after that box must not be used,
  // and watch alone can tell.
  const Weak<Rect> watch(box);
  bool wasAlive = false;
  box->addListener("touch", *box, [&] {
    box->destroy();
    wasAlive = watch && box->isDestroyed();
  });
  Event touch("touch");
  box->dispatch(touch);
  EXPECT_TRUE(wasAlive);
  EXPECT_FALSE(watch);
}

TEST_F(Objects, DetachingKeepsAnObjectWhole) {
  auto group = application->stage.insert(make<Group>());
  Ref<DisplayObject> box = group->insert(make<Rect>(5, 5, 10, 10))->detach();
  group->destroy();
  EXPECT_FALSE(box->isDestroyed());
  EXPECT_EQ(box->parent(), nullptr);
  application->stage.insert(box);
  EXPECT_EQ(box->x, 5);

  // A group that nobody holds any more lets its children go on.
  auto kept = make<Rect>(1, 1, 1, 1);
  // The group is a temporary and dies at the end of this statement. Unlike destroy(), which ends
  // the children too, this merely leaves them without a parent.
  make<Group>()->insert(kept);
  EXPECT_EQ(kept->parent(), nullptr);
  EXPECT_FALSE(kept->isDestroyed());
}

TEST_F(Objects, TheStageDescribesItself) {
  auto group = application->stage.insert(make<Group>());
  group->x = 10;
  group->insert(make<Rect>(5, 5, 10, 10.04))->alpha = 0.5;
  group->insert(make<Circle>(0, 0, 2))->isVisible = false;
  // The first line is an empty group that stood on the stage before. The hidden circle still
  // stretches its group to 8 and -2. A height of 10.04 puts the box at -0.02 to 10.02, which is
  // rounded to 0 and 10, with no minus before the 0.
  EXPECT_EQ(application->stage.describe(),
            "group 0 0 0 0 alpha 1\n"
            "group 8 -2 20 10 alpha 1\n"
            "  rectangle 10 0 20 10 alpha 0.5\n"
            "  circle 8 -2 12 2 alpha 1 hidden\n");
}
