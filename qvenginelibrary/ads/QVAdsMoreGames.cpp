#include "QVAdsMoreGames.h"

#include "AdConstants.h"
#include "NativeInterface.h"
#include "QVI18n.h"
#include "QVMath.h"
#include "QVNetworkLoader.h"

namespace {

constexpr char kScreen[] = "MoreGamesScreen";

void tellFailure() {
  QVNotification->notify(kMoreGamesClosedNotification);
  app().native.showAlert(QVI18n->t("QVMoreGames Title"), QVI18n->t("QV Generic Request Error Description"),
                         {QVI18n->t("QV Generic Confirm")});
}

}  // namespace

/// The networks follow in the same document, so that the timer finds them.
void MoreGamesPages::setConfiguration(const MoreGamesSettings& settings) {
  if (!settings.cache) return;
  startTimer(settings.delayCacheFor, [this] {
    for (const Chance& chance : usableNetworks()) chance.number->enableMoreGamesCache();
  });
}

void MoreGamesPages::addNetwork(const NetworkEntry& entry) {
  const auto network =
      QVNetworkLoader->prepare(entry, {.kind = AdKind::kMoreGames,
                                       .onClose = [] { QVNotification->notify(kMoreGamesClosedNotification); },
                                       .onFail = tellFailure});
  if (network) loadedNetworks[entry.name] = network;
}

std::vector<MoreGamesPages::Chance> MoreGamesPages::usableNetworks() const {
  std::vector<Chance> usable;
  for (const auto& [name, network] : loadedNetworks) {
    const auto weight =
        network->getConfigurationField(AdKind::kMoreGames, kScreen, &NetworkConfiguration::weight).value_or(0);
    if (weight > 0) usable.push_back({network, weight});
  }
  return usable;
}

void MoreGamesPages::showMoreGames() {
  if (const auto network = drawNumberFromDistribution(usableNetworks())) (*network)->showMoreGames();
}
