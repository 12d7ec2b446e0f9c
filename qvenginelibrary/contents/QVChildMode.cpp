#include "QVChildMode.h"

#include "QVSettings.h"

namespace {
constexpr char kChildMode[] = "kChildMode";
constexpr double kOldestChild = 13;
}  // namespace

void ChildMode::updateChildMode(std::optional<double> age) {
  if (!age) return;
  const bool isChild = *age <= kOldestChild;
  if (isChild != isChildModeEnabled()) setChildModeState(isChild);
}

void ChildMode::setChildModeState(bool enabled) {
  QVSettings->write(kChildMode, enabled);
  QVNotification->notify(kChildModeNotification, enabled);
}

bool ChildMode::isChildModeEnabled() const { return QVSettings->read(kChildMode, false); }
