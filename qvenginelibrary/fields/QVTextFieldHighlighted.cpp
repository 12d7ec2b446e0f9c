#include "QVTextFieldHighlighted.h"

#include <utility>

#include "QVConfiguration.h"
#include "QVTextFieldInputHighlightPopup.h"

namespace {

constexpr char kPopup[] = "QVTextField.QVTextFieldInputHighlightPopup";
constexpr char kWayHome[] = "wayHome";
constexpr double kTimeHome = 150;

}  // namespace

QVTextFieldHighlighted::QVTextFieldHighlighted(HighlightTextFieldParams highlight, const Params& params)
    : QVTextField(params), highlightTextFieldParams(std::move(highlight)) {}

/// The popup opens the input, whatever the program's own function answers.
bool QVTextFieldHighlighted::announceStart() {
  QVTextField::announceStart();
  const Ref<QVContentStack> stack = highlightTextFieldParams.contentStack.lock();
  if (!stack || !hasParts() || !parent()) return false;
  openHighlight(*stack);
  return true;
}

void QVTextFieldHighlighted::openHighlight(QVContentStack& stack) {
  cancelTransition(kWayHome);  // which brings it home
  textFieldOriginalParams = {Weak<Group>(parent()), parent()->positionOf(*this), x, y};
  const Ref<Content> popup = stack.pushContentAndStart(
      configQV->libPath + kPopup,
      QVTextFieldInputHighlightPopup::Params{Ref<QVTextField>(this), highlightTextFieldParams});
  textFieldInputHolder = popup;
}

void QVTextFieldHighlighted::closeInput() {
  QVTextField::closeInput();
  const Ref<Content> popup = std::exchange(textFieldInputHolder, {}).lock();
  if (!popup) return;
  if (parent() == popup.get() && !isDestroyed()) goHome(*popup);
  popup->finish();
}

void QVTextFieldHighlighted::goHome(const Content& popup) {
  const auto [group, position, homeX, homeY] = textFieldOriginalParams;
  const Ref<Group> home = group.lock();
  if (!home || home->isDestroyed()) return;  // it ends with the popup
  const Point place = home->contentToLocal(popup.localToContent({x, y}));
  home->insert(position, Ref<DisplayObject>(this));
  x = place.x;
  y = place.y;
  transitionTo(*this,
               {.x = homeX,
                .y = homeY,
                .time = highlightTextFieldParams.animationTime.value_or(kTimeHome),
                .transition = Easing::kOutCirc,
                .onCancel =
                    [homeX = homeX, homeY = homeY](DisplayObject& field) {
                      field.x = homeX;
                      field.y = homeY;
                    }},
               kWayHome);
}
