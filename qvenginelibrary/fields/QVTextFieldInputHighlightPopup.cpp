#include "QVTextFieldInputHighlightPopup.h"

#include "QVBackKeyListeners.h"
#include "QVScreenDimensions.h"
#include "QVTouchLocker.h"

namespace {

constexpr double kWiderThanScreen = 20, kHigherThanScreen = 8;
constexpr double kDarkness = 0.8;
constexpr double kTime = 160;  // milliseconds
constexpr double kBelowTop = 100;
constexpr char kMove[] = "textFieldTransition";

}  // namespace

QVTextFieldInputHighlightPopup::QVTextFieldInputHighlightPopup(QVContentStack& host, const Params& params)
    : Content(host),
      params(params),
      background(
          insert(make<Rect>(centerX, centerY, screenWidth + kWiderThanScreen, screenHeight + kHigherThanScreen))) {
  background->fill = {0, 0, 0, kDarkness};
  keepTouches(*background);

  QVTextField& field = *params.textField;
  const Point place = field.parent() ? field.parent()->localToContent({field.x, field.y}) : Point{field.x, field.y};
  insertApart(params.textField);  // it lives on with its own group
  field.x = place.x;
  field.y = place.y;
}

void QVTextFieldInputHighlightPopup::appear() {
  alpha = 1;
  QVBackKeyListeners->lock(*this);
  transitionTo(*background, {.alpha = kDarkness, .time = kTime}, "backgroundAlpha");
  const HighlightTextFieldParams& highlight = params.highlightTextFieldParams;
  transitionLocked(*params.textField,
                   {.x = highlight.textFieldXPosition.value_or(centerX),
                    .y = highlight.textFieldYPosition.value_or(screenTop + kBelowTop),
                    .time = highlight.animationTime.value_or(kTime),
                    .transition = Easing::kOutCirc,
                    .onComplete =
                        [this] {
                          if (isActive()) params.textField->addEditableTextField();
                        }},
                   kMove);
}

void QVTextFieldInputHighlightPopup::onDeactivate() {
  cancelTransition(kMove);
  params.textField->endEditing();
}

void QVTextFieldInputHighlightPopup::disappear(Callback<> onGone) {
  transitionLocked(*this, {.alpha = 0, .time = kTime, .onComplete = onGone, .onCancel = onGone}, "popupAlpha");
}

void QVTextFieldInputHighlightPopup::onStop() { QVBackKeyListeners->unlock(*this); }
