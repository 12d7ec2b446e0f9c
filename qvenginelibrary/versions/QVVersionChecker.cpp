/*
 * Compares the build's version code with a minimum from the tags when constructed, and opens a
 * popup on a new content stack if the build is too old. A tag read that raises an Error yields a
 * substitute, so a missing default means a minimum of 0.
 */
#include "QVVersionChecker.h"

#include "QVBuildSettingsInfo.h"
#include "QVContentBlockedVersion.h"
#include "QVContentStack.h"
#include "QVTagsManager.h"

namespace {

/// A game that ships no defaults has none for these tags either.
template <class T, class F>
T tagOr(T substitute, F readTag) {
  try {
    return readTag();
  } catch (const Error&) {
    return substitute;
  }
}

}  // namespace

VersionChecker::VersionChecker() {
  if (!validateAppVersion()) showBlockedVersionPopup();
}

double VersionChecker::getMinimumVersionCode() const {
  return tagOr(0.0, [] { return QVTagsManager->getNumber("MinimumVersionCode"); });
}

bool VersionChecker::validateAppVersion() const {
  const std::optional<int> versionCode = QVBuildSettingsInfo->versionCode;
  // A build without a version code passes. A minimum of 12 lets 12 through and stops 11.
  return !versionCode || getMinimumVersionCode() <= *versionCode;
}

void VersionChecker::showBlockedVersionPopup(Callback<const std::string&> callback) const {
  const bool staysOpen =
      tagOr(false, [] { return QVTagsManager->getBoolean("VersionBlockerPopupDoesntClose").value_or(false); });
  const auto stack = make<QVContentStack>();
  stack->gameObject_start();
  stack->pushContentAndStart<QVContentBlockedVersion>(
      {.canClose = !staysOpen, .finishStack = true, .callback = std::move(callback)});
}
