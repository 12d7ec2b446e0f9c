#pragma once

#include <map>

#include "PlugInNetwork.h"

/// Networks that load an interstitial for each screen of the game, under a name of their own for it.
class LocationNetwork : public PlugInNetwork {
 public:
  void prepareInterstitial(const std::string& screen, Answer answer) override;
  Ref<PreparedAd> getPreparedInterstitial(const std::string& screen) override { return interstitials.find(screen); }
  void displayInterstitial(const Ref<PreparedAd>& ad, const std::string& screen) override;
  bool validateCache(const Ref<PreparedAd>& ad) override;

 protected:
  using PlugInNetwork::PlugInNetwork;
  virtual std::string locationOf(const std::string& screen) const { return screen; }
  void registerLocationCallback();

 private:
  std::map<std::string, std::string> screens;  // by their location
};

class Playhaven final : public LocationNetwork {
 public:
  Playhaven() : LocationNetwork(NativeBridge("QVNPlayhaven")) {}

 protected:
  void checkParams(const Record& networkParams) override;
  void initPlugIn(const Record& networkParams) override;
  /// In lower case.
  std::string locationOf(const std::string& screen) const override;
};

/// It has videos for a reward and a page with more games, too. Its plug-in gets the back key while it covers the
/// screen.
class Chartboost final : public LocationNetwork {
 public:
  Chartboost() : LocationNetwork(NativeBridge("QVNChartboost")) {}

  void init(const Record& networkParams, const AdListener& listener) override;
  void enableMoreGamesCache() override { plugIn.call("enableMoreGamesCache"); }
  void showMoreGames() override;

 protected:
  void checkParams(const Record& networkParams) override;
  void initPlugIn(const Record& networkParams) override;
  void willCover() override;
  void didUncover() override;

 private:
  void moreGamesClosed();
  void moreGamesFailed();

  bool isBackKeyAdded = false;
  bool reportMoreGamesFailed = false;  // other failures are those of loading ahead
};
