#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "QVNotification.h"
#include "QVTableProxy.h"

/// Values that arrive at any time and are shown in many places. Every change is announced by a notification that
/// carries the value and its key. They are stored only when asked to, all together.
///
///     friends = make<QVAsyncData>({.filename = "friends.json", .notificationsPrefix = {"kFriends"}});
///     QVNotification->register_("kFriends", *this, &FriendsList::show);   // hears of every key
///     friends->writeLocalData("list", list);
class QVAsyncData : public Counted {
 public:
  static constexpr char kDefaultFile[] = "qvasyncdata.json";
  struct Params {
    std::string filename = kDefaultFile;
    std::map<std::string, SignalPath> dataNotifications{};  ///< by key
    SignalPath notificationsPrefix{};                       ///< put before all of them
    bool shouldNotifyNils = true;                           ///< also tells that a value is gone
    bool staticFields = false;  ///< only the keys above are announced; else every key is, under its own name
  };

  explicit QVAsyncData(Params given) : params(std::move(given)) {}
  QVAsyncData() : QVAsyncData(Params()) {}

  /// The value itself: a record is live. Whoever changes one writes it again to announce it.
  const Value& getLocalData(const std::string& key) const { return values[key]; }
  Ref<TableProxy> getLocalData() const { return TableProxy::newReadOnly(values); }
  /// Does nothing for a value that is already there, unless it is a record. An absent one takes the key away.
  void writeLocalData(const std::string& key, const Value& value);
  void writeLocalDataAndSave(const std::string& key, const Value& value);
  void clearLocalData();
  void clearLocalDataAndSave();

  void overwriteSavedData() const;
  void restoreLocalData();
  /// Stores all and forgets it until it is restored.
  void hibernateData();

  void sendDataNotification(const std::string& key);
  void notifyAllCurrentData();
  void notifyWithPrefix(const SignalPath& path, const Value& data, const std::string& key) const;

  /// What is stored in a file, by key, without a store for it.
  static Record peekDataFile(const std::string& filename = kDefaultFile);

  const Params& config() const { return params; }

 private:
  void forget(bool isStored);

  Params params;
  Record values;
  bool isAsleep = false;  ///< the values are in the file, and nothing empty may be saved over them
};
