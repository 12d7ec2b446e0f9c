#pragma once

#include "PlugInNetwork.h"

/// Interstitials of a plug-in that tells everything in events to one listener.
class Leadbolt final : public PlugInNetwork {
 public:
  Leadbolt() : PlugInNetwork(NativeBridge("Leadbolt")) {}

  void displayInterstitial(const Ref<PreparedAd>& ad, const std::string& screen) override;
  void prepareInterstitial(const std::string& screen, Answer answer) override;
  bool validateCache(const Ref<PreparedAd>&) override { return true; }

 protected:
  void initPlugIn(const Record& networkParams) override;

 private:
  void follow(const std::string& phase);
  void tellClosed();

  bool displayInterstitialCalled = false;  // and neither shown nor failed yet
};
