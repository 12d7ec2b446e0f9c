#include "QVI18n.h"

#include <algorithm>
#include <span>

#include "Console.h"
#include "Format.h"
#include "PluralRules.h"
#include "QVConfiguration.h"
#include "QVString.h"
#include "QVTable.h"
#include "QVTableToFile.h"
#include "QVUtil.h"

namespace {

constexpr char kChoiceFile[] = "QVI18n.json";
constexpr char kTableFile[] = "/Strings.json";
constexpr char kDefaultLocale[] = "en";
constexpr std::string_view kConversions = "cdEefgGiouXxsq";  // in a place such as "%<coins>.d"

// --- codes ---

/// "pt_BR" gives "pt-BR" and "pt".
std::vector<std::string> ancestry(std::string code) {
  std::ranges::replace(code, '_', '-');
  std::vector<std::string> codes;
  while (!code.empty()) {
    codes.push_back(code);
    const std::size_t end = code.rfind('-');
    code.resize(end == std::string::npos ? 0 : end);
  }
  return codes;
}

std::string rootOf(const std::string& code) { return code.substr(0, code.find_first_of("-_")); }

bool isAncestor(const std::string& code, const std::string& of) {
  return of.starts_with(code) && (of.size() == code.size() || of[code.size()] == '-' || of[code.size()] == '_');
}

std::string systemLanguage() {
  const std::string& language = app().facts.language;
  return rootOf(language).size() == 2 ? language : app().facts.locale;
}

// --- tables ---

/// The parts of a key; a dot at its end makes no other key.
std::vector<std::string> segmentsOf(const std::string& key) {
  std::vector<std::string> segments = split(key, ".");
  std::erase(segments, "");
  return segments;
}

/// The group under the names, made where there is none.
Record groupAt(Record group, std::span<const std::string> names) {
  for (const std::string& name : names) {
    if (!group[name].isRecord()) group.set(name, Record());
    group = *group[name].as<Record>();
  }
  return group;
}

/// Adds all texts of a table to another one, in the place of those with the same key.
void addTexts(const Record& table, const Record& into) {
  for (const auto& [key, value] : table.entries()) {
    const std::vector<std::string> names = segmentsOf(key.toText());
    const std::string text = value.get("");
    if (names.empty() || (text.empty() && !value.isRecord())) {
      app().console.print("WARNING : QVI18n : there is no text for " + key.toText());
    } else if (value.isRecord()) {
      addTexts(*value.as<Record>(), groupAt(into, names));
    } else {
      groupAt(into, std::span(names).first(names.size() - 1)).set(names.back(), text);
    }
  }
}

std::string libraryFolder() {
  if (configQV->libFolder) return *configQV->libFolder;
  std::string folder = configQV->libPath;
  std::ranges::replace(folder, '.', '/');
  return folder;
}

// --- texts ---

/// A value in a text that is still to be formatted.
std::string escaped(const std::string& text) {
  std::string result;
  for (const char sign : text) result.append(sign == '%' ? 2 : 1, sign);
  return result;
}

std::string shown(const Value& option) { return option.isAbsent() ? "nil" : option.toText(); }

std::string trimmed(std::string_view name) {
  const std::size_t start = name.find_first_not_of(" \t");
  return start == std::string_view::npos ? ""
                                         : std::string(name.substr(start, name.find_last_not_of(" \t") + 1 - start));
}

/// Fills one place at the start of the text, and answers how long it was; 0 when there is none.
std::size_t fillPlace(std::string_view text, const Record& options, std::string& result) {
  const bool isFormatted = text.starts_with("%<");
  if (!isFormatted && !text.starts_with("%{")) return 0;
  const std::size_t end = text.find(isFormatted ? ">." : "}");
  if (end == std::string_view::npos) return 0;
  const Value& option = options[trimmed(text.substr(2, end - 2))];
  if (!isFormatted) {
    result += escaped(shown(option));
    return end + 1;
  }
  if (end + 2 >= text.size() || kConversions.find(text[end + 2]) == std::string_view::npos) return 0;
  const std::string conversion{'%', text[end + 2]};
  result += escaped(conversion == "%q" ? injectiveToString(shown(option))
                                       : formatText(conversion, option.isAbsent() ? Value("nil") : option));
  return end + 3;
}

std::string interpolate(std::string_view text, const Record& options) {
  std::string format;
  while (!text.empty()) {
    const std::size_t filled = fillPlace(text, options, format);
    const std::size_t plain = text.starts_with("%%") ? 2 : 1;
    if (filled == 0) format += text.substr(0, plain);
    text.remove_prefix(filled > 0 ? filled : plain);
  }
  return formatText(format, Arguments(options.items()));
}

}  // namespace

Localisation::Localisation()
    : config(gameConfiguration<LocalisationConfig>("QVI18nConfig").value_or(LocalisationConfig())) {
  setup();
}

void Localisation::reset() {
  imagesFound.clear();
  sheetsFound.clear();
  tables.clear();
  current = fallback = kDefaultLocale;
}

void Localisation::setup() {
  reset();
  const Record chosen = QVTableToFile->read(kChoiceFile).value_or(Record());
  const std::string wanted = chosen["locale"].get(config.currentLocale.value_or(systemLanguage()));
  fallback = chosen["fallbackLocale"].get(config.fallbackLocale);
  current = getNearestSupportedLocale({wanted}).value_or(kDefaultLocale);
  for (const std::string& code : fallbackChain()) {
    loadTable(config.localesFolder, code);
    loadTable(libraryFolder() + "localization/", code);
  }
}

void Localisation::choose(const char* field, const std::optional<std::string>& locale) {
  Record chosen = QVTableToFile->read(kChoiceFile).value_or(Record());
  chosen.set(field, locale);
  QVTableToFile->write(chosen, kChoiceFile);
  setup();
}

void Localisation::loadTable(const std::string& folder, const std::string& locale) {
  std::optional<Record> table;
  if (config.getLocaleData) {
    table = config.getLocaleData(folder, locale);
  } else if (app().files.exists(folder + locale + kTableFile, Directory::kResource)) {
    table = QVTableToFile->read(folder + locale + kTableFile, Directory::kResource);
  }
  if (table) addTexts(*table, tables[locale]);
}

// --- which languages ------------------------------------------------------------------------------------------------

std::vector<std::string> Localisation::fallbackChain(const LocaleChoice& choice) const {
  const std::string locale = choice.locale.value_or(current), lastResort = choice.fallbackLocale.value_or(fallback);
  if (isAncestor(lastResort, locale)) return ancestry(locale);
  if (isAncestor(locale, lastResort)) return ancestry(lastResort);
  std::vector<std::string> chain = ancestry(locale);
  std::ranges::copy(ancestry(lastResort), std::back_inserter(chain));
  return chain;
}

std::optional<std::string> Localisation::getNearestSupportedLocale(const LocaleChoice& choice) const {
  for (const std::string& code : fallbackChain(choice)) {
    if (config.supportedLocales.contains(code)) return code;
  }
  return std::nullopt;
}

// --- finding --------------------------------------------------------------------------------------------------------

Localisation::Found Localisation::find(const std::string& key, const Record& options) const {
  check(!key.empty(), "ERROR : QVI18n : translate - a text needs a key");
  const std::vector<std::string> segments = segmentsOf(key);
  for (const std::string& code : fallbackChain({options["locale"].as<std::string>()})) {
    const auto table = tables.find(code);
    if (table == tables.end() || segments.empty()) continue;
    Value node = table->second;
    for (const std::string& segment : segments) node = Value(node)[segment];
    if (!node.isAbsent()) return {node, code};
  }
  return {};
}

Value Localisation::getNode(const std::string& key, const Record& options) const { return find(key, options).node; }

std::string Localisation::t(const std::string& key, const Record& options) const {
  const auto [node, locale] = find(key, options);
  const std::string other = node["other"].get("");
  if (!other.empty()) {
    const std::string_view form = pluralForm(rootOf(locale), options["count"].get(1.0));
    return interpolate(node[form].get(other), options);
  }
  if (node.isText()) return interpolate(*node.as<std::string>(), options);
  return options["default"].as<std::string>().value_or(interpolate(key, options));
}

Record Localisation::lt(std::span<const TranslatedMember> format, const Record& data, const Record& options) const {
  Record translated = copy(data);
  for (const auto& [text, ownOptions] : format) {
    const Record allOptions = insertDefaultKeys(ownOptions ? translated[ownOptions] : Value(), options);
    if (!translated[text].isAbsent()) translated.set(text, t(translated[text].get(""), allOptions));
    if (ownOptions) translated.set(ownOptions, {});
  }
  return translated;
}

// --- pictures and modules -------------------------------------------------------------------------------------------

std::vector<std::string> Localisation::modulesOf(const std::string& name, const LocaleChoice& choice) const {
  std::vector<std::string> modules = fallbackChain(choice);
  for (std::string& code : modules) code = config.localesPath + code + "." + name;
  return modules;
}

std::string Localisation::li(const std::string& imagePath, const LocaleChoice& choice) {
  const std::vector<std::string> codes = fallbackChain(choice);
  const auto [found, isNew] = imagesFound.try_emplace({codes, imagePath}, imagePath);
  if (!isNew) return found->second;
  for (const std::string& code : codes) {
    const std::string path = config.localesFolder + code + "/" + imagePath;
    if (app().files.exists(path, Directory::kResource)) return found->second = path;
  }
  return imagePath;
}

SheetSource Localisation::ls(const std::vector<std::string>& frames, const SheetSource& sheet,
                             const LocaleChoice& choice) {
  if (sheet.path.empty()) return sheet;
  const std::vector<std::string> codes = fallbackChain(choice);
  const std::string description = sheet.sheetInfo();
  const auto [found, isNew] = sheetsFound.try_emplace({codes, frames, description}, sheet);
  if (!isNew) return found->second;
  for (const std::string& code : codes) {
    const std::string module = config.localesPath + code + "." + description;
    const Ref<SheetInfo> info = scaledImageSheet(module);
    const bool hasAll = info && std::ranges::all_of(frames, [&](const std::string& name) {
                          return info->getFrameIndex(name).has_value();
                        });
    if (hasAll) return found->second = SheetSource(config.localesFolder + code + "/" + sheet.path, module);
  }
  return sheet;
}
