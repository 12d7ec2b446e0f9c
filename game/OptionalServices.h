#pragma once

#include <string>

#include "Callback.h"
#include "QVNotification.h"

// What the game asks of modules that the program need not have. Without one, its step is left out:
//
//     if (const auto googlePlus = QVGooglePlus.find()) googlePlus->removePlusOneButton();

/// A native button over everything else.
class PlusOneButton : public Counted {
 public:
  enum Size { ButtonSizeTall = 2 };
  enum Annotation { AnnotationTypeBubble = 1 };
  virtual void newPlusOneButton(double x, double y, Size size, Annotation annotation) = 0;
  virtual void removePlusOneButton() = 0;
};
inline constexpr Handle<PlusOneButton> QVGooglePlus{"qvenginelibrary.QVNatives.QVGooglePlus"};
