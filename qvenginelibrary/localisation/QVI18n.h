#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <tuple>
#include <vector>

#include "Handle.h"
#include "ImageSheets.h"

/// What the game may settle about its languages. Codes are "pt" or "pt-BR".
struct LocalisationConfig {
  std::string localesFolder = "localization/";  ///< below the resources: a folder for each code, with files
  std::string localesPath = "localization.";    ///< the same of modules: descriptions of sheets, style sheets
  std::optional<std::string> currentLocale{};   ///< until the player chooses one; absent is the system's
  std::string fallbackLocale = "en";
  std::set<std::string> supportedLocales{};  ///< with none, everything is in English
  /// Reads the table of a code in place of "Strings.json".
  std::function<Record(const std::string& folder, const std::string& locale)> getLocaleData{};
};

/// In which language to look; absent is the player's.
struct LocaleChoice {
  std::optional<std::string> locale{}, fallbackLocale{};
};

/// A member of a record that holds a key of the string tables, and the member with the options of its text.
struct TranslatedMember {
  const char* text;
  const char* options = nullptr;
};
// What is translated of messages that other programs show.
inline constexpr TranslatedMember kFacebookShareFormat[] = {
    {"name"}, {"caption", "captionOptions"}, {"description", "descriptionOptions"}};
inline constexpr TranslatedMember kShareFormat[] = {{"message", "messageOptions"}};
inline constexpr TranslatedMember kTwitterShareFormat[] = {{"message", "descriptionOptions"}, {"url"}};
inline constexpr TranslatedMember kLocalNotificationsFormat[] = {{"alert", "alertOptions"}};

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

  /// A copy of a record with its texts in the player's language and without their options. Those of the call count
  /// for all texts, as far as a text has none of its own: `lt(kShareFormat, message, {{"score", 1250}})`.
  Record lt(std::span<const TranslatedMember> format, const Record& data, const Record& options = {}) const;

  /// The picture file to load: that of the player's language, if there is one, or else the given one.
  std::string li(const std::string& imagePath, const LocaleChoice& choice = {});
  /// The sheet to take for these frames: that of the player's language, if it has them all, or else the given one.
  SheetSource ls(const std::vector<std::string>& frames, const SheetSource& sheet, const LocaleChoice& choice = {});
  /// The names that a module may have which is made for the player's language, the nearest first.
  std::vector<std::string> modulesOf(const std::string& name, const LocaleChoice& choice = {}) const;

  const std::string& getLocale() const { return current; }
  const std::set<std::string>& getAvailableLocales() const { return config.supportedLocales; }
  /// Keeps the player's choice and reads the tables anew; nothing takes the choice back. What is on the screen stays.
  void setLocale(const std::optional<std::string>& locale) { choose("locale", locale); }
  void setFallbackLocale(const std::optional<std::string>& locale) { choose("fallbackLocale", locale); }
  /// Forgets all texts, and speaks English until a language is chosen.
  void reset();

  /// The codes that are searched for a locale, the nearest first.
  std::vector<std::string> fallbackChain(const LocaleChoice& choice = {}) const;
  std::optional<std::string> getNearestSupportedLocale(const LocaleChoice& choice = {}) const;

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
  // By the codes that were searched, and the path or the frames and the description.
  std::map<std::pair<std::vector<std::string>, std::string>, std::string> imagesFound;
  std::map<std::tuple<std::vector<std::string>, std::vector<std::string>, std::string>, SheetSource> sheetsFound;
};

inline constexpr Handle<Localisation> QVI18n{"qvenginelibrary.QVI18n"};
