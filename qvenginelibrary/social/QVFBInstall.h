#pragma once

#include "Handle.h"
#include "NativeBridge.h"
#include "QVFBConfig.h"

/// Tells the social network that the game was installed, through the maker's own plug-in.
class SocialInstall : public Counted {
 public:
  void registerInstall() const {
    const std::string application = socialNetworkConfiguration().appId;
    if (!application.empty()) bridge.call("registerInstall", application);
  }

 private:
  const NativeBridge bridge{"QVNFacebook"};
};

inline constexpr Handle<SocialInstall> QVFBInstall{"qvenginelibrary.QVNatives.QVFBInstall"};
