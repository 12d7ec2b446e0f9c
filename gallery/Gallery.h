#pragma once

#include "Pages.h"

/// A program that shows the library's controls, alive, with the game's sheets and styles: a list of pages by subjects,
/// and the page that is open. It covers the screen.
///
/// In scripts `tap btLevelBar` opens the page "Level bar", and `tap btGallery` or `key back` leaves it.
class Gallery : public LivingGroup {
 public:
  Gallery();

  /// Builds the page anew and starts it, in the place of the one that is open.
  void open(const GalleryPage& page);
  /// Takes the open page off, its control with it. The list stands where it was left.
  void openIndex();
  /// Writes into the last line of the open page.
  void show(const std::string& what);

 protected:
  void onStart() override;

 private:
  const Ref<LivingGroup> index;
  Ref<LivingGroup> opened;
  Ref<TextObject> lastLine;
};

/// What the program starts with: the modules of library and game, and the gallery on the stage.
void startGallery();
