#pragma once

#include <string>
#include <vector>

#include "AdNetwork.h"

using AdNetworks = std::vector<Ref<AdNetwork>>;

/// Decides in which order networks are asked for adverts of one kind for one screen: first one that is drawn by weight,
/// then the others by their backfill priority.
class QVNetworkOrdering {
 public:
  QVNetworkOrdering(AdKind networkType, std::string screenName, AdNetworks networks);

  /// Draws anew.
  const AdNetworks& generateNewOrderedNetworkList();
  /// The order that was drawn last.
  const AdNetworks& getOrderedNetworkList();
  /// Whether it is one of them, even if it never has its turn.
  bool hasNetwork(const Ref<AdNetwork>& network) const;
  /// The last order, for the console.
  std::string toText() const;

 private:
  double fieldOf(const Ref<AdNetwork>& network, std::optional<double> NetworkConfiguration::*field,
                 double otherwise) const {
    return network->getConfigurationField(networkType, screenName, field).value_or(otherwise);
  }

  AdKind networkType;
  std::string screenName;
  AdNetworks networks;  // by their backfill priority
  AdNetworks ordered;
  bool isDrawn = false;
};
