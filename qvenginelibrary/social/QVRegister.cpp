#include "QVRegister.h"

#include "PlugIns.h"
#include "QVFBConfig.h"
#include "QVTimer.h"
#include "SocialPlatform.h"

void InstallRegistration::register_() const {
  const std::string application = socialNetworkConfiguration().appId;
  const auto publishInstall = app().plugIns.find(SocialPlatform::kPlugIn)["publishInstall"].as<Callable>();
  if (publishInstall && !application.empty()) delayedCall(0, [=] { (*publishInstall)(application); });
}
