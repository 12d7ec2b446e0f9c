/*
 * Colours and blends a small tree of groups, shapes and texts. Fill colours go all the way down,
 * while a blend mode stops at the direct children.
 */
#include "QVGraphicsUtils.h"

#include "LibraryModules.h"
#include "QVStyle.h"
#include "Shapes.h"
#include "TestApplication.h"

struct GroupColours : TestApplication {
  GroupColours() {
    addLibraryModules();
    // Made here and not with the other members, so that the modules have been added before it.
    shadowed = group->insert(make<TextObject>(TextObject::Params{.text = "shadowed", .shadowOffset = {{1, 1}}}));
  }

  Ref<Group> group = make<Group>(), inner = group->insert(make<Group>());
  Ref<Rect> box = inner->insert(make<Rect>(0, 0, 10, 10));
  Ref<Text> text = inner->insert(make<Text>({.text = "text"}));
  Ref<TextObject> shadowed;
};

TEST_F(GroupColours, ReachAllThatHasAColour) {
  const Colour red(1, 0, 0), green(0, 1, 0);
  setGroupFillColor(*group, red);
  EXPECT_EQ(box->fill, red);
  EXPECT_EQ(text->fill, red);
  EXPECT_EQ(shadowed->main->fill, red);
  // Only the main text is coloured; the shadow keeps its own colour.
  EXPECT_EQ(shadowed->textShadows.front()->fill, Colour());
  setGroupFillColorNoText(*group, green);
  EXPECT_EQ(box->fill, green);
  EXPECT_EQ(text->fill, red);
  EXPECT_EQ(shadowed->main->fill, red);
  // An object that is no group is treated itself, and the same goes for blending below.
  setGroupFillColor(*box, red);
  EXPECT_EQ(box->fill, red);
}

TEST_F(GroupColours, BlendTheChildrenOnly) {
  setGroupBlendMode(*group, BlendMode::kAdd);
  EXPECT_EQ(group->blendMode, BlendMode::kNormal);
  EXPECT_EQ(inner->blendMode, BlendMode::kAdd);
  EXPECT_EQ(box->blendMode, BlendMode::kNormal);
  setGroupBlendMode(*box, BlendMode::kScreen);
  EXPECT_EQ(box->blendMode, BlendMode::kScreen);
}
