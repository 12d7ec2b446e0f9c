#include "GameConfiguration.h"
#include "Identifiers.h"

LibraryConfiguration libraryConfiguration() {
  return {.debug = false, .appstoreID = kAppStoreIdentifier, .androidBundle = kBundleIdentifier};
}

StoreFlags storeFlags() { return {.google = true}; }

ModuleRedirections moduleRedirections() {
  return {{"widget", "qvenginelibrary.widgetLibrary.widget"},
          {"widget_momentumScrolling", "qvenginelibrary.widgetLibrary.widget_momentumScrolling"}};
}
