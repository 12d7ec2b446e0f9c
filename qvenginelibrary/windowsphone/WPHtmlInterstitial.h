#pragma once

#include <map>
#include <string>

#include "AdNetwork.h"

/// Interstitials that are a page of the web, which the Windows Phone host shows. Each name that it is used under has a
/// page of its own: "url" in its settings.
class HtmlInterstitials final : public AdNetwork {
 public:
  void init(const Record&, const AdListener&) override {}
  Ref<AdNetwork> getInstance(const std::string& networkName) override;

 private:
  std::map<std::string, Ref<AdNetwork>> instances;
};
