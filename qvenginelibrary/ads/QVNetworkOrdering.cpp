#include "QVNetworkOrdering.h"

#include <algorithm>
#include <limits>

#include "QVMath.h"

namespace {
constexpr double kLast = std::numeric_limits<double>::infinity();
}

QVNetworkOrdering::QVNetworkOrdering(AdKind type, std::string screen, AdNetworks usable)
    : networkType(type), screenName(std::move(screen)), networks(std::move(usable)) {
  std::ranges::stable_sort(networks, {}, [this](const Ref<AdNetwork>& network) {
    return fieldOf(network, &NetworkConfiguration::backfillPriority, kLast);
  });
}

const AdNetworks& QVNetworkOrdering::generateNewOrderedNetworkList() {
  struct Chance {
    Ref<AdNetwork> number;
    double freq;
  };
  std::vector<Chance> chances;
  for (const auto& network : networks) {
    const double weight = fieldOf(network, &NetworkConfiguration::weight, 0);
    if (weight > 0) chances.push_back({network, weight});
  }
  const Ref<AdNetwork> first = drawNumberFromDistribution(chances).value_or(nullptr);

  ordered.clear();
  if (first) ordered.push_back(first);
  std::ranges::copy_if(networks, std::back_inserter(ordered), [&](const Ref<AdNetwork>& network) {
    return network != first && fieldOf(network, &NetworkConfiguration::backfillPriority, 0) > 0;
  });
  isDrawn = true;
  return ordered;
}

const AdNetworks& QVNetworkOrdering::getOrderedNetworkList() {
  return isDrawn ? ordered : generateNewOrderedNetworkList();
}

bool QVNetworkOrdering::hasNetwork(const Ref<AdNetwork>& network) const {
  return std::ranges::find(networks, network) != networks.end();
}

std::string QVNetworkOrdering::toText() const {
  std::string names;
  for (const auto& network : ordered) names += (names.empty() ? "" : ", ") + network->toText();
  return "{ " + names + " }";
}
