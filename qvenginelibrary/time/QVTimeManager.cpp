#include "QVTimeManager.h"

#include <algorithm>

#include "Clock.h"
#include "QVTableToDisk.h"

namespace {

constexpr char kFile[] = "QVTimeManager.json";
constexpr char kLatestTimeEver[] = "kLatestTimeEver";
constexpr char kTimeTravelLastFixed[] = "kTimeTravelLastFixed";

double now() { return app().clock.wallSeconds(); }

}  // namespace

QVTimeManager::QVTimeManager(Params params) : params(std::move(params)) {}

Record QVTimeManager::loadData() const {
  const auto& [load, save] = params.persistance;
  return load && save ? load() : QVTableToDisk->read(kFile).value_or(Record());
}

void QVTimeManager::saveData(const Record& data) const {
  const auto& [load, save] = params.persistance;
  if (load && save) return save(data);
  QVTableToDisk->write(data, kFile);
}

void QVTimeManager::saveCurrentTime() {
  Record data = loadData();
  data.set(kLatestTimeEver, std::max(now(), data[kLatestTimeEver].get(0.0)));
  saveData(data);
}

void QVTimeManager::calculateOfflineTime() {
  const double current = now();
  Record data = loadData();
  const auto latest = data[kLatestTimeEver].as<double>();
  if (!latest) return;
  if (current < *latest) {
    const Value& lastFixed = data[kTimeTravelLastFixed];
    if (lastFixed.isNumber() && current >= lastFixed.get(0.0)) return;  // the same journey
    params.onTimeTravel();
    const auto& fix = params.fixTimeAfterTimeTravel;
    data.set(kLatestTimeEver, fix ? fix(*latest) : now());
    data.set(kTimeTravelLastFixed, now());
    return saveData(data);
  }
  data.set(kTimeTravelLastFixed, nullptr);
  data.set(kLatestTimeEver, current);
  saveData(data);
  params.onTimePassed(current - *latest);
}

void QVTimeManager::onStart() {
  app().events.addListener("system", *this, &QVTimeManager::onSystemEvent);
  startTimer(0, [this] { calculateOfflineTime(); });
}

void QVTimeManager::onStop() {
  app().events.removeListener("system", *this, &QVTimeManager::onSystemEvent);
  saveCurrentTime();
}

void QVTimeManager::onSystemEvent(const SystemEvent& event) {
  if (event.type == "suspend" || event.type == "exit") gameObject_pause();
  if (event.type == "resume") gameObject_resume();
}
