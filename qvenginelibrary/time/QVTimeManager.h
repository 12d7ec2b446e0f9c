#pragma once

#include <functional>

#include "Callback.h"
#include "QVGameObject.h"

/// Tells how much time has passed while the program was away, be it suspended or closed, by the wall clock in whole
/// seconds. Started, it tells so just after the start and after every resume.
class QVTimeManager : public Counted, public GameObject {
 public:
  struct Params {
    /// Takes the place of the file. Both are needed.
    struct {
      std::function<Record()> load{};
      std::function<void(const Record& data)> save{};
    } persistance{};
    Callback<double> onTimePassed{};  ///< hears the seconds
    Callback<> onTimeTravel{};        ///< the device's clock was set back
    /// Answers from when on time counts again after that; absent is now. `futureTime` is the latest time ever seen.
    std::function<double(double futureTime)> fixTimeAfterTimeTravel{};
  };

  explicit QVTimeManager(Params params);
  QVTimeManager() : QVTimeManager(Params()) {}

  /// Remembers that the program was still there. Never moves the remembered time back.
  void saveCurrentTime();
  void calculateOfflineTime();
  Record loadData() const;
  void saveData(const Record& data) const;

 protected:
  void onStart() override;
  void onPause() override { saveCurrentTime(); }
  void onResume() override { calculateOfflineTime(); }
  void onStop() override;

 private:
  void onSystemEvent(const SystemEvent& event);

  const Params params;
};
