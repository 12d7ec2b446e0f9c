#include "QVRating.h"

#include "Calendar.h"
#include "Clock.h"
#include "QVBuildSettingsInfo.h"
#include "QVConfiguration.h"
#include "QVContentStack.h"
#include "QVInteractionManager.h"
#include "QVRate.h"

namespace {

constexpr char kStatus[] = "kQVRatingStatus";
// What it holds.
constexpr char kRated[] = "kApplicationRated";
constexpr char kCanceled[] = "kRatingCanceled";
constexpr char kVersion[] = "kRatingVersion";
constexpr char kDays[] = "kEventDays";
constexpr char kUses[] = "kEventUses";

constexpr char kFeedbackContent[] = "QVContents.QVContentFeedback.QVContentFeedback";

Record calendarRecord(const CalendarTime& time) {
  return {{"year", time.year},    {"month", time.month},  {"day", time.day},
          {"hour", time.hour},    {"min", time.minute},   {"sec", time.second},
          {"wday", time.weekday}, {"yday", time.yearDay}, {"isdst", time.isDaylightSaving}};
}
double secondsOf(const Value& record) {
  return secondsOfLocal({.year = record["year"].get(1970),
                         .month = record["month"].get(1),
                         .day = record["day"].get(1),
                         .hour = record["hour"].get(12),
                         .minute = record["min"].get(0),
                         .second = record["sec"].get(0)});
}

QVRatingConfig readConfiguration() {
  const auto configuration = gameConfiguration<QVRatingConfig>("QVRatingConfig");
  check(configuration.has_value(), "ERROR : QVRating - QVRatingConfig not found!");
  return *configuration;
}

Record readStatus() {
  if (!QVSettings->read(kStatus).isRecord()) QVSettings->write(kStatus, Record());
  return QVSettings->read(kStatus).get(Record());
}

}  // namespace

RatingPrompt::RatingPrompt() : contentStack(make<QVContentStack>()), config(readConfiguration()), status(readStatus()) {
  if (status[kDays].isAbsent()) resetDaysEvent();
  resetOlderVersion();
  contentStack->gameObject_start();
  listen();
}

RatingPrompt::~RatingPrompt() = default;

void RatingPrompt::resetOlderVersion() {
  const std::string current = QVBuildSettingsInfo->versionCodeText();
  const auto last = numberOf(status[kVersion].isAbsent() ? Value(current) : status[kVersion]);
  if (last && *last < numberOf(current).value_or(0)) reset();
}

void RatingPrompt::listen() {
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "start" || event.type == "resume") status.set(kUses, status[kUses].get(0.0) + 1);
  });
  NotificationCentre& prompts = *QVInteractionManager->notificationCenter;
  prompts.register_(kAcceptedRating, *this, [this] { decide(kRated); });
  prompts.register_(kRefusedRating, *this, &RatingPrompt::cancelRate);
  prompts.register_(kAcceptedMail, *this, &RatingPrompt::cancelRate);
  prompts.register_(kRefusedMail, *this, &RatingPrompt::cancelRate);
  prompts.register_(kRefusedFeedback, *this, &RatingPrompt::cancelRate);
}

// --- what the player decided ---------------------------------------------------------------------------------------

void RatingPrompt::decide(const char* decision) {
  status.set(decision, true);
  status.set(kVersion, QVBuildSettingsInfo->versionCodeText());
  QVSettings->write(kStatus, status);
}

void RatingPrompt::rate() {
  if (QVRate->rate()) decide(kRated);
}
std::optional<bool> RatingPrompt::didRate() const { return status[kRated].as<bool>(); }
void RatingPrompt::cancelRate() { decide(kCanceled); }

void RatingPrompt::reset() {
  status.set(kRated, false);
  status.set(kCanceled, false);
  status.set(kVersion, QVBuildSettingsInfo->versionCodeText());
  resetDaysEvent();
  resetEvent(kUses);
  for (const auto& [event, numbers] : config.customEvents) resetEvent(event);
}

// --- when to ask ---------------------------------------------------------------------------------------------------

void RatingPrompt::resetEvent(const std::string& name) { status.set(name, {}); }

void RatingPrompt::resetDaysEvent() {
  if (!config.daysToPrompt) return resetEvent(kDays);
  CalendarTime day = localTime(app().clock.wall());
  day.day += *config.daysToPrompt;
  status.set(kDays, calendarRecord(day));
}

std::optional<std::string> RatingPrompt::logEvent(const std::string& name, const Value& value) {
  status.set(name, value.isAbsent() ? Value(status[name].get(0.0) + 1) : value);
  return checkConditionsAndDisplay();
}

std::optional<std::string> RatingPrompt::checkConditionsAndDisplay() {
  if (status[kRated].holds() || status[kCanceled].holds()) return std::nullopt;
  const std::optional<std::string> due = dueCondition();
  if (due) {
    contentStack->pushContentAndStart(configQV->libPath + kFeedbackContent);
    resetDaysEvent();
  }
  return due;
}

std::optional<std::string> RatingPrompt::dueCondition() const {
  if (status[kDays].isRecord() && secondsOf(status[kDays]) <= app().clock.wall()) return kDays;
  if (config.usesToPrompt && status[kUses] == Value(*config.usesToPrompt)) return kUses;
  for (const auto& [event, numbers] : config.customEvents) {
    const auto number = status[event].as<int>();
    if (number && numbers.contains(*number)) return event;
  }
  return std::nullopt;
}
