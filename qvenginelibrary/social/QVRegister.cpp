#include "QVRegister.h"

#include "PlugIns.h"
#include "QVConfiguration.h"
#include "QVFBConfig.h"
#include "QVTimer.h"
#include "SocialPlatform.h"

void InstallRegistration::register_() const {
  const std::string application = gameConfiguration<QVFBConfig>("QVFBConfig").value_or(QVFBConfig()).appId;
  const auto publishInstall = app().plugIns.find(SocialPlatform::kPlugIn)["publishInstall"].as<Callable>();
  if (publishInstall && !application.empty()) delayedCall(0, [=] { (*publishInstall)(application); });
}
