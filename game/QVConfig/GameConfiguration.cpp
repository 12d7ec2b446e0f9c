#include "GameConfiguration.h"

#include "Constants.h"
#include "GameLevels.h"
#include "Identifiers.h"

namespace {
constexpr char kNameInAddresses[] = "zizivud-wendrel";
}

LibraryConfiguration libraryConfiguration() {
  return {.debug = false, .appstoreID = kAppStoreIdentifier, .androidBundle = kBundleIdentifier};
}

StoreFlags storeFlags() {
  const std::string& store = app().facts.store;
  return {.apple = store == "apple",
          .google = store == "google" || store.empty(),
          .amazon = store == "amazon",
          .microsoft = store == "microsoft"};
}

ModuleRedirections moduleRedirections() {
  return {{"widget", "qvenginelibrary.widgetLibrary.widget"},
          {"widget_momentumScrolling", "qvenginelibrary.widgetLibrary.widget_momentumScrolling"}};
}

// --- what a new player starts with, and what there is to buy --------------------------------------------------------

QVCreditsConfig initialCredits() {
  return {.initialCredits = {{kCreditNoAds, 0}, {kCreditCoins, 1000}, {kCreditGifts, 5}}};
}

QVSettingsConfig initialSettings() {
  return {.defaults = {{"firstPlay", true},
                       {"playCount", 0},
                       {kCurrentGameMode, kGameModeNormal},
                       {kFacebookCoinPackKey, false},
                       {kLastLevelReached, 1}}};
}

QVVersionConfig dataVersion() { return {.version = 1}; }

QVHighScoresManagerConfig highScores() {
  QVHighScoresManagerConfig config;
  config.categories[kHighScoreCategoryClassic] = {.leaderboard = {{.id = kLeaderboardClassicHighScores}}};
  for (const LevelRecord& level : *GameLevels) config.categories[level.highScoreCategory] = {};
  return config;
}

QVProductsConfig products() {
  const std::string bundle = kBundleIdentifier;
  return {.products = {
              {.name = kProductRemoveAds, .productId = bundle + ".removeads", .purchaseCredits = {{kCreditNoAds, 100}}},
              {.name = kProductCoinsPack1,
               .productId = bundle + ".coinpack1",
               .consumable = true,
               .purchaseCredits = {{kCreditCoins, 5000}}},
              {.name = kProductCoinsPack2,
               .productId = bundle + ".coinpack2",
               .consumable = true,
               .purchaseCredits = {{kCreditCoins, 15000}}},
              {.name = kProductCoinsPack3,
               .productId = bundle + ".coinpack3",
               .consumable = true,
               .purchaseCredits = {{kCreditCoins, 35000}}},
              {.name = kProductCoinsPack4,
               .productId = bundle + ".coinpack4",
               .consumable = true,
               .purchaseCredits = {{kCreditCoins, 80000}}},
              {.name = kProductFacebookCoinsPack, .consumable = true, .purchaseCredits = {{kCreditCoins, 100}}},
              {.name = kProductHeartsPack1,
               .consumable = true,
               .purchaseCredits = {{kCreditGifts, 1}},
               .chargeCredits = {{{kCreditCoins, 300}}}},
          }};
}

// --- what leads beyond the game -------------------------------------------------------------------------------------

QVAnalyticsConfig eventLog() {
  return {.flurry = {{Store::kApple, kEventLogKeyApple},
                     {Store::kGoogle, kEventLogKeyGoogle},
                     {Store::kAmazon, kEventLogKeyAmazon}}};
}

QVAppTrackerConfig attribution() { return {.developerKey = kAttributionKey}; }

QVDataAuthConfig signing() { return {.sharedKey = kSharedKey}; }

QVFBConfig socialNetwork() {
  const std::string site = kMakerWebSite;
  return {.appId = kSocialNetworkAppId,
          .graphAddress = kSocialNetworkGraph,
          .makersPageId = kMakersPageId,
          .makersPage = kMakersPage,
          .shareInfo = {.name = kGameName,
                        .caption = "Free Game for %{device_name}",
                        .link = site.empty() ? site : site + "/app/" + kNameInAddresses + "/",
                        .description = std::string("I am playing ") + kGameName +
                                       "! Come and give it a try! Available for FREE on %{store_name}."}};
}

QVShareConfig sharing() { return {.homePage = kMakerWebSite, .microblog = kMicroblog}; }

QVMoreGamesConfig moreGames() {
  const std::string page = kMoreGamesPage;
  return {.url = page.empty() ? page : page + "?from=" + kNameInAddresses,
          .appStoreHost = kAppStoreHost,
          .playStoreHost = kPlayStoreHost};
}

QVStoreRedirectorConfig storePages() { return {.amazonHost = kAmazonHost}; }

QVLegalLinksConfig legalLinks() {
  return {.termsOfServiceHost = kTermsOfServiceHost, .privacyPolicyHost = kPrivacyPolicyHost};
}

QVAdsConfig adverts() {
  const std::string server = kAdServer;
  QVAdsConfig config{.removeAdsProductName = kProductRemoveAds,
                     .noAdsCredit = kCreditNoAds,
                     .smaatoPublisher = kSmaatoPublisher,
                     .homePage = kMakerWebSite};
  if (server.empty()) return config;
  config.documents = {{Store::kApple, server + "/ads/vavuvoravivori-ads-ios.json"},
                      {Store::kGoogle, server + "/ads/vavuvoravivori-ads-and.json"},
                      {Store::kAmazon, server + "/ads/vavuvoravivori-ads-amz.json"}};
  return config;
}

QVRatingConfig ratingPrompt() {
  const std::string game = kGameName;
  return {.title = "Rate " + game,
          .message = "If you enjoy playing " + game + " please support us by taking a minute to rate it. Thanks!",
          .rateButton = "Lets do it!",
          .rateLaterButton = "Not now.",
          .rateCancelButton = "No, thanks.",
          .customEvents = {{"levelWin", {16, 24, 25, 33}}}};
}

// --- what calls the player back -------------------------------------------------------------------------------------

QVLocalNotificationsConfig localNotifications() {
  return {.descriptions = {
              {kBasicLocalNotification,
               {.alert = std::string("Come and play ") + kGameName + "!", .badge = 0, .sound = "default"}},
              {"GiftsLocalNotification",
               {.alert = "Pew!! You now have 5 lives. Come and play!", .badge = 0, .sound = "default"}},
          }};
}
