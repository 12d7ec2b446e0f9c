#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "AdNetwork.h"
#include "Http.h"
#include "PlugIns.h"
#include "QVAds.h"
#include "QVConfiguration.h"

// Adverts without a network: the server that the ads document comes from, networks, and their native plug-ins.

/// A network that does as the test says. It takes the place of a real one:
///
///     const auto mopub = FakeAdNetwork::insteadOf("QVMoPub");
///     mopub->has = FakeAdNetwork::Stock::kSilence;
class FakeAdNetwork final : public AdNetwork {
 public:
  enum class Stock { kAds, kNothing, kSilence };

  static Ref<FakeAdNetwork> insteadOf(const std::string& module) {
    const auto network = make<FakeAdNetwork>();
    app().modules.bind("qvenginelibrary.QVNatives." + module, network);
    return network;
  }

  void init(const Record& networkParams, const AdListener& listener) override {
    check(!networkParams["isBroken"].holds(), "a broken network");
    listeners[listener.kind] = listener;
  }

  void showBanner(const BannerPlace&, Callback<bool> onLoaded) override {
    log.push_back("banner");
    isBannerShown = has != Stock::kNothing;
    answerBanner = onLoaded;
    if (has != Stock::kSilence) onLoaded(isBannerShown);
  }
  void hideBanner() override { isBannerShown = false; }

  void prepareInterstitial(const std::string& screen, Answer answer) override { prepare(screen, std::move(answer)); }
  void displayInterstitial(const Ref<PreparedAd>&, const std::string& screen) override {
    log.push_back("show " + screen);
  }
  bool validateCache(const Ref<PreparedAd>&) override { return !isOutOfDate; }

  void prepareIncentivizedInterstitial(Answer answer) override { prepare("video", std::move(answer)); }
  void showIncentivizedInterstitial(const Ref<PreparedAd>&, Callback<bool> onClose) override {
    log.push_back("show video");
    closeVideo = onClose;
  }

  void enableMoreGamesCache() override { log.push_back("cache more games"); }
  void showMoreGames() override { log.push_back("show more games"); }

  void closeInterstitial() { listeners.at(AdKind::kInterstitial).onClose(); }
  std::vector<std::string> takeLog() { return std::exchange(log, {}); }

  Stock has = Stock::kAds;
  std::string onlyScreen;  ///< its interstitials are meant for it
  bool isOutOfDate = false;
  bool isBannerShown = false;
  std::map<AdKind, AdListener> listeners;
  Answer answer;  ///< to the last question
  Callback<bool> answerBanner, closeVideo;
  std::vector<std::string> log;  ///< what it was asked for

 private:
  void prepare(const std::string& what, Answer onAnswer) {
    log.push_back("prepare " + what);
    answer = onAnswer;
    if (has != Stock::kSilence) onAnswer(has == Stock::kAds ? make<PreparedAd>(onlyScreen) : nullptr);
  }
};

/// A native plug-in that writes down how it is called, and reports what the test says.
class FakePlugIn {
 public:
  FakePlugIn(const std::string& name, std::initializer_list<const char*> operations) {
    for (const char* operation : operations) {
      plugIn.set(operation, Callable([this, operation](Arguments given) { return take(operation, given); }));
    }
    app().plugIns.add(name, plugIn);
  }

  /// Calls what the adapter registered: `report("InterstitialLoaded", true)`.
  template <class... Given>
  void report(const std::string& callback, const Given&... values) {
    const auto registered = callbacks["register" + callback].template as<Callable>();
    if (registered) (*registered)(values...);
  }
  std::vector<std::string> takeLog() { return std::exchange(log, {}); }

  Record plugIn;
  Record answers;           ///< by operation
  std::vector<Value> last;  ///< what the last call brought
  Record callbacks;         ///< by the operation that registered them; "VideoEnd" is the second one of videos

 private:
  Value take(const std::string& operation, Arguments given) {
    last.assign(given.begin(), given.end());
    if (operation.starts_with("register")) {
      const std::string name = operation.substr(0, operation.find("Callback"));
      callbacks.set(name, given[0]);
      if (given.size() > 1) callbacks.set(name + "End", given[1]);
      return {};
    }
    std::string line = operation;
    for (const Value& value : given) line += " " + value.toText();
    log.push_back(line);
    return answers[operation];
  }
  std::vector<std::string> log;
};
