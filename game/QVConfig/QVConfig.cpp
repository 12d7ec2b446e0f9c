#include "GameConfiguration.h"
#include "Identifiers.h"

LibraryConfiguration libraryConfiguration() {
  return {.debug = false, .appstoreID = kAppStoreIdentifier, .androidBundle = kBundleIdentifier};
}

StoreFlags storeFlags() {
  const std::string& played = app().facts.store;
  return {.apple = played == "apple",
          .google = played == "google" || played.empty(),
          .amazon = played == "amazon",
          .microsoft = played == "microsoft"};
}

ModuleRedirections moduleRedirections() {
  return {{"widget", "qvenginelibrary.widgetLibrary.widget"},
          {"widget_momentumScrolling", "qvenginelibrary.widgetLibrary.widget_momentumScrolling"}};
}
