#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Handle.h"

/// What the game may settle about its languages. Codes are "pt" or "pt-BR".
struct LocalisationConfig {
  std::string localesFolder = "localization/";  ///< below the resources: a folder for each code
  std::optional<std::string> currentLocale{};   ///< until the player chooses one; absent is the system's
  std::string fallbackLocale = "en";
  std::set<std::string> supportedLocales{};  ///< with none, everything is in English
  /// Reads the table of a code in place of "Strings.json".
  std::function<Record(const std::string& folder, const std::string& locale)> getLocaleData{};
};

/// Speaks the player's language: it finds the texts that belong to the keys of the string tables, and the sheets that
/// have words in their pictures. What a language lacks is taken from the next one, in the end from the fallback; a key
/// without a text is shown itself.
///
/// A text may have places to fill: "%{name}" takes the option of that name, "%<coins>.d" formats it, "%d" takes the
/// options of the list in their order. "%%" is a percent sign. Where the table has forms such as "one" and "other", the
/// option `count` chooses among them.
class Localisation : public Counted {
 public:
  Localisation();

  std::string t(const std::string& key, const Record& options = {}) const;
  /// What the tables hold under the key, as it stands: a text, or a group of entries. Absent when there is none.
  Value getNode(const std::string& key, const Record& options = {}) const;

  /// Where a file or a module of that name may lie that is made for the player's language, the nearest first.
  std::vector<std::string> variantsOf(const std::string& name) const;
  /// The picture file to load: that of the player's language, if there is one, or else the given one.
  std::string li(const std::string& imagePath) const;
  /// The sheet to take for these frames: that of the player's language, if it has them all, or else the given one.
  std::string ls(const std::vector<std::string>& frames, const std::string& imageSheet);

  const std::string& getLocale() const { return current; }
  const std::set<std::string>& getAvailableLocales() const { return config.supportedLocales; }
  /// Keeps the player's choice and reads the tables anew; nothing takes the choice back. What is on the screen stays.
  void setLocale(const std::optional<std::string>& locale) { choose("locale", locale); }
  void setFallbackLocale(const std::optional<std::string>& locale) { choose("fallbackLocale", locale); }

  /// The codes that are searched for a locale, the nearest first.
  static std::vector<std::string> fallbackChain(const std::string& locale, const std::string& lastResort);
  std::optional<std::string> getNearestSupportedLocale(const std::string& locale, const std::string& lastResort) const;

 private:
  struct Found {
    Value node;
    std::string locale;
  };
  void setup();
  void choose(const char* field, const std::optional<std::string>& locale);
  void loadTable(const std::string& folder, const std::string& locale);
  Found find(const std::string& key, const Record& options) const;

  LocalisationConfig config;
  std::string current = "en", fallback = "en";
  std::map<std::string, Record> tables;  ///< by code
  std::map<std::pair<std::vector<std::string>, std::string>, std::string> sheetsFound;
};

inline constexpr Handle<Localisation> QVI18n{"qvenginelibrary.QVI18n"};
