#pragma once

#include <string>
#include <vector>

#include "Colour.h"
#include "LivingGroup.h"
#include "QVScreenDimensions.h"
#include "QVStyle.h"
#include "Shapes.h"

// What the pages of the gallery are made of. From top to bottom each has its name, the control, up to two rows of
// buttons that make the control do something, and a line that tells what has happened.
//
//     // Bars.cpp                                          // Pages.h, Pages.cpp
//     Ref<LivingGroup> levelBarPage() {                    Ref<LivingGroup> levelBarPage();
//       auto page = make<LivingGroup>();                   {"Bars", "Level bar", levelBarPage},
//       auto bar = page->insert(...);
//       insertButtons(*page, 1, {{"Fill", [bar = bar.get()] { bar->fill(); }}});
//       return page;
//     }

/// The room for the control, in content units: below the page's name, and above so many rows of buttons.
double pageTop();
double pageBottom(int rowsOfButtons = 0);

inline constexpr Colour kFieldColour = rgb(40, 14, 60);  ///< beneath what moves
inline constexpr Colour kPlainColour = rgb(124, 60, 170), kBrightColour = rgb(176, 104, 220);

/// Shows what has happened, in the last line of the page and on the console.
void tell(const std::string& what);

struct GalleryButton {
  std::string label;
  Callback<> onRelease;
};
/// A row of equal buttons across the foot of the page. Row 1 is the lowest. The id of "Take away" is "btTakeAway".
void insertButtons(LivingGroup& page, int row, const std::vector<GalleryButton>& buttons);
/// One that stands elsewhere. Without a width it is as wide as its text wants.
Ref<DisplayObject> newGalleryButton(const GalleryButton& button, double x, double y, double width = 0,
                                    Callback<ButtonEvent&> onDrag = {});

/// A few words that explain something.
Ref<TextObject> newCaption(const std::string& text, double x, double y);
/// A dark ground across the page.
Ref<Rect> newField(double top, double bottom);
/// A window across the page, which hides what lies above and below it. What is inserted into the answered group lies
/// where it would on the page.
Ref<Group> insertWindow(LivingGroup& page, double top, double bottom);
