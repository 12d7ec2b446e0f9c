#pragma once

#include "QVNetworkOrdering.h"
#include "QVTimer.h"

/// Asks networks for an advert, one after the other. A slow one doesn't hold up the rest: after a while the next is
/// asked as well. A search lives as long as one of them may still answer.
class AdSearch : public Counted {
 public:
  struct Params {
    AdNetworks networks{};        ///< in the order in which they are asked
    std::string screen{};         ///< an advert that is meant for another one is no answer; empty takes all
    double timeToTryNext = 0;     ///< milliseconds
    double prepareTimeLimit = 0;  ///< after so long, a network has failed
    std::function<void(AdNetwork& network, AdNetwork::Answer answer)> prepare{};
    /// Gets every advert that comes, and nothing each time that a network has failed with no other left to ask.
    /// `isFirst` is true once.
    std::function<void(const Ref<PreparedAd>& ad, bool isFirst)> onResult{};
  };
  explicit AdSearch(Params search) : params(std::move(search)) {}

  /// Asks the next network. False when none is left.
  bool askNext();

 private:
  /// A network that was asked. Its timers keep it until it has answered.
  struct Attempt : Counted {
    Ref<AdNetwork> network;
    Weak<PausableTimerHandle> nextTimer, limitTimer;
    bool hasLedOn = false;  ///< the next network has been asked already
    bool isAnswered = false;
  };
  void ask(const Ref<Attempt>& attempt);
  void take(const Ref<Attempt>& attempt, const Ref<PreparedAd>& ad);
  void tell(const Ref<PreparedAd>& ad) { params.onResult(ad, !std::exchange(hasResult, true)); }

  const Params params;
  std::size_t numAsked = 0;
  bool hasResult = false;
};
