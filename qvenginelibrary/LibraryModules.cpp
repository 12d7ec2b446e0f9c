#include "LibraryModules.h"

#include "MomentumScrolling.h"
#include "Persistent.h"
#include "PlugInStore.h"
#include "QVActivityIndicator.h"
#include "QVAmazonIAP.h"
#include "QVAnalytics.h"
#include "QVAudio.h"
#include "QVBackKeyListeners.h"
#include "QVBuildSettingsInfo.h"
#include "QVConfigSelectorByStore.h"
#include "QVConfiguration.h"
#include "QVCredits.h"
#include "QVDB.h"
#include "QVDebug.h"
#include "QVDevices.h"
#include "QVDummyStore.h"
#include "QVGoogleAnalytics.h"
#include "QVGoogleIAPv3.h"
#include "QVHighScoresManager.h"
#include "QVI18n.h"
#include "QVLibrary.h"
#include "QVLoadingScreen.h"
#include "QVLocalNotifications.h"
#include "QVLogger.h"
#include "QVNativeInfo.h"
#include "QVNativeLocalNotifications.h"
#include "QVNotification.h"
#include "QVParticles.h"
#include "QVPausableTimer.h"
#include "QVProducts.h"
#include "QVProductsDB.h"
#include "QVRequire.h"
#include "QVScreenDimensions.h"
#include "QVServiceHooks.h"
#include "QVSettings.h"
#include "QVShop.h"
#include "QVShopTransaction.h"
#include "QVStyle.h"
#include "QVTableToDB.h"
#include "QVTableToDisk.h"
#include "QVTableToFile.h"
#include "QVTagsManager.h"
#include "QVText.h"
#include "QVTimer.h"
#include "QVTransitionImproved.h"
#include "QVUtil.h"
#include "QVVersion.h"
#include "QVVersionChecker.h"
#include "QVWindowsPhoneIAP.h"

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

// Every module of the library that is found by name. The first three stand until the game puts its own in their place.
constexpr ModuleEntry kModules[] = {
    {"configQV", load<LibraryConfiguration>},
    {"QVStore", load<StoreFlags>},
    {"QVRequireConfig", load<ModuleRedirections>},
    {"qvenginelibrary.QVActivityIndicator", load<ActivityIndicator>},
    {"qvenginelibrary.QVAnalytics", load<Analytics>},
    {"qvenginelibrary.QVAudio", load<SoundManager>},
    {"qvenginelibrary.QVBackKeyListeners", load<BackKeyListeners>},
    {"qvenginelibrary.QVBuildSettingsInfo", load<BuildSettings>},
    {"qvenginelibrary.QVConfigSelectorByStore", load<StoreSelector>},
    {"qvenginelibrary.QVCredits", load<Credits>},
    {"qvenginelibrary.QVDB", load<ObjectDatabase>},
    {"qvenginelibrary.QVDebug", load<DebugOverlay>},
    {"qvenginelibrary.QVDevices", load<Platform>},
    {"qvenginelibrary.QVHighScoresManager", load<HighScoresManager>},
    {"qvenginelibrary.QVI18n", load<Localisation>},
    {"qvenginelibrary.QVLibrary", load<Library>},
    {"qvenginelibrary.QVLoadingScreen", load<LoadingScreen>},
    {"qvenginelibrary.QVLocalNotifications", load<LocalNotifications>},
    {"qvenginelibrary.QVLogger", load<Logger>},
    {"qvenginelibrary.QVNatives.QVAmazonIAP", load<AmazonStore>},
    {"qvenginelibrary.QVNatives.QVAppleIAP", load<AppleStore>},
    {"qvenginelibrary.QVNatives.QVGoogleAnalytics", load<GoogleAnalytics>},
    {"qvenginelibrary.QVNatives.QVNativeInfo", load<NativeInfo>},
    {"qvenginelibrary.QVNatives.QVNativeLocalNotifications", load<NativeLocalNotifications>},
    {"qvenginelibrary.QVNatives.QVWindowsPhoneIAP", load<WindowsPhoneStore>},
    {"qvenginelibrary.QVNotification", load<NotificationCentre>},
    {"qvenginelibrary.QVParticles", load<ParticleEngine>},
    {"qvenginelibrary.QVPausableTimer", load<PausableTimer>},
    {"qvenginelibrary.QVPluginWrappers.QVDummyStore", load<DummyStore>},
    {"qvenginelibrary.QVPluginWrappers.QVGoogleIAPv3", load<GoogleStore>},
    {"qvenginelibrary.QVProducts", load<ConfiguredProducts>},
    {"qvenginelibrary.QVProductsDB", load<DatabaseProducts>},
    {"qvenginelibrary.QVRequire", load<ModuleLoader>},
    {"qvenginelibrary.QVScreenDimensions", load<ScreenDimensions>},
    {"qvenginelibrary.QVServiceHooks", load<ServiceHooks>},
    {"qvenginelibrary.QVSettingsFile", load<SettingsStore>},
    {"qvenginelibrary.QVShop", load<Shop>},
    {"qvenginelibrary.QVShopTransaction", load<StoreTransactions>},
    {"qvenginelibrary.QVStyle", load<StyleFactory>},
    {"qvenginelibrary.QVTableToDB", load<TableToDB>},
    {"qvenginelibrary.QVTableToDisk", load<TableToDisk>},
    {"qvenginelibrary.QVTableToFile", load<TableToFile>},
    {"qvenginelibrary.QVTagsManager", load<TagsManager>},
    {"qvenginelibrary.QVText", load<TextMaker>},
    {"qvenginelibrary.QVTimer", load<DelayedCalls>},
    {"qvenginelibrary.QVTransitionImproved", load<TweenEngine>},
    {"qvenginelibrary.QVUtil", load<Utilities>},
    {"qvenginelibrary.QVVersion", load<DataVersion>},
    {"qvenginelibrary.QVVersionChecker", load<VersionChecker>},
    {"qvenginelibrary.Trellis.Persistent", load<PersistentLayer>},
    {"qvenginelibrary.widgetLibrary.widget_momentumScrolling", load<ScrollSettings>},
};

}  // namespace

void addLibraryModules() { app().modules.add(kModules); }
