#include "QVAlert.h"

#include "Calendar.h"
#include "Clock.h"
#include "QVDB.h"

namespace {

/// By the player's clock on the wall.
double minutesFromNow(int minutes) {
  CalendarTime time = localTime(app().clock.wall());
  time.minute += minutes;
  return secondsOfLocal(time);
}

/// Answers whether the database did what was asked.
template <class F>
bool quietly(F&& ask) {
  try {
    ask();
    return true;
  } catch (const DatabaseError&) {
    return false;
  }
}

bool isBelow(int count, int limit) { return limit <= 0 || count < limit; }

}  // namespace

LimitedAlerts::LimitedAlerts()
    : rows("alerts", {{"title", &Row::title, "TEXT PRIMARY KEY"},
                      {"timesDisplayed", &Row::timesDisplayed, "INT"},
                      {"dontShowBefore", &Row::dontShowBefore, "INT"},
                      {"lastDisplayed", &Row::lastDisplayed, "INT"}}) {
  quietly([&] {
    rows.establish_connection(QVDB->path);
    rows.createTable();
  });
}

Ref<LimitedAlerts::Row> LimitedAlerts::rowOf(const std::string& title) {
  Ref<Row> row;
  quietly([&] { row = rows.find_by(&Row::title, title)(); });
  return row;
}

bool LimitedAlerts::save(Row& row) {
  return quietly([&] { rows.save(row); });
}

void LimitedAlerts::addAlert(const AlertDescription& alert) { add({alert}); }

void LimitedAlerts::addTimeControledAlert(const AlertDescription& alert, int minutes) {
  Known known{alert, minutes};
  known.timesPerSession = 1;
  add(std::move(known));
}

void LimitedAlerts::add(Known alert) {
  if (!rowOf(alert.title)) {
    const double now = app().clock.wallSeconds();
    auto row = make<Row>();
    row->title = alert.title;
    row->timesDisplayed = 0;
    row->dontShowBefore = alert.timeInterval ? minutesFromNow(*alert.timeInterval) : now;
    row->lastDisplayed = now;
    save(*row);
  }
  const std::string title = alert.title;
  alerts.insert_or_assign(title, std::move(alert));
}

void LimitedAlerts::displayAlert(const std::string& title) {
  const auto found = alerts.find(title);
  if (found == alerts.end()) return;
  Known& alert = found->second;
  const Ref<Row> row = rowOf(title);
  if (!row || app().clock.wall() < *row->dontShowBefore) return;
  const int times = *row->timesDisplayed;
  if (times < 0 || !isBelow(times, alert.timesToDisplay)) return;
  if (!isBelow(alert.displayedThisSession, alert.timesPerSession)) return;
  if (alert.timeInterval) row->dontShowBefore = minutesFromNow(*alert.timeInterval);
  row->timesDisplayed = times + 1;
  row->lastDisplayed = app().clock.wallSeconds();
  if (!save(*row)) return;
  ++alert.displayedThisSession;
  app().native.showAlert(alert.title, alert.message, alert.buttons, alert.callback);
}

void LimitedAlerts::setTimesDisplayed(const std::string& title, int times) {
  const Ref<Row> row = rowOf(title);
  if (!row) return;
  row->timesDisplayed = times;
  row->lastDisplayed = app().clock.wallSeconds();
  save(*row);
}

std::optional<double> LimitedAlerts::getLastTimeDisplayed(const std::string& title) {
  const Ref<Row> row = rowOf(title);
  return row ? std::optional(*row->lastDisplayed) : std::nullopt;
}
