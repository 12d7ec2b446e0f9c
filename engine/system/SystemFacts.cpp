/*
 * Supplies the facts about a machine from one of two sources: the system it really runs on, asked
 * through uname() and SDL, or a fixed table of machines to imitate. The two are never mixed:
 * ofMachine() copies a table entry whole and asks the system nothing. In both, a field that isn't
 * set keeps the default from the struct, such as "en" for the language.
 */
#include "SystemFacts.h"

#include <SDL.h>
#include <sys/utsname.h>

#include <algorithm>
#include <memory>

namespace {

// `name` is the key that ofMachine() looks for, and `facts` is what it returns.
struct KnownMachine {
  const char* name;
  SystemFacts facts;
};

/// The windows have the shape of the machines' screens and fit on a desktop. The density goes with the window, so that
/// what is measured in it takes as much of the screen as on the machine.
const KnownMachine kKnownMachines[] = {
    {"iphone",
     {.platformName = "iPhone OS",
      .model = "iPhone",
      .environment = "device",
      .architecture = "iPhone6,1",
      .systemVersion = "9.3",
      .windowWidth = 480,
      .windowHeight = 852}},
    {"ipad",
     {.platformName = "iPhone OS",
      .model = "iPad",
      .environment = "device",
      .architecture = "iPad4,1",
      .systemVersion = "9.3",
      .windowWidth = 672,
      .windowHeight = 896}},
    {"android",
     {.platformName = "Android",
      .model = "Phone",
      .environment = "device",
      .architecture = "ARMv7",
      .systemVersion = "6.0.1",
      .displayWidthInches = 2.45,
      .displayHeightInches = 4.36,
      .displayDensity = 213,
      .windowWidth = 504,
      .windowHeight = 896}},
    {"android-tablet",
     {.platformName = "Android",
      .model = "Tablet",
      .environment = "device",
      .architecture = "ARMv7",
      .systemVersion = "6.0.1",
      .displayWidthInches = 5.3,
      .displayHeightInches = 8.48,
      .displayDensity = 106,
      .windowWidth = 560,
      .windowHeight = 896}},
    {"amazon",
     {.platformName = "Android",
      .model = "Kindle Fire",
      .environment = "device",
      .architecture = "ARMv7",
      .systemVersion = "4.0.3",
      .displayWidthInches = 3.55,
      .displayHeightInches = 6.06,
      .displayDensity = 148,
      .windowWidth = 525,
      .windowHeight = 896}},
    {"windowsphone",
     {.platformName = "WinPhone",
      .model = "Windows Phone",
      .environment = "device",
      .architecture = "ARM",
      .systemVersion = "8.1",
      .windowWidth = 528,
      .windowHeight = 880}},
};

}  // namespace

// Each question may go unanswered without spoiling the rest. If uname() fails, architecture and
// version stay empty; without a preferred language, "en" and "en_US" remain.
SystemFacts SystemFacts::ofThisMachine() {
  SystemFacts facts{.platformName = "Desktop", .model = "Desktop"};
  utsname system{};
  if (uname(&system) == 0) {
    facts.architecture = system.machine;
    facts.systemVersion = system.release;
  }
  // SDL returns the list as a single allocation, so one SDL_free() releases it with its strings.
  // The most preferred locale comes first, and only that one is read.
  const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> preferred(SDL_GetPreferredLocales(), SDL_free);
  if (preferred && preferred->language) {
    facts.language = facts.locale = preferred->language;
    // The country is optional: "de" with "AT" gives the locale "de_AT", and "de" alone stays "de",
    // replacing the default country too.
    if (preferred->country) facts.locale += std::string("_") + preferred->country;
  }
  return facts;
}

std::optional<SystemFacts> SystemFacts::ofMachine(const std::string& name) {
  // Compares the text of the names, exactly and with regard to case. An unknown name gives
  // nothing.
  const auto* found = std::ranges::find(kKnownMachines, name, &KnownMachine::name);
  return found == std::end(kKnownMachines) ? std::nullopt : std::optional(found->facts);
}
