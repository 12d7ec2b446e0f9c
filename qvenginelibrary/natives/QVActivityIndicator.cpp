#include "QVActivityIndicator.h"

#include "PlugIns.h"
#include "QVDevices.h"

namespace {
constexpr char kPlugIn[] = "QVNProgressDialogue";
constexpr int kFirstAndroidWithDialogue = 5;
}  // namespace

ActivityIndicator::ActivityIndicator() {
  if (platform->android && platform->majorVersion >= kFirstAndroidWithDialogue) {
    progressDialogue = app().plugIns.find(kPlugIn)["setActivityIndicator"];
  }
  originalSetActivityIndicator =
      app().native.setActivityIndicator.replace([this](bool isShown) { setActivityIndicator(isShown); });
}

ActivityIndicator::~ActivityIndicator() {
  app().native.setActivityIndicator.replace(std::move(originalSetActivityIndicator));
}

void ActivityIndicator::setActivityIndicator(bool isShown) {
  if (const auto show = progressDialogue.as<Callable>()) {
    (*show)(isShown);
  } else {
    originalSetActivityIndicator(isShown);
  }
}
