#pragma once

// The addresses, identifiers and keys that belong to the maker's accounts. An empty one means that there is none yet:
// nothing is asked there, and whatever needs it does without.

inline constexpr char kAppStoreIdentifier[] = "";  // the application's number in the App Store
inline constexpr char kBundleIdentifier[] = "";    // also the start of every product's identifier in the stores
inline constexpr char kEventLogKeyApple[] = "";    // of the event log, for each store that the game is sold in
inline constexpr char kEventLogKeyGoogle[] = "";
inline constexpr char kEventLogKeyAmazon[] = "";
inline constexpr char kAttributionKey[] = "";      // of the service that finds out which advert brought a player
inline constexpr char kSharedKey[] = "";           // signs what the maker's apps tell each other; the same in all
inline constexpr char kSocialNetworkAppId[] = "";  // the application on the social network
inline constexpr char kSocialNetworkGraph[] = "";  // where its long answers go on, with scheme
inline constexpr char kMakersPageId[] = "";        // the maker's page there, by its number
inline constexpr char kMakersPage[] = "";          // and by its address
inline constexpr char kMicroblog[] = "";           // the microblogging service, with scheme
inline constexpr char kMakerWebSite[] = "";        // with scheme, without a slash at the end
inline constexpr char kMoreGamesPage[] = "";
inline constexpr char kTermsOfServiceHost[] = "";  // of the maker's legal pages, without scheme
inline constexpr char kPrivacyPolicyHost[] = "";
inline constexpr char kAdServer[] = "";         // where the documents about the adverts lie, as the maker's web site
inline constexpr char kSmaatoPublisher[] = "";  // the maker's number at that advertising network

// The web pages of the stores, which are the same for every game.
inline constexpr char kAppStoreHost[] = "apps.apple.com";
inline constexpr char kPlayStoreHost[] = "play.google.com";
inline constexpr char kAmazonHost[] = "www.amazon.com";
