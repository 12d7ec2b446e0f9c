#include "LibraryModules.h"

#include "AdWrappers.h"
#include "BannerNetworks.h"
#include "DummyNetworks.h"
#include "HostServices.h"
#include "IAPWrapper.h"
#include "Leadbolt.h"
#include "LocationNetworks.h"
#include "MomentumScrolling.h"
#include "Persistent.h"
#include "PlugInStore.h"
#include "QVAchievementsReporter.h"
#include "QVActivityIndicator.h"
#include "QVAds.h"
#include "QVAdsMoreGames.h"
#include "QVAdsOverlay.h"
#include "QVAlert.h"
#include "QVAmazonIAP.h"
#include "QVAnalytics-v1.h"
#include "QVAnalytics.h"
#include "QVAppTracker.h"
#include "QVAudio.h"
#include "QVBackKeyListeners.h"
#include "QVBanner.h"
#include "QVBitmapText.h"
#include "QVBuildSettingsInfo.h"
#include "QVButton.h"
#include "QVChildMode.h"
#include "QVConfigSelectorByStore.h"
#include "QVConfiguration.h"
#include "QVContentBlockedVersion.h"
#include "QVContentFeedback.h"
#include "QVContentFeedbackStylesheet.h"
#include "QVContentParentalGate.h"
#include "QVContentRating.h"
#include "QVContentScreening.h"
#include "QVContentStack.h"
#include "QVContentYearPicker.h"
#include "QVCredits.h"
#include "QVDB.h"
#include "QVDameReader.h"
#include "QVDataAuth.h"
#include "QVDebug.h"
#include "QVDevices.h"
#include "QVDummyStore.h"
#include "QVFB-v1.h"
#include "QVFB-v2.h"
#include "QVFB.h"
#include "QVFBInstall.h"
#include "QVFeedbackDialogue.h"
#include "QVGAWrapper.h"
#include "QVGTM.h"
#include "QVGameNetwork.h"
#include "QVGoogleAnalytics.h"
#include "QVGoogleIAPv3.h"
#include "QVGooglePlus.h"
#include "QVHighScoresManager.h"
#include "QVI18n.h"
#include "QVIncentivizedInterstitial.h"
#include "QVInterAppCommunication.h"
#include "QVInteractionCommonActions.h"
#include "QVInteractionGTMParser.h"
#include "QVInternet.h"
#include "QVInterstitial.h"
#include "QVInterstitialHTML.h"
#include "QVLegalLinks.h"
#include "QVLibrary.h"
#include "QVLoadingScreen.h"
#include "QVLocalNotifications.h"
#include "QVLogger.h"
#include "QVMail.h"
#include "QVMoreGames.h"
#include "QVNativeInfo.h"
#include "QVNativeLocalNotifications.h"
#include "QVNetworkLoader.h"
#include "QVNotification.h"
#include "QVParticleLoader.h"
#include "QVParticles.h"
#include "QVPausableTimer.h"
#include "QVPopUp.h"
#include "QVProducts.h"
#include "QVProductsDB-v1.h"
#include "QVProductsDB.h"
#include "QVPromo.h"
#include "QVPush.h"
#include "QVRate.h"
#include "QVRateDialogue.h"
#include "QVRating.h"
#include "QVRegister.h"
#include "QVRequire.h"
#include "QVScreenDimensions.h"
#include "QVScrollList.h"
#include "QVServiceHooks.h"
#include "QVSettings.h"
#include "QVShare.h"
#include "QVShop.h"
#include "QVShopTransaction.h"
#include "QVStoreRedirector.h"
#include "QVStyle-v1.h"
#include "QVStyle.h"
#include "QVSwipe.h"
#include "QVTableToDB.h"
#include "QVTableToDisk.h"
#include "QVTableToFile.h"
#include "QVTagsManager.h"
#include "QVText.h"
#include "QVTextFieldInputHighlightPopup.h"
#include "QVTimer.h"
#include "QVTransition-v1.h"
#include "QVTransitionImproved.h"
#include "QVTrialsManager-v1.h"
#include "QVTwitter-v1.h"
#include "QVTwitter.h"
#include "QVUI.h"
#include "QVURLSchemeHandler.h"
#include "QVUtil.h"
#include "QVVersion.h"
#include "QVVersionChecker.h"
#include "QVVibrate.h"
#include "QVWindowsPhoneIAP.h"
#include "Twitter-v1.h"
#include "VideoNetworks.h"
#include "WPDisplayWrapper.h"
#include "WPHtmlInterstitial.h"

namespace {

/// Loads a module whose value is a new object of the class.
template <class T>
Value load() {
  if constexpr (std::derived_from<T, Counted>) {
    return make<T>();
  } else {
    return Value(make<Boxed<T>>(T()));
  }
}

/// One of the networks that differ in a table only.
template <const BannerNetworkTraits& kTraits>
Value loadNetwork() {
  return make<BannerNetwork>(kTraits);
}

Value loadAdverts() {
  const auto adverts = make<Adverts>();
  adverts->init();
  return adverts;
}

/// Games for the Microsoft store speak to another client.
Value loadTracker() {
  return QVStore->microsoft ? app().modules.require("qvenginelibrary.QVWPWrappers.QVGAWrapper")
                            : Value(make<GoogleAnalytics>());
}

// Every module of the library that is found by name. The first three stand until the game puts its own in their place.
constexpr ModuleEntry kModules[] = {
    {"configQV", load<LibraryConfiguration>},
    {"QVStore", load<StoreFlags>},
    {"QVRequireConfig", load<ModuleRedirections>},
    {"qvenginelibrary.QVAchievementsReporter", load<AchievementsReporter>},
    {"qvenginelibrary.QVActivityIndicator", load<ActivityIndicator>},
    {"qvenginelibrary.QVAds", loadAdverts},
    {"qvenginelibrary.QVAds.QVAdsMoreGames", load<MoreGamesPages>},
    {"qvenginelibrary.QVAds.QVAdsOverlay", load<AdsOverlay>},
    {"qvenginelibrary.QVAds.QVBanner", load<Banners>},
    {"qvenginelibrary.QVAds.QVDummyBanner", load<DummyBanner>},
    {"qvenginelibrary.QVAds.QVDummyIncentivizedInterstitial", load<DummyIncentivizedInterstitial>},
    {"qvenginelibrary.QVAds.QVIncentivizedInterstitial", load<IncentivizedInterstitials>},
    {"qvenginelibrary.QVAds.QVInterstitial", load<Interstitials>},
    {"qvenginelibrary.QVAds.QVInterstitial.QVDummyInterstitial", load<DummyInterstitial>},
    {"qvenginelibrary.QVAds.QVInterstitialHTML", load<InterstitialHTML>},
    {"qvenginelibrary.QVAds.QVNetworkLoader", load<NetworkLoader>},
    {"qvenginelibrary.QVAlert", load<LimitedAlerts>},
    {"qvenginelibrary.QVAnalytics", load<Analytics>},
    {"qvenginelibrary.QVAudio", load<SoundManager>},
    {"qvenginelibrary.QVBackKeyListeners", load<BackKeyListeners>},
    {"qvenginelibrary.QVBitmapText", load<BitmapTexts>},
    {"qvenginelibrary.QVBuildSettingsInfo", load<BuildSettings>},
    {"qvenginelibrary.QVChildMode", load<ChildMode>},
    {"qvenginelibrary.QVConfigSelectorByStore", load<StoreSelector>},
    {"qvenginelibrary.QVContents.QVContentBlockedVersion.QVContentBlockedVersion",
     loadContent<QVContentBlockedVersion>},
    {"qvenginelibrary.QVContents.QVContentFeedback.QVContentFeedback",
     [] { return Value(ContentModule{newFeedbackContent}); }},
    {"qvenginelibrary.QVContents.QVContentFeedback.QVContentFeedbackStylesheet",
     [] { return Value(feedbackStylesheet()); }},
    {"qvenginelibrary.QVContents.QVContentLoading.QVContentLoading", loadContent<QVContentLoading>},
    {"qvenginelibrary.QVContents.QVContentParentalGate.QVContentParentalGate", loadContent<QVContentParentalGate>},
    {"qvenginelibrary.QVContents.QVContentParentalGate.QVContentParentalGateStylesheet",
     [] { return Value(parentalGateStylesheet()); }},
    {"qvenginelibrary.QVContents.QVContentRating.QVContentRating", loadContent<QVContentRating>},
    {"qvenginelibrary.QVContents.QVContentRating.QVContentRatingTexts", load<RatingTexts>},
    {"qvenginelibrary.QVContents.QVContentScreening.QVContentScreening", loadContent<QVContentScreening>},
    {"qvenginelibrary.QVContents.QVContentYearPicker.QVContentYearPicker", loadContent<QVContentYearPicker>},
    {"qvenginelibrary.QVContents.QVContentYearPicker.QVContentYearPickerStylesheet",
     [] { return Value(yearPickerStylesheet()); }},
    {"qvenginelibrary.QVCredits", load<Credits>},
    {"qvenginelibrary.QVDameReader", load<DameReader>},
    {"qvenginelibrary.QVDataAuth", load<DataAuth>},
    {"qvenginelibrary.QVDB", load<ObjectDatabase>},
    {"qvenginelibrary.QVDebug", load<DebugOverlay>},
    {"qvenginelibrary.QVDevices", load<Platform>},
    {"qvenginelibrary.QVFB", [] { return Value(newSocialNetwork()); }},
    {"qvenginelibrary.QVFeedbackDialogue", load<FeedbackAction>},
    {"qvenginelibrary.QVGameNetwork", load<GameNetwork>},
    {"qvenginelibrary.QVHighScoresManager", load<HighScoresManager>},
    {"qvenginelibrary.QVI18n", load<Localisation>},
    {"qvenginelibrary.QVInteraction.QVInteractionCommonActions", load<CommonInteractionActions>},
    {"qvenginelibrary.QVInteraction.QVInteractionGTMParser", load<InteractionParser>},
    {"qvenginelibrary.QVInteraction.QVInteractionManager", load<InteractionManager>},
    {"qvenginelibrary.QVInterAppCommunication", load<InterAppCommunication>},
    {"qvenginelibrary.QVInternet", load<Connectivity>},
    {"qvenginelibrary.QVLegalLinks", load<LegalLinks>},
    {"qvenginelibrary.QVLibrary", load<Library>},
    {"qvenginelibrary.QVLoadingScreen", load<LoadingScreen>},
    {"qvenginelibrary.QVLocalNotifications", load<LocalNotifications>},
    {"qvenginelibrary.QVLogger", load<Logger>},
    {"qvenginelibrary.QVMail", load<Mail>},
    {"qvenginelibrary.QVMailDialogue", load<MailDialogue>},
    {"qvenginelibrary.QVMoreGames", load<MoreGames>},
    {"qvenginelibrary.QVNatives.QVAdcolony", load<Adcolony>},
    {"qvenginelibrary.QVNatives.QVAdX", load<AdXNetworks>},
    {"qvenginelibrary.QVNatives.QVAmazonAds", loadNetwork<kAmazonAds>},
    {"qvenginelibrary.QVNatives.QVAmazonIAP", load<AmazonStore>},
    {"qvenginelibrary.QVNatives.QVAppleIAP", load<AppleStore>},
    {"qvenginelibrary.QVNatives.QVAppLovin", load<AppLovin>},
    {"qvenginelibrary.QVNatives.QVAppTracker", load<PurchaseTracker>},
    {"qvenginelibrary.QVNatives.QVChartboost", load<Chartboost>},
    {"qvenginelibrary.QVNatives.QVFBInstall", load<SocialInstall>},
    {"qvenginelibrary.QVNatives.QVGoogleAnalytics", loadTracker},
    {"qvenginelibrary.QVNatives.QVGooglePlus", load<PlusOneButton>},
    {"qvenginelibrary.QVNatives.QVGTM", load<PlugInTags>},
    {"qvenginelibrary.QVNatives.QVInMobi", loadNetwork<kInMobi>},
    {"qvenginelibrary.QVNatives.QVMMedia", loadNetwork<kMMedia>},
    {"qvenginelibrary.QVNatives.QVMobileCore", loadNetwork<kMobileCore>},
    {"qvenginelibrary.QVNatives.QVMoPub", loadNetwork<kMoPub>},
    {"qvenginelibrary.QVNatives.QVNativeInfo", load<NativeInfo>},
    {"qvenginelibrary.QVNatives.QVNativeLocalNotifications", load<NativeLocalNotifications>},
    {"qvenginelibrary.QVNatives.QVPlayhaven", load<Playhaven>},
    {"qvenginelibrary.QVNatives.QVSmaato", loadNetwork<kSmaato>},
    {"qvenginelibrary.QVNatives.QVStartApp", loadNetwork<kStartApp>},
    {"qvenginelibrary.QVNatives.QVVmax", loadNetwork<kVmax>},
    {"qvenginelibrary.QVNatives.QVVungle", load<Vungle>},
    {"qvenginelibrary.QVNatives.QVWindowsPhoneIAP", load<WindowsPhoneStore>},
    {"qvenginelibrary.QVNotification", load<NotificationCentre>},
    {"qvenginelibrary.QVParticleLoader", load<ParticleLoader>},
    {"qvenginelibrary.QVParticles", load<ParticleEngine>},
    {"qvenginelibrary.QVPausableTimer", load<PausableTimer>},
    {"qvenginelibrary.QVPluginWrappers.QVDummyStore", load<DummyStore>},
    {"qvenginelibrary.QVPluginWrappers.QVGoogleIAPv3", load<GoogleStore>},
    {"qvenginelibrary.QVPluginWrappers.QVLeadbolt", load<Leadbolt>},
    {"qvenginelibrary.QVPopUp", load<PopUps>},
    {"qvenginelibrary.QVProducts", load<ConfiguredProducts>},
    {"qvenginelibrary.QVProductsDB", load<DatabaseProducts>},
    {"qvenginelibrary.QVPromo", load<Promotions>},
    {"qvenginelibrary.QVPush", load<PushMessages>},
    {"qvenginelibrary.QVRate", load<Rate>},
    {"qvenginelibrary.QVRateAction", load<Rate>},
    {"qvenginelibrary.QVRateDialogue", load<RateDialogue>},
    {"qvenginelibrary.QVRating", load<RatingPrompt>},
    {"qvenginelibrary.QVRegister", load<InstallRegistration>},
    {"qvenginelibrary.QVRequire", load<ModuleLoader>},
    {"qvenginelibrary.QVScreenDimensions", load<ScreenDimensions>},
    {"qvenginelibrary.QVScrollList", load<ScrollLists>},
    {"qvenginelibrary.QVServiceHooks", load<ServiceHooks>},
    {"qvenginelibrary.QVSettingsFile", load<SettingsStore>},
    {"qvenginelibrary.QVShare", load<Sharing>},
    {"qvenginelibrary.QVShop", load<Shop>},
    {"qvenginelibrary.QVShopTransaction", load<StoreTransactions>},
    {"qvenginelibrary.QVStoreRedirector", load<StoreRedirector>},
    {"qvenginelibrary.QVStyle", load<StyleFactory>},
    {"qvenginelibrary.QVSwipe", load<SwipeDetectors>},
    {"qvenginelibrary.QVTableToDB", load<TableToDB>},
    {"qvenginelibrary.QVTableToDisk", load<TableToDisk>},
    {"qvenginelibrary.QVTableToFile", load<TableToFile>},
    {"qvenginelibrary.QVTagsManager", load<TagsManager>},
    {"qvenginelibrary.QVText", load<TextMaker>},
    {"qvenginelibrary.QVTextField.QVTextFieldInputHighlightPopup", loadContent<QVTextFieldInputHighlightPopup>},
    {"qvenginelibrary.QVTimer", load<DelayedCalls>},
    {"qvenginelibrary.QVTransitionImproved", load<TweenEngine>},
    {"qvenginelibrary.QVTwitter", load<Microblog>},
    {"qvenginelibrary.QVUI", load<PlainConstructors>},
    {"qvenginelibrary.QVURLSchemeHandler", load<URLSchemeHandler>},
    {"qvenginelibrary.QVUtil", load<Utilities>},
    {"qvenginelibrary.QVVersion", load<DataVersion>},
    {"qvenginelibrary.QVVersionChecker", load<VersionChecker>},
    {"qvenginelibrary.QVVibrate", load<Vibration>},
    {"qvenginelibrary.QVWidget.Core.QVButton", load<ButtonSettings>},
    {"qvenginelibrary.QVWPWrappers.AdxFactoryWrapper", newAdxFactoryWrapper},
    {"qvenginelibrary.QVWPWrappers.IAPWrapper", newIAPWrapper},
    {"qvenginelibrary.QVWPWrappers.InMobiWrapper", newInMobiWrapper},
    {"qvenginelibrary.QVWPWrappers.QVGAWrapper", load<HostTracker>},
    {"qvenginelibrary.QVWPWrappers.RateWrapper", newRateWrapper},
    {"qvenginelibrary.QVWPWrappers.SmaatoWrapper", newSmaatoWrapper},
    {"qvenginelibrary.QVWPWrappers.SystemInfoWrapper", newSystemInfoWrapper},
    {"qvenginelibrary.QVWPWrappers.VmaxWrapper", newVmaxWrapper},
    {"qvenginelibrary.QVWPWrappers.WPDisplayWrapper", load<HostDisplay>},
    {"qvenginelibrary.QVWPWrappers.WPFacebookWrapper", newWPFacebookWrapper},
    {"qvenginelibrary.QVWPWrappers.WPHtmlInterstitial", load<HtmlInterstitials>},
    {"qvenginelibrary.QVWPWrappers.WPLocalNotifications", newWPLocalNotifications},
    {"qvenginelibrary.QVWPWrappers.WPShareWrapper", newWPShareWrapper},
    {"qvenginelibrary.Trellis.Persistent", load<PersistentLayer>},
    {"qvenginelibrary.widgetLibrary.widget_momentumScrolling", load<ScrollSettings>},
    {"qvenginelibrary.old.ExternalLibraries.Twitter-v1", load<TwitterProtocolV1>},
    {"qvenginelibrary.old.QVAnalytics-v1", load<AnalyticsV1>},
    {"qvenginelibrary.old.QVFB-v1", load<SocialNetworkV1>},
    {"qvenginelibrary.old.QVFB-v2", load<SocialNetworkV2>},
    {"qvenginelibrary.old.QVProductsDB-v1", load<ProductsV1>},
    {"qvenginelibrary.old.QVStyle-v1", load<StyleFactoryV1>},
    {"qvenginelibrary.old.QVTransition-v1", load<TransitionsV1>},
    {"qvenginelibrary.old.QVTrialsManager-v1", load<TrialsManagerV1>},
    {"qvenginelibrary.old.QVTwitter-v1", load<MicroblogV1>},
};

}  // namespace

void addLibraryModules() { app().modules.add(kModules); }
