#include "NativeBridge.h"

#include "Application.h"
#include "Console.h"
#include "Modules.h"
#include "PlugIns.h"
#include "QVDevices.h"

NativeBridge::NativeBridge(const std::string& plugIn, const std::string& windowsPhoneModule)
    : operations(app().plugIns.find(plugIn)) {
  if (*this) return;
  if (platform->winphone && app().modules.isKnown(windowsPhoneModule)) {
    operations = app().modules.require(windowsPhoneModule);
  } else {
    app().console.print("Engine Enterprise: " + plugIn + " missing.");
  }
}

NativeBridge NativeBridge::ifThere(const std::string& plugIn) {
  return app().plugIns.has(plugIn) ? NativeBridge(plugIn) : NativeBridge();
}
