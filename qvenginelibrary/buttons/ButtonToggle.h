#pragma once

#include <vector>

#include "ButtonTwoImages.h"

/// Shows one of several buttons, and the next one with every release. A state button, whose looks come from styles, is
/// changed by its callers instead.
class ButtonToggle : public Group {
 public:
  struct Params {
    std::vector<PictureSource> buttons{};      ///< at least two, each at its own size
    std::vector<PictureSource> buttonsOver{};  ///< the same while they are pressed
    std::size_t defaultVisible = 1;
    std::vector<Callback<TouchEvent&>> onPressArray{};    ///< one for each; any may be absent
    std::vector<Callback<TouchEvent&>> onReleaseArray{};  ///< called when the next one shows already
  };

  explicit ButtonToggle(Params params);

  /// From 1; 0 while none shows.
  std::size_t currentIndex() const { return current; }

 private:
  void show(std::size_t number);

  const Params params;
  std::size_t current = 0;
};
