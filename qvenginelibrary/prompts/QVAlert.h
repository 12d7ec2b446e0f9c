#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "NativeInterface.h"
#include "Persistent.h"

/// An alert that shows now and then, by its title.
struct AlertDescription {
  std::string title{}, message{};
  std::vector<std::string> buttons{};
  NativeInterface::AlertListener callback{};
  int timesToDisplay = -1;  ///< in all; 0 and less is without limit
  int timesPerSession = 1;  ///< in one run of the program; 0 and less is without limit
};

/// Alerts that must not become a nuisance: how often each has shown is remembered from run to run.
///
///     QVAlert->addAlert({.title = "News", .message = "...", .buttons = {"Fine"}, .timesToDisplay = 3});
///     QVAlert->displayAlert("News");   // whenever it would be a good moment
class LimitedAlerts : public Counted {
 public:
  LimitedAlerts();

  void addAlert(const AlertDescription& alert);
  /// Shows once in a run, never in the first minutes after it became known, and not again before as many have passed.
  void addTimeControledAlert(const AlertDescription& alert, int minutes);
  /// Shows it, unless it has shown too often or too lately.
  void displayAlert(const std::string& title);
  /// Until it is reset.
  void dontShowAgain(const std::string& title) { setTimesDisplayed(title, kNeverAgain); }
  void resetAlert(const std::string& title) { setTimesDisplayed(title, 0); }
  /// In seconds since 1970. An alert that has never shown gives the time at which it became known.
  std::optional<double> getLastTimeDisplayed(const std::string& title);

 private:
  static constexpr int kNeverAgain = -1;
  struct Known : AlertDescription {
    std::optional<int> timeInterval{};
    int displayedThisSession = 0;
  };
  struct Row : PersistentObject {
    Attribute<std::string> title;
    Attribute<int> timesDisplayed;
    Attribute<double> dontShowBefore, lastDisplayed;
  };

  void add(Known alert);
  // A database that fails keeps alerts away, and nothing else.
  Ref<Row> rowOf(const std::string& title);
  bool save(Row& row);
  void setTimesDisplayed(const std::string& title, int times);

  PersistentClass<Row> rows;
  std::map<std::string, Known> alerts;
};

inline constexpr Handle<LimitedAlerts> QVAlert{"qvenginelibrary.QVAlert"};
