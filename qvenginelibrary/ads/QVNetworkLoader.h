#pragma once

#include <map>
#include <string>

#include "AdsDocument.h"
#include "Handle.h"

/// The entry of a network that shows placeholders, which no document names.
NetworkEntry placeholderEntry(const std::string& name, AdKind kind);
/// Tells whoever develops the game that an advert can't be had.
void warnOfAds(const std::string& message);

/// Finds the networks that the ads document names. "adx-1" and "adx-2" are two uses of the network "adx".
class NetworkLoader : public Counted {
 public:
  bool networkExists(const std::string& name) const;
  bool serves(const std::string& name, AdKind kind) const;
  /// The network, which is loaded if need be; nothing when that fails.
  Ref<AdNetwork> getInstance(const std::string& name);
  /// Makes a network of the document ready for one kind of adverts. Nothing when it is switched off, when it doesn't
  /// serve them, and, with a warning, when it can't be used.
  Ref<AdNetwork> prepare(const NetworkEntry& entry, const AdListener& listener);

 private:
  std::map<std::string, Ref<AdNetwork>> instances;
};

inline constexpr Handle<NetworkLoader> QVNetworkLoader{"qvenginelibrary.QVAds.QVNetworkLoader"};
