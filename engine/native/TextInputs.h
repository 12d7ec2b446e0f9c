#pragma once

#include <vector>

#include "Ref.h"

class Canvas;
class TextInput;

/// All text inputs that show, and the one among them that has the keyboard. A phone shows its own for as long.
class TextInputs {
 public:
  explicit TextInputs(bool isFake);
  ~TextInputs();

  void add(TextInput& input);
  /// Nobody has the keyboard when there is none.
  void giveKeyboard(TextInput* next);
  Ref<TextInput> keyboardHolder() const { return holder.lock(); }

  void update();
  void draw(Canvas& canvas);

 private:
  const bool isFake;
  std::vector<Weak<TextInput>> inputs;  ///< the last one on top
  Weak<TextInput> holder;
  Weak<TextInput> served;  ///< by the system's keyboard
  bool isOpen = false;
};
