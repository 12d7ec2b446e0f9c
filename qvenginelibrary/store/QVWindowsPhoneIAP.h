#pragma once

#include "PlugInStore.h"

/// The store of Windows Phone, behind the program that the game runs in.
class WindowsPhoneStore final : public PlugInStore {
 public:
  WindowsPhoneStore() : PlugInStore("IAPWrapper", "qvenginelibrary.QVWPWrappers.IAPWrapper") {}

  /// Nothing has to be used up there, though the wrapper takes the call.
  bool consumePurchase(const std::string&) override { return false; }
};
