#pragma once

#include "Popup.h"

/// The rules of the game, a picture a page. A tap on it turns the page, the last one closes it.
class PopupTutorial : public Popup {
 public:
  struct Params {};
  explicit PopupTutorial(ContentStack& host, Params = {});

 private:
  void turnPage();

  Ref<Box> box;
  Ref<Image> currentTutorial;
  std::size_t page = 0;  ///< how many have been shown
};
