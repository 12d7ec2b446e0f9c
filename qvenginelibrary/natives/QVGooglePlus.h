#pragma once

#include "Handle.h"
#include "NativeBridge.h"
#include "Shapes.h"

/// A button of the system over everything else, for players who like the game. Only games for the Google store have it.
/// Where it has no native part, a red rectangle shows its place; debug builds show both.
///
///     QVGooglePlus->newPlusOneButton({.x = 190, .y = 415, .size = PlusOneButton::ButtonSizeTall});
class PlusOneButton : public Counted {
 public:
  enum Size { ButtonSizeSmall, ButtonSizeMedium, ButtonSizeTall, ButtonSizeStandard };
  enum Annotation { AnnotationTypeNone, AnnotationTypeBubble, AnnotationTypeInline };
  struct Params {
    double x = 0, y = 0;  ///< content units
    Size size = ButtonSizeStandard;
    Annotation annotationType = AnnotationTypeNone;  ///< how it tells the number of those who pressed it
    double anchorX = 0, anchorY = 0;  ///< the point of the button at that place, in fractions of its size
  };

  PlusOneButton();

  void newPlusOneButton(const Params& params);
  void removePlusOneButton();
  /// Whether there is anything to show in this build.
  bool isVisible() const { return isNative || hasRectangle; }

 private:
  void showNative(const Params& params) const;
  void showRectangle(const Params& params);

  const NativeBridge bridge{"QVNGooglePlus"};
  bool isNative = false, hasRectangle = false;
  Ref<Rect> rectangle;
};

inline constexpr Handle<PlusOneButton> QVGooglePlus{"qvenginelibrary.QVNatives.QVGooglePlus"};
