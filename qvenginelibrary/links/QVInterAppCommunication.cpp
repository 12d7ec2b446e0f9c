#include "QVInterAppCommunication.h"

#include "NativeInterface.h"
#include "QVBuildSettingsInfo.h"
#include "QVConfiguration.h"
#include "QVDataAuth.h"
#include "QVServiceHooks.h"
#include "QVURLSchemeHandler.h"

InterAppCommunication::InterAppCommunication() { QVURLSchemeHandler.load(); }

void InterAppCommunication::redirectTo(const LinkTarget& target, const Value& data, const Value& types) const {
  const std::string appName = QVBuildSettingsInfo->appName.value_or("");
  const Record payload{{"bundleId", QVBuildSettingsInfo->bundleId}, {"appName", appName}, {"data", data}};
  const Record envelope = QVDataAuth->secureData(payload, types);
  if (app().native.openUrl(QVURLSchemeHandler->buildURL(target.scheme, envelope))) return;
  QVServiceHooks->sendEventHit({.category = "QV-Cross Promotion", .action = "Will open app : " + appName});
  QVStoreRedirector->redirect(target.page);
}

void InterAppCommunication::redirectTo(const std::string& id, const Value& data, const Value& types) const {
  const auto configuration = gameConfiguration<QVInterAppCommunicationConfig>("QVInterAppCommunicationConfig");
  if (!configuration) return;
  const auto target = configuration->targets.find(id);
  if (target != configuration->targets.end()) redirectTo(target->second, data, types);
}
