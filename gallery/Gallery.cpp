#include "Gallery.h"

#include <cmath>

#include "Colors.h"
#include "Console.h"
#include "Pages.h"
#include "QVStyle.h"
#include "ScrollView.h"
#include "Shapes.h"

namespace {

constexpr double kNameY = 24, kToldY = 20;  // from the top and the bottom
constexpr double kDragStart = 8;
constexpr double kRowHeight = 46, kRowWidth = 240;
constexpr double kButtonHeight = 34, kButtonCorner = 10, kLetterWidth = 9, kButtonPadding = 24;
const Colour kWall = rgb(58, 24, 84), kFace = rgb(124, 60, 170), kPressedFace = rgb(176, 104, 220);

Weak<LivingGroup> opened;  // the index or a page, with its frame
Weak<TextObject> told;

ButtonStyle faceOf(double width) {
  return {.width = width,
          .height = kButtonHeight,
          .fontSize = 16,
          .labelColor = {Colour(1), Colour(1)},
          .shape = ButtonShape::kRoundedRectangle,
          .cornerRadius = kButtonCorner,
          .fillColor = ButtonLook<Colour>{kFace, kPressedFace}};
}

std::string idOf(std::string label) {
  std::erase(label, ' ');
  return "bt" + label;
}

Ref<DisplayObject> newWideButton(const std::string& label, double x, double y, double width, Callback<> onRelease,
                                 Callback<ButtonEvent&> onDrag = {}) {
  return QVStyle->newButton(faceOf(width), {.label = label,
                                            .x = x,
                                            .y = y,
                                            .id = idOf(label),
                                            .onRelease = [onRelease = std::move(onRelease)] { onRelease(); },
                                            .onDrag = std::move(onDrag)});
}

/// Takes off what was open and puts the new one into an empty frame.
Ref<LivingGroup> open(const std::string& name) {
  if (const Ref<LivingGroup> old = opened.lock()) old->destroy();
  auto frame = make<LivingGroup>();
  frame->insert(make<Rect>(centerX, centerY, screenWidth, screenHeight))->fill = kWall;
  frame->insert(QVStyle->newText("settingsOptions", {.label = name, .x = centerX, .y = screenTop + kNameY}));
  told = frame->insert(QVStyle->newText("GameGoalText", {.x = centerX, .y = screenBottom - kToldY}));
  app().stage.insert(frame);
  opened = frame;
  return frame;
}

void openPage(const GalleryPage& page) {
  const Ref<LivingGroup> frame = open(page.name);
  frame->insert(page.build());
  auto back = frame->insert(QVStyle->newButton(
      "backButton",
      {.x = screenLeft + kNameY + 4, .y = screenTop + kNameY, .id = "btGallery", .onRelease = openIndex}));
  back->xScale = back->yScale = 0.6;
  frame->gameObject_start();
}

}  // namespace

void tell(const std::string& what) {
  app().console.print(what);
  if (const Ref<TextObject> line = told.lock()) line->setText(what);
}

Ref<DisplayObject> galleryButton(const std::string& label, double x, double y, Callback<> onRelease) {
  return newWideButton(label, x, y, kButtonPadding + kLetterWidth * static_cast<double>(label.size()),
                       std::move(onRelease));
}

void openIndex() {
  const Ref<LivingGroup> frame = open("GALLERY");
  auto list = frame->insert(make<ScrollView>({.left = screenLeft,
                                              .top = kPageTop,
                                              .width = screenWidth,
                                              .height = kPageBottom - kPageTop,
                                              .hideBackground = true,
                                              .horizontalScrollDisabled = true}));
  // A finger that moves along the list scrolls it, wherever it came down.
  const auto scroll = [list = list.get()](ButtonEvent& event) {
    if (std::abs(event.y - event.yStart) > kDragStart) list->takeFocus(event);
  };
  double y = kRowHeight / 2;
  for (const GalleryPage& page : galleryPages()) {
    list->insert(newWideButton(
        page.name, screenWidth / 2, y, kRowWidth, [&page] { openPage(page); }, scroll));
    y += kRowHeight;
  }
  list->setScrollHeight(y);
  frame->gameObject_start();
}
