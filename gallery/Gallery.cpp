/*
 * Lays out the index of pages, swaps it for one open page at a time and starts the program. open()
 * goes through openIndex(), which destroys the page before it, so two pages never stand side by
 * side. The index is hidden meanwhile, not destroyed. lastLine points into the open frame, is set
 * and cleared together with it, and is what show() writes to.
 */
#include "Gallery.h"

#include <cmath>

#include "Application.h"
#include "GameModules.h"
#include "LibraryModules.h"
#include "Modules.h"
#include "QVBackKeyListeners.h"
#include "QVLibrary.h"
#include "ScrollView.h"
#include "Touches.h"

namespace {

constexpr Colour kWall = rgb(58, 24, 84);
constexpr double kNameY = 24, kLastLineY = 18;  // from the top and the bottom
constexpr double kBackX = 28, kBackScale = 0.6;

// The list, in units from its left edge.
constexpr double kColumns = 2, kColumnWidth = 150, kRowHeight = 42, kSubjectHeight = 34, kSubjectY = 20;
constexpr double kDragStart = 8;

/// The wall, the name, and a ground for that.
Ref<LivingGroup> newFrame(const std::string& name) {
  auto frame = make<LivingGroup>();
  frame->insert(make<Rect>(centerX, centerY, screenWidth, screenHeight))->fill = kWall;
  const double height = pageTop() - screenTop;
  frame->insert(make<Rect>(centerX, screenTop + height / 2, screenWidth, height))->fill = kFieldColour;
  frame->insert(QVStyle->newText("settingsOptions", {.label = name, .x = centerX, .y = screenTop + kNameY}));
  return frame;
}

}  // namespace

Gallery::Gallery() : index(insert(newFrame("Gallery"))) {
  const double height = screenBottom - pageTop();
  const auto list = index->insert(make<ScrollView>({.left = screenLeft,
                                                    .top = pageTop(),
                                                    .width = screenWidth,
                                                    .height = height,
                                                    .hideBackground = true,
                                                    .horizontalScrollDisabled = true}));
  // A finger that moves along the list scrolls it, wherever it came down.
  const auto scroll = [list = list.get()](ButtonEvent& event) {
    // Up to 8 units the touch stays with the button; beyond that, up or down, the list takes it
    // over.
    if (std::abs(event.y - event.yStart) > kDragStart) list->takeFocus(event);
  };
  const double middle = screenWidth / 2;
  double y = 0, column = kColumns;
  std::string subject;
  for (const GalleryPage& page : galleryPages()) {
    if (subject != page.subject) {
      subject = page.subject;
      // y is the top of the current row, so a new subject first steps past the row before it. With
      // three pages in the first subject, rows lie at 34 and 76, and the next subject starts at
      // 118. Pages of one subject must stand together, or its caption comes twice.
      if (y > 0) y += kRowHeight;
      column = 0;
      list->insert(newCaption(subject, middle, y + kSubjectY));
      y += kSubjectHeight;
    } else if (column == kColumns) {
      column = 0;
      y += kRowHeight;
    }
    const double x = middle + (column++ - (kColumns - 1) / 2) * kColumnWidth;
    // The action keeps a reference to page, so what galleryPages() returns must outlive the index.
    list->insert(
        newGalleryButton({page.name, [this, &page] { open(page); }}, x, y + kRowHeight / 2, kColumnWidth - 8, scroll));
  }
  list->setScrollHeight(y + kRowHeight + kLastLineY);
}

void Gallery::onStart() { QVBackKeyListeners->addHomeBackKeyListener(); }

void Gallery::open(const GalleryPage& page) {
  openIndex();
  const Ref<LivingGroup> frame = newFrame(page.name);
  // Set before build() runs, so that show() already has a line to write to while the page is being
  // built.
  lastLine = frame->insert(QVStyle->newText("GameGoalText", {.x = centerX, .y = screenBottom - kLastLineY}));
  frame->insert(page.build());
  const auto back = frame->insert(QVStyle->newButton(
      "backButton",
      {.x = screenLeft + kBackX, .y = screenTop + kNameY, .id = "btGallery", .onRelease = [this] { openIndex(); }}));
  back->xScale = back->yScale = kBackScale;
  QVBackKeyListeners->insertBackKeyListener(*frame, [this] { openIndex(); });
  index->isVisible = false;
  opened = insert(frame);
}

void Gallery::openIndex() {
  // opened is emptied before destroy() runs, so a call that comes back here meanwhile finds
  // nothing to destroy twice.
  if (const Ref<LivingGroup> old = std::exchange(opened, {})) old->destroy();
  lastLine = {};
  index->isVisible = true;
}

void Gallery::show(const std::string& what) {
  if (lastLine) lastLine->setText(what);
}

void startGallery() {
  // The modules come before the Gallery, as its constructor already asks QVStyle for texts.
  addLibraryModules();
  addGameModules();
  app().modules.load(QVLibrary.moduleName());
  app().modules.require("QVStyleConfig");
  app().touches.isMultitouch = true;
  app().stage.insert(make<Gallery>())->gameObject_start();
}
