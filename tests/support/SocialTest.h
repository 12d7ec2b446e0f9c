#pragma once

#include <string>
#include <vector>

#include "FakeSocialNetwork.h"
#include "Stored.h"

/// The social network is a fake, and what clients count or tell is written down in its order.
struct SocialTest : Stored {
  SocialTest() { begin(); }

  /// Starts the program anew, over the same documents.
  void begin(const QVFBConfig& config = {.appId = "77", .appToken = "APP", .graphAddress = kGraph}) {
    start("device");
    configure("QVFBConfig", config);
    app().plugIns.add("QVNGoogleAnalytics", {{"sendErrorHit", [this](std::string text) { told.push_back(text); }},
                                             {"sendSocialHit", [this](std::string network, std::string action) {
                                                told.push_back(network + " " + action);
                                              }}});
    network = FakeSocialNetwork::install();
  }
  /// Writes down under a name whether it went well.
  SocialCallback note(const std::string& name) {
    return [this, name](const SocialEvent& answer) { told.push_back(name + (answer.isError ? " failed" : " done")); };
  }
  std::vector<std::string> takeTold() { return std::exchange(told, {}); }

  static constexpr char kGraph[] = "https://graph.test";
  Ref<FakeSocialNetwork> network;
  std::vector<std::string> told;
};
