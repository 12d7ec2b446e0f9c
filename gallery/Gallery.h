#pragma once

#include <string>

#include "LivingGroup.h"
#include "QVScreenDimensions.h"

/// A page of the gallery shows one control, alive, with the game's sheets and styles. It is built anew whenever it is
/// opened, lies in content units over the whole screen (`screenLeft` to `screenRight`, below `kPageTop` and above
/// `kPageBottom`) and is started at once.
///
///     // Bars.cpp                                          // Pages.h, Pages.cpp
///     Ref<LivingGroup> levelBarPage() {                    Ref<LivingGroup> levelBarPage();
///       auto page = make<LivingGroup>();                   {"Level bar", levelBarPage},
///       auto bar = page->insert(...);
///       page->insert(galleryButton("Fill", centerX, 400, [bar = bar.get()] { bar->fill(); }));
///       return page;
///     }
///
/// In scripts `tap btLevelBar` opens it and `tap btGallery` leaves it.
struct GalleryPage {
  const char* name;
  Ref<LivingGroup> (*build)();
};

inline constexpr double kPageTop = 50, kPageBottom = 440;  ///< between the page's name and the last line

/// Shows what has happened, in the last line of the page and on the console.
void tell(const std::string& what);

/// A button with a text, to make a control do something. Its id is "bt" and the text without its blanks.
Ref<DisplayObject> galleryButton(const std::string& label, double x, double y, Callback<> onRelease);

/// Takes the open page off, its controls with it, as `tap btGallery` does.
void openIndex();
