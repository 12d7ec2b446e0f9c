#include "AdsDocument.h"

#include <algorithm>

#include "Application.h"
#include "Console.h"
#include "EnumNames.h"
#include "Format.h"

namespace {

/// Where an entry says when the network has its turn, kind by kind.
struct ConfigurationKeys {
  const char* weight;
  const char* backfillPriority;
};
constexpr ConfigurationKeys kConfigurationKeys[] = {
    {"bannerWeight", "bannerBackfillPriority"},
    {"interstitialWeight", "interstitialBackfillPriority"},
    {"incentivizedInterstitialWeight", "incentivizedInterstitialBackfill"},
    {"moreGamesWeight", nullptr},
};
constexpr ConfigurationKeys keysOf(AdKind kind) { return entryFor(kind, kConfigurationKeys); }

constexpr double kUsualBackfillPriority = 1, kUsualMoreGamesWeight = 1;

/// Kinds that a document may name although nothing serves them.
constexpr const char* kSilentKinds[] = {"alert", "sound"};

void warn(const std::string& place, const std::string& field) {
  app().console.print(
      formatText("QVAds :: Warning :: Ads document: '%s' of %s is missing or of the wrong kind", field, place));
}

/// Reads the fields of one object of the document. One of the wrong kind reads as absent, and is complained of.
class Fields {
 public:
  Fields(const Value& object, std::string name) : source(object), place(std::move(name)) {}

  template <class T>
  std::optional<T> find(const char* key) {
    std::optional<T> value = source[key].as<T>();
    if (!value && !source[key].isAbsent()) complain(key);
    return value;
  }
  template <class T>
  T get(const char* key, T otherwise) {
    return find<T>(key).value_or(std::move(otherwise));
  }
  template <class T>
  std::optional<T> require(const char* key) {
    if (source[key].isAbsent()) complain(key);
    return find<T>(key);
  }
  void complain(const std::string& key) {
    warn(place, key);
    isGood = false;
  }

  bool isGood = true;

 private:
  const Value source;
  const std::string place;
};

NetworkConfiguration configurationFor(AdKind kind, Fields& fields) {
  const ConfigurationKeys keys = keysOf(kind);
  if (kind == AdKind::kMoreGames) return {.weight = fields.get(keys.weight, kUsualMoreGamesWeight)};
  const double generalWeight = fields.get("weight", 0.0);
  return {.weight = fields.get(keys.weight, generalWeight),
          .backfillPriority = fields.get(keys.backfillPriority, kUsualBackfillPriority)};
}

/// Nothing for an entry that can't be relied on.
std::optional<NetworkEntry> readNetwork(const Value& source, const std::string& place) {
  Fields fields(source, place);
  NetworkEntry entry{.name = fields.require<std::string>("name").value_or(""),
                     .enabled = fields.get("enabled", false),
                     .networkParams = fields.get("networkParams", Record())};
  for (const Value& type : fields.require<Record>("type").value_or(Record()).items()) {
    const std::string name = type.get("");
    if (const auto kind = enumNamed<AdKind>(name)) entry.configurations[*kind] = configurationFor(*kind, fields);
    if (std::ranges::find(kSilentKinds, name) != std::end(kSilentKinds)) app().console.print(name + " network");
  }
  return fields.isGood ? std::optional(entry) : std::nullopt;
}

/// A network is named, or an object that also says when it has its turn on this screen.
ScreenEntry::Network readScreenNetwork(const Value& source, Fields& screen, const std::string& place) {
  if (const auto name = source.as<std::string>()) return {.name = *name};
  const ConfigurationKeys keys = keysOf(AdKind::kInterstitial);
  Fields fields(source, place);
  ScreenEntry::Network network{
      .name = fields.require<std::string>("name").value_or(""),
      .configuration = NetworkConfiguration{.weight = fields.find<double>(keys.weight),
                                            .backfillPriority = fields.find<double>(keys.backfillPriority)}};
  screen.isGood = screen.isGood && fields.isGood;
  return network;
}

std::optional<ScreenEntry> readScreen(const Value& source, const std::string& place) {
  Fields fields(source, place);
  if (!source.isRecord()) fields.complain("itself");
  ScreenEntry entry{.prob = fields.get("prob", 1.0),
                    .initialLoadPriority = fields.find<double>("initialLoadPriority"),
                    .ignoreCutOff = fields.get("ignoreCutOff", false)};
  if (const auto networks = fields.find<Record>("networks")) {
    entry.networks.emplace();
    for (const Value& network : networks->items()) {
      entry.networks->push_back(readScreenNetwork(network, fields, "a network of " + place));
    }
  }
  return fields.isGood ? std::optional(entry) : std::nullopt;
}

void readConfigs(const Value& configs, AdsDocument& document) {
  Fields fields(configs, "configs");
  document.debug = fields.get("debug", false);
  if (const auto settings = fields.find<Record>("banner")) {
    document.banner = BannerSettings{.cyclingPeriod = Fields(*settings, "configs.banner").get("cyclingPeriod", 30.0)};
  }
  if (const auto settings = fields.find<Record>("interstitial")) {
    Fields interstitial(*settings, "configs.interstitial");
    document.interstitial = {.cutOffTimer = interstitial.get("cutOffTimer", -1.0),
                             .showAfterCalls = interstitial.get("showAfterCalls", 0.0)};
  }
  document.hasIncentivizedInterstitial = fields.find<Record>("incentivizedInterstitial").has_value();
  if (const auto settings = fields.find<Record>("moreGames")) {
    Fields moreGames(*settings, "configs.moreGames");
    document.moreGames = {.cache = moreGames.get("cache", false), .delayCacheFor = moreGames.get("delayCacheFor", 0.0)};
  }
}

}  // namespace

AdsDocument readAdsDocument(const Value& source) {
  AdsDocument document;
  Fields fields(source, "the document");
  if (const auto configs = fields.find<Record>("configs")) readConfigs(*configs, document);

  const auto networks = fields.require<Record>("networks");
  if (!networks) return document;
  document.networks.emplace();
  for (const auto& [place, network] : networks->entries()) {
    if (auto entry = readNetwork(network, "network " + place.toText())) {
      document.networks->push_back(*std::move(entry));
    }
    if (!network["type"].isRecord()) return document;
  }

  const auto types = fields.require<Record>("types");
  document.hasTypes = types.has_value();
  if (!types) return document;
  if (const auto screens = Fields(*types, "types").find<Record>("interstitials")) {
    document.interstitials.emplace();
    for (const auto& [screen, entry] : screens->entries()) {
      if (auto read = readScreen(entry, "screen " + screen.toText())) {
        document.interstitials->emplace(screen.toText(), *std::move(read));
      }
    }
  }
  return document;
}
