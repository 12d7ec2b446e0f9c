#include "QVContentStack.h"

#include <algorithm>
#include <utility>

#include "Console.h"
#include "Format.h"
#include "QVDefaultContent.h"
#include "QVDevices.h"
#include "QVScreenDimensions.h"
#include "QVTouchLocker.h"
#include "Shapes.h"
#include "Touches.h"

namespace {

constexpr double kMargin = 8;  // beyond the edges of the screen

constexpr char kEmptyWarning[] = "WARNING : QVContentStack : attempting to popContent on an empty contentStack .";
constexpr char kNoContent[] = "WARNING : QVContentStack : popContentAtIndex : there is no content at index %d .";

int fromBottom(int position, std::size_t amount) {
  return position < 1 ? static_cast<int>(amount) + 1 + position : position;
}

}  // namespace

QVContentStack::QVContentStack(const Params& params) : LivingGroup(params.notifications), contents(make<Group>()) {
  const double width = params.width.value_or(screenWidth + 2 * kMargin);
  const double height = params.height.value_or(screenHeight + 2 * kMargin);
  const auto bounds = Group::insert(make<Rect>(0, 0, width, height));
  bounds->anchorX = params.anchorX.value_or(-(screenLeft - kMargin) / width);
  bounds->anchorY = params.anchorY.value_or(-(screenTop - kMargin) / height);
  bounds->isVisible = false;
  Group::insert(contents);
}

void QVContentStack::onStart(Arguments arguments) {
  if (!parent()) app().stage.insert(Ref<DisplayObject>(this));
  LivingGroup::onStart(arguments);
}

void QVContentStack::onStop(Arguments arguments) {
  LivingGroup::onStop(arguments);
  popAllContents(arguments);
}

std::size_t QVContentStack::placeOf(int position) const {
  return static_cast<std::size_t>(std::max(fromBottom(position, getAmountContents()), 0));
}

// --- coming ----------------------------------------------------------------------------------------------------------

Ref<Content> QVContentStack::newContent(const std::string& module, const Value& params) {
  const auto found = app().modules.require(module).as<ContentModule>();
  return found ? found->make(*this, params) : Ref<Content>(make<QVDefaultContent>(*this));
}

/// Contents have a life of their own: a pause of the stack doesn't reach them.
void QVContentStack::pushContentAtIndex(int position, const Ref<Content>& content) {
  contents->insert(placeOf(position), content);
}

void QVContentStack::pushContentAndStart(const Ref<Content>& content) {
  pushContent(content);
  content->gameObject_start();
}

Ref<Content> QVContentStack::pushContentAndStart(const std::string& module, const Value& params) {
  const Ref<Content> content = newContent(module, params);
  pushContentAndStart(content);
  return content;
}

bool QVContentStack::pushUnderContent(const Content& upper, const Ref<Content>& content) {
  const std::size_t place = getIndexOfContent(upper);
  if (place == 0) return false;
  contents->insert(place, content);
  return true;
}

bool QVContentStack::pushUnderContentAndStart(const Content& upper, const Ref<Content>& content) {
  if (!pushUnderContent(upper, content)) return false;
  content->gameObject_start();
  return true;
}

void QVContentStack::pushContentAndStartWithLoading(const std::string& module, const Value& params,
                                                    const QVContentLoadingParams& loading) {
  showLoading(loading, [this, module, params] { pushContentAndStart(module, params); });
}

/// Simulators have loaded everything at once.
void QVContentStack::showLoading(QVContentLoadingParams loading, std::function<void()> push) {
  loading.callback = [loaded = std::move(loading.callback), push = std::move(push)] {
    loaded();
    push();
  };
  if (platform->simulator) return loading.callback();
  pushContentAndStart<QVContentLoading>(std::move(loading));
}

// --- going -----------------------------------------------------------------------------------------------------------

Ref<Content> QVContentStack::peekContent(int position) const {
  return Ref<DisplayObject>(contents->child(placeOf(position == 0 ? -1 : position))).as<Content>();
}

Ref<Content> QVContentStack::popContentAtIndex(int position, Arguments arguments) {
  if (isEmpty()) {
    app().console.print(kEmptyWarning);
    return nullptr;
  }
  const Ref<Content> content = Ref<DisplayObject>(contents->child(placeOf(position))).as<Content>();
  check(content != nullptr, formatText(kNoContent, fromBottom(position, getAmountContents())));
  remove(*content, arguments);
  return content;
}

/// What a content does at its end may change the stack, or fail: it goes itself, wherever it lies by then.
void QVContentStack::remove(Content& content, Arguments arguments) {
  const Ref<Content> alive(&content);
  app().guard([&] { content.gameObject_stop(arguments); });
  content.destroy();
  const Ref<Content> uncovered = peekContent();
  if (uncovered && uncovered->willAutoPop) remove(*uncovered, arguments);
}

void QVContentStack::popAllContents(Arguments arguments) {
  if (std::exchange(isEmptying, true)) return;
  while (!isEmpty()) popContent(arguments);
  isEmptying = false;
}

void QVContentStack::popOrStopContent(Content& content, Arguments arguments) {
  const std::size_t place = getIndexOfContent(content);
  if (place == 0) return;
  if (place == getAmountContents()) return remove(content, arguments);
  content.willAutoPop = true;
  content.gameObject_stop(arguments);
}

// --- touches ---------------------------------------------------------------------------------------------------------

/// A finger that is down lets go, or its release would still press a button that is covered by now, or leaving.
Ref<Counted> QVContentStack::lockTouches() {
  struct TouchLock final : Counted {
    explicit TouchLock(QVContentStack& locked) : stack(&locked) { lockGlobalTouch(*stack, kMargin); }
    ~TouchLock() override { unlockTouch(*stack); }
    const Ref<QVContentStack> stack;
  };
  const Ref<Counted> lock = touchLock ? touchLock.lock() : Ref<Counted>(make<TouchLock>(*this));
  touchLock = Weak<Counted>(lock.get());
  app().touches.cancelAll();
  return lock;
}
