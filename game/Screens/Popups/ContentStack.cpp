#include "ContentStack.h"

#include <algorithm>

#include "Console.h"
#include "DefaultContent.h"
#include "QVScreenDimensions.h"
#include "QVTouchLocker.h"
#include "Shapes.h"
#include "Touches.h"

namespace {

constexpr double kMargin = 8;  // beyond the edges of the screen

}  // namespace

ContentStack::ContentStack() : popups(make<Group>()) {
  const auto boundary =
      Group::insert(make<Rect>(centerX, centerY, screenWidth + 2 * kMargin, screenHeight + 2 * kMargin));
  boundary->isVisible = false;
  Group::insert(popups);
}

Ref<Popup> ContentStack::push(const std::string& module, const Value& params) {
  const auto found = app().modules.require(module).as<PopupModule>();
  const Ref<Popup> popup = found ? found->make(*this, params) : Ref<Popup>(make<DefaultContent>(*this));
  show(popup);
  return popup;
}

/// Popups have a life of their own: a pause of the stack doesn't reach them.
void ContentStack::show(const Ref<Popup>& popup) {
  popups->insert(popup);
  popup->appear();
  popup->gameObject_start();
}

Ref<Popup> ContentStack::peekContent() const { return peekContent(popups->numChildren()); }
Ref<Popup> ContentStack::peekContent(std::size_t position) const {
  return Ref<DisplayObject>(popups->child(position)).as<Popup>();
}

void ContentStack::popContent() {
  if (isEmpty()) {
    app().console.print("ContentStack : Warning : attempting to popContent an empty contentStack");
    return;
  }
  const Ref<Popup> top = peekContent();
  top->active = false;
  top->destroy();
}

void ContentStack::popAllContents() {
  if (isEmptying) return;
  isEmptying = true;
  while (!isEmpty()) popContent();
  isEmptying = false;
}

/// A finger that is down lets go, or its release would still press a button that is covered by now, or leaving.
Ref<Counted> ContentStack::lockTouches() {
  struct TouchLock final : Counted {
    explicit TouchLock(ContentStack& locked) : stack(&locked) { lockGlobalTouch(*stack, kMargin); }
    ~TouchLock() override { unlockTouch(*stack); }
    const Ref<ContentStack> stack;
  };
  const Ref<Counted> lock = touchLock ? touchLock.lock() : Ref<Counted>(make<TouchLock>(*this));
  touchLock = Weak<Counted>(lock.get());
  app().touches.cancelAll();
  return lock;
}
