#pragma once

#include <optional>
#include <string>

/// What is known of the machine that the program runs on. Whatever is absent is unknown.
/// The desktop's platform name is none of the names that phones and tablets give.
struct SystemFacts {
  std::string platformName{};             ///< "iPhone OS", "Android", "WinPhone", ... or the desktop's own
  std::string model{};                    ///< "iPhone", "iPad", "Kindle Fire", ...
  std::string environment = "simulator";  ///< or "device"
  std::string architecture{};             ///< "iPhone5,2", or the processor
  std::string systemVersion{};
  std::string language = "en";
  std::string locale = "en_US";
  std::optional<double> displayWidthInches{}, displayHeightInches{};
  std::optional<double> displayDensity{};
  std::string store{};  ///< "apple", "google", "amazon" or "microsoft"; empty is the program's choice
  std::string deviceIdentifier{};
  std::string advertisingIdentifier{};
  std::optional<double> windowWidth{}, windowHeight{};  ///< in pixels; absent opens the shape of the content area

  /// The machine this runs on.
  static SystemFacts ofThisMachine();
  /// Those of "iphone", "ipad", "android", "android-tablet", "amazon" or "windowsphone".
  static std::optional<SystemFacts> ofMachine(const std::string& name);
};
