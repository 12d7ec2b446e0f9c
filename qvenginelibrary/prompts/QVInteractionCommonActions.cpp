#include "QVInteractionCommonActions.h"

#include <cmath>
#include <optional>

#include "Clock.h"
#include "QVBuildSettingsInfo.h"

namespace {

constexpr char kVersion[] = "version";
constexpr double kDay = 86400;

double versionNumber(const Value& version) { return numberOf(version).value_or(NAN); }

/// A notification that carries false takes a flag back.
bool flagIn(Arguments payload) { return payload.empty() || payload.front() != Value(false); }

/// What has been noted of each version, by its number.
Record versionsIn(const Record& usage, const std::string& criterion) { return usage[criterion].get(Record()); }

Value flagOfHighestVersion(const Record& versions) {
  double highest = -INFINITY;
  Value flag;
  for (const auto& [version, value] : versions.entries()) {
    const double number = versionNumber(version.isNumber() ? Value(version.number()) : Value(version.text()));
    if (!(number > highest)) continue;
    highest = number;
    flag = value;
  }
  return flag;
}

/// Whether the last event lies at least so many units of time back. One that never happened does.
bool liesBack(const Value& noted, const Value& units, double seconds) {
  const auto time = noted.as<double>();
  return !time || (app().clock.wall() - *time) / seconds >= units.get(0.0);
}

}  // namespace

CommonInteractionActions::CommonInteractionActions() {
  update = {
      {"incremental", [](Record usage, const std::string& criterion,
                         Arguments) { usage.set(criterion, usage[criterion].get(0.0) + 1); }},
      {"flag",
       [](Record usage, const std::string& criterion, Arguments payload) { usage.set(criterion, flagIn(payload)); }},
      {"flagVersion",
       [](Record usage, const std::string& criterion, Arguments payload) {
         Record versions = versionsIn(usage, criterion);
         versions.set(QVBuildSettingsInfo->versionCodeText(), flagIn(payload));
         usage.set(criterion, versions);
       }},
      {"value", [](Record usage, const std::string& criterion,
                   Arguments payload) { usage.set(criterion, payload.empty() ? Value() : payload.front()); }},
      {"timestamp",
       [](Record usage, const std::string& criterion, Arguments) { usage.set(criterion, app().clock.wall()); }},
  };
  condition = {
      {"equals",
       [](const Record& usage, const std::string& criterion, const Value& target) {
         const Value& noted = usage[criterion];
         return (noted.isAbsent() ? Value(0) : noted) == target;
       }},
      {"greater", [](const Record& usage, const std::string& criterion,
                     const Value& target) { return usage[criterion].get(0.0) >= target.get(0.0); }},
      {"flag", [](const Record& usage, const std::string& criterion,
                  const Value& target) { return Value(usage[criterion].holds()) == target; }},
      {"flagVersion",
       [](const Record& usage, const std::string& criterion, const Value& target) {
         const Record versions = versionsIn(usage, criterion);
         return flagOfHighestVersion(versions) == Value(true) &&
                Value(versions[QVBuildSettingsInfo->versionCodeText()].holds()) == target;
       }},
      {"flagOnCurrentVersion",
       [](const Record& usage, const std::string& criterion, const Value& target) {
         return Value(versionsIn(usage, criterion)[QVBuildSettingsInfo->versionCodeText()] == Value(true)) == target;
       }},
      {"multiple",
       [](const Record& usage, const std::string& criterion, const Value& target) {
         const double count = usage[criterion].get(0.0);
         return count != 0 && std::fmod(count, target.get(0.0)) == 0;
       }},
      {"timeDiffInDays", [](const Record& usage, const std::string& criterion,
                            const Value& target) { return liesBack(usage[criterion], target, kDay); }},
      {"timeDiffInSeconds", [](const Record& usage, const std::string& criterion,
                               const Value& target) { return liesBack(usage[criterion], target, 1); }},
      {"versionUpdate",
       [](const Record& usage, const std::string&, const Value& target) {
         const Value& seen = usage[kVersion];
         return versionNumber(seen.isAbsent() ? target : seen) < QVBuildSettingsInfo->versionCode.value_or(0);
       }},
  };
  const auto forget = [](Record usage, const std::string& criterion) { usage.set(criterion, {}); };
  reset = {{"incremental", forget}, {"flag", forget}};
  afterAction = {{"updateVersion", [](QVInteraction& interaction) {
                    Record(interaction.usageData).set(kVersion, QVBuildSettingsInfo->versionCodeText());
                  }}};
}
