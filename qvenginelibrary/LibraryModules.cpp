#include "LibraryModules.h"

#include "Persistent.h"
#include "QVBuildSettingsInfo.h"
#include "QVConfigSelectorByStore.h"
#include "QVConfiguration.h"
#include "QVCredits.h"
#include "QVDB.h"
#include "QVDebug.h"
#include "QVDevices.h"
#include "QVLibrary.h"
#include "QVLoadingScreen.h"
#include "QVLogger.h"
#include "QVNotification.h"
#include "QVPausableTimer.h"
#include "QVRequire.h"
#include "QVScreenDimensions.h"
#include "QVSettings.h"
#include "QVTableToDB.h"
#include "QVTableToDisk.h"
#include "QVTableToFile.h"
#include "QVTimer.h"
#include "QVTransitionImproved.h"
#include "QVUtil.h"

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
    {"qvenginelibrary.QVBuildSettingsInfo", load<BuildSettings>},
    {"qvenginelibrary.QVConfigSelectorByStore", load<StoreSelector>},
    {"qvenginelibrary.QVCredits", load<Credits>},
    {"qvenginelibrary.QVDB", load<ObjectDatabase>},
    {"qvenginelibrary.QVDebug", load<DebugOverlay>},
    {"qvenginelibrary.QVDevices", load<Platform>},
    {"qvenginelibrary.QVLibrary", load<Library>},
    {"qvenginelibrary.QVLoadingScreen", load<LoadingScreen>},
    {"qvenginelibrary.QVLogger", load<Logger>},
    {"qvenginelibrary.QVNotification", load<NotificationCentre>},
    {"qvenginelibrary.QVPausableTimer", load<PausableTimer>},
    {"qvenginelibrary.QVRequire", load<ModuleLoader>},
    {"qvenginelibrary.QVScreenDimensions", load<ScreenDimensions>},
    {"qvenginelibrary.QVSettingsFile", load<SettingsStore>},
    {"qvenginelibrary.QVTableToDB", load<TableToDB>},
    {"qvenginelibrary.QVTableToDisk", load<TableToDisk>},
    {"qvenginelibrary.QVTableToDiskCommon", load<StorageReports>},
    {"qvenginelibrary.QVTableToFile", load<TableToFile>},
    {"qvenginelibrary.QVTimer", load<DelayedCalls>},
    {"qvenginelibrary.QVTransitionImproved", load<TweenEngine>},
    {"qvenginelibrary.QVUtil", load<Utilities>},
    {"qvenginelibrary.Trellis.Persistent", load<PersistentLayer>},
};

}  // namespace

void addLibraryModules() { app().modules.add(kModules); }
