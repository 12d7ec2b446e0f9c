#include "QVLeakDetector.h"

#include "Clock.h"
#include "Console.h"

namespace {

constexpr const char* kTimer = "kLeakDetector";

std::string identityOf(Counted& object) { return Value(Ref<Counted>(&object)).toText(); }

}  // namespace

void LeakDetector::start(const LeakDetectorConfig& config) {
  if (std::exchange(started, true)) return;
  startTimer(
      kTimer, config.delay, [this, print = config.print] { report(print); }, 0);
}

void LeakDetector::stop() {
  if (std::exchange(started, false)) stopTimer(kTimer);
}

void LeakDetector::track(Counted& object) {
  if (!tracker.contains(object)) tracker.add(object);
}

void LeakDetector::report(const std::function<void(Counted&)>& print) {
  Console& console = app().console;
  const double now = app().clock.wall();
  const std::string self = identityOf(*this);
  console.print("= QVLeakDetector START = : ", self, now);
  const auto living = tracker.all();
  for (const Ref<Counted>& object : living) {
    if (print) {
      print(*object);
    } else {
      console.print(identityOf(*object));
    }
  }
  console.print("Script objects tracked:", living.size());
  console.print("= QVLeakDetector  END  = : ", self, now);
}
