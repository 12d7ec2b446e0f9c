#include "QVAsyncData.h"

#include <utility>

#include "QVNotification.h"
#include "QVTable.h"
#include "QVTableToDisk.h"

void QVAsyncData::writeLocalData(const std::string& key, const Value& value) {
  if (!value.isRecord() && values[key] == value) return;
  isAsleep = false;
  values.set(key, value);
  sendDataNotification(key);
}

void QVAsyncData::writeLocalDataAndSave(const std::string& key, const Value& value) {
  const Ref<QVAsyncData> alive(this);  // whoever hears of the value may let go of the whole store
  writeLocalData(key, value);
  overwriteSavedData();
}

void QVAsyncData::clearLocalData() { forget(false); }

void QVAsyncData::forget(bool isStored) {
  values = Record();
  isAsleep = isStored;
  notifyAllCurrentData();
}

void QVAsyncData::clearLocalDataAndSave() {
  const Ref<QVAsyncData> alive(this);
  clearLocalData();
  overwriteSavedData();
}

/// As they are now, whatever is written after this.
void QVAsyncData::overwriteSavedData() const {
  if (!isAsleep) QVTableToDisk->write(shallowcopy(values), params.filename);
}

/// All values are there before the first is told: whoever hears of it may save them, or put the store to sleep again.
void QVAsyncData::restoreLocalData() {
  const Ref<QVAsyncData> alive(this);
  const Record saved = peekDataFile(params.filename);
  forget(true);
  const bool isOverwritten = !std::exchange(isAsleep, false);  // whoever heard that a value is absent has saved another
  for (const auto& [key, value] : saved.entries()) values.set(key, value);
  if (isOverwritten) overwriteSavedData();
  for (const auto& entry : saved.entries()) sendDataNotification(entry.first.toText());
}

void QVAsyncData::hibernateData() {
  overwriteSavedData();
  forget(true);
}

Record QVAsyncData::peekDataFile(const std::string& filename) {
  return QVTableToDisk->read(filename).value_or(Record());
}

// --- notifications -------------------------------------------------------------------------------------------------

void QVAsyncData::sendDataNotification(const std::string& key) {
  auto known = params.dataNotifications.find(key);
  if (known == params.dataNotifications.end()) {
    if (params.staticFields) return;
    known = params.dataNotifications.emplace(key, SignalPath{key}).first;
  }
  const Value value = values[key];
  if (params.shouldNotifyNils || !value.isAbsent()) notifyWithPrefix(known->second, value, key);
}

void QVAsyncData::notifyAllCurrentData() {
  const Ref<QVAsyncData> alive(this);
  std::vector<std::string> keys;  // a listener may write new ones
  for (const auto& known : params.dataNotifications) keys.push_back(known.first);
  for (const std::string& key : keys) sendDataNotification(key);
}

void QVAsyncData::notifyWithPrefix(const SignalPath& path, const Value& data, const std::string& key) const {
  const SignalPath whole = params.notificationsPrefix + path;
  app().guard([&] { QVNotification->notify(whole, data, key); });  // a listener's error must not cost the other values
}
