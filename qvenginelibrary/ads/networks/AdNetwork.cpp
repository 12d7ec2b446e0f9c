#include "AdNetwork.h"

#include "Format.h"

std::optional<double> AdNetwork::getConfigurationField(AdKind kind, const std::string& screen,
                                                       std::optional<double> NetworkConfiguration::*field) const {
  const auto ofScreen = forScreen.find({kind, screen});
  if (ofScreen != forScreen.end() && ofScreen->second.*field) return ofScreen->second.*field;
  const auto ofKind = forKind.find(kind);
  return ofKind == forKind.end() ? std::nullopt : ofKind->second.*field;
}

std::string AdNetwork::toText() { return formatText("[network: %s @ %s]", name, Value(Ref<AdNetwork>(this)).toText()); }
