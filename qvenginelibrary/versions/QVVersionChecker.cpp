#include "QVVersionChecker.h"

#include "QVBuildSettingsInfo.h"
#include "QVConfiguration.h"
#include "QVServiceHooks.h"
#include "QVTagsManager.h"

namespace {

constexpr char kBlockedVersionContent[] = "QVContents.QVContentBlockedVersion.QVContentBlockedVersion";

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
  return !versionCode || getMinimumVersionCode() <= *versionCode;
}

void VersionChecker::showBlockedVersionPopup(Callback<const std::string&> callback) const {
  const bool staysOpen =
      tagOr(false, [] { return QVTagsManager->getBoolean("VersionBlockerPopupDoesntClose").value_or(false); });
  QVServiceHooks->showContent(configQV->libPath + kBlockedVersionContent,
                              BlockedVersionParams{.callback = std::move(callback), .canClose = !staysOpen});
}
