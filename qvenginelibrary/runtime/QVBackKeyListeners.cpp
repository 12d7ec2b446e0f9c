#include "QVBackKeyListeners.h"

#include <algorithm>

#include "Keys.h"
#include "NativeInterface.h"
#include "QVDevices.h"
#include "QVI18n.h"

namespace {
constexpr char kBackKey[] = "back";
constexpr char kSimulatedBackKey[] = "b";
constexpr int kExitButton = 1;
}  // namespace

BackKeyListeners::BackKeyListeners() { app().events.addListener("key", *this, &BackKeyListeners::onKey); }

void BackKeyListeners::addBackKeyListener(const Counted& owner, Action action) {
  listeners.clear();
  insertBackKeyListener(owner, std::move(action));
}

void BackKeyListeners::insertBackKeyListener(const Counted& owner, Action action, std::size_t position) {
  std::erase_if(listeners, [](const Listener& listener) { return !listener.owner; });
  const std::size_t before = std::clamp<std::size_t>(position, 1, listeners.size() + 1) - 1;
  listeners.insert(listeners.begin() + static_cast<std::ptrdiff_t>(before), {Weak<Counted>(&owner), std::move(action)});
}

void BackKeyListeners::removeBackKeyListener(const Counted& owner) {
  const auto found =
      std::ranges::find_if(listeners, [&](const Listener& listener) { return listener.owner == &owner; });
  if (found != listeners.end()) listeners.erase(found);
}

void BackKeyListeners::setLocked(const Counted& holder, bool isHeld) {
  if (isLockedBy(holder) == isHeld) return;
  isHeld ? lock(holder) : unlock(holder);
}

void BackKeyListeners::addHomeBackKeyListener() {
  insertBackKeyListener(
      *this, [this] { confirmExit(); }, kBottom);
}

void BackKeyListeners::addConfirmExit() {
  insertBackKeyListener(*this, [this] { confirmExit(); });
}

bool BackKeyListeners::onKey(KeyEvent& event) {
  const bool isBack = event.keyName == kBackKey || (platform->simulator && event.keyName == kSimulatedBackKey);
  if (!isBack || event.phase != "up") return false;
  std::erase_if(listeners, [](const Listener& listener) { return !listener.owner; });
  if (!isLocked() && !blockers.tracker_isTracked() && !listeners.empty()) {
    const Ref<Counted> alive = listeners.front().owner.lock();
    const Action action = listeners.front().action;  // it may take itself off the list
    app().guard(action);
  }
  return true;  // never the system's own answer, which leaves the game
}

void BackKeyListeners::confirmExit() {
  if (std::exchange(isAsking, true)) return;
  app().native.showAlert(QVI18n->t("QVBackKeyListenerExitTitle"), QVI18n->t("QVBackKeyListenerExitDescription"),
                         {QVI18n->t("QVBackKeyListenerConfirmExit"), QVI18n->t("QVBackKeyListenerCancelExit")},
                         [this](const AlertEvent& event) {
                           isAsking = false;
                           if (event.action == "clicked" && event.index == kExitButton) app().requestExit();
                         });
}
