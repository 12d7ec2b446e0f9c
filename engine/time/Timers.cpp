/*
 * Keeps scheduled calls in a heap ordered by due time and fires those that are due once per
 * update. A timer that is cancelled or paused leaves its heap entry behind; the ticket tells such
 * a stale entry from the one that counts. `update` first takes out all due entries and then fires
 * them, so callbacks may schedule, pause or cancel timers meanwhile.
 */
#include "Timers.h"

#include <algorithm>

#include "Application.h"
#include "Clock.h"

class Timers::Scheduled final : public Timer {
 public:
  Scheduled(Timers& home, double interval, TimerCallback function, int times, std::uint64_t place)
      : timers(home), delay(interval), callback(std::move(function)), firings(times), order(place) {}

  void cancel() override {
    if (isEnded) return;
    isEnded = true;
    if (isWaiting) ++timers.cancelled;
    // Frees what the function captured. During a firing the function has been moved out to `fire`,
    // so a timer may cancel itself from within.
    callback = {};
  }
  void pause() override {
    if (isEnded || isPaused) return;
    isPaused = true;
    // Negative when the timer is already late; `resume` then makes it due at once.
    rest = due - app().clock.now();
    ran += app().clock.now() - runsSince;
    if (isWaiting) ++timers.cancelled;
  }
  void resume() override {
    if (isEnded || !isPaused) return;
    isPaused = false;
    runsSince = app().clock.now();
    due = runsSince + std::max(rest, 0.0);
    timers.wait(Ref<Scheduled>(this));
  }

  /// Whether the timer still waits for this entry. One that was paused and resumed waits for a later one.
  bool isAwaiting(const Due& entry) const { return !isEnded && !isPaused && entry.ticket == ticket; }

  void fire() {
    const double now = app().clock.now();
    ++count;
    // 0 never ends. A negative number ends after the first firing, so `kForever` does not belong
    // here.
    const bool isLast = firings != 0 && count >= firings;
    if (isLast) isEnded = true;
    // Keeps the rhythm after a small delay but does not make up for missed firings. With a delay
    // of 100 and due at 1000, firing at 1016 leads to 1100, firing at 1250 to 1350.
    due = due + delay > now ? due + delay : now + delay;
    TimerCallback called = std::exchange(callback, {});  // moved, not copied: a tick allocates nothing
    const double elapsed = std::exchange(ran, 0) + now - std::exchange(runsSince, now);
    TimerEvent event{
        .time = now, .count = count, .elapsed = elapsed, .source = Ref<Timer>(this), .name = {}, .userData = {}};
    app().guard([&] { called(event); });
    if (!isEnded) callback = std::move(called);
    // The callback may have paused and resumed its own timer, which then waits already; a second
    // entry would be superfluous.
    if (isEnded || isPaused || isWaiting) return;
    timers.wait(Ref<Scheduled>(this));
  }

  Timers& timers;
  const double delay;
  TimerCallback callback;
  const int firings;
  const std::uint64_t order;
  double due = 0;
  int ticket = 0;
  double rest = 0;
  double runsSince = app().clock.now(), ran = 0;  // since the last firing
  int count = 0;
  bool isEnded = false;
  bool isPaused = false;
  bool isWaiting = false;
};

Timers::Timers()
    : schedule([this](double delay, TimerCallback callback, int firings) {
        return scheduleHere(delay, std::move(callback), firings);
      }) {}
Timers::~Timers() = default;

Ref<Timer> Timers::scheduleHere(double delay, TimerCallback callback, int firings) {
  // In this order the greater of 0 and what is no number is 0.
  auto timer = make<Scheduled>(*this, std::max(0.0, delay), std::move(callback), firings, ++created);
  timer->due = app().clock.now() + timer->delay;
  wait(timer);
  return timer;
}

void Timers::wait(Ref<Scheduled> timer) {
  timer->isWaiting = true;
  // The new ticket makes earlier entries of this timer stale.
  waiting.push_back({timer->due, timer->order, app().clock.frame(), ++timer->ticket, timer});
  std::push_heap(waiting.begin(), waiting.end());
  // Cancelled timers normally leave when they would have been due; many of them leave at once.
  if (cancelled > 64 && cancelled > waiting.size() / 2) {
    std::erase_if(waiting, [](const Due& due) { return !due.timer->isAwaiting(due); });
    std::make_heap(waiting.begin(), waiting.end());
    cancelled = 0;
  }
}

void Timers::update() {
  const double now = app().clock.now();
  firing.clear();
  while (!waiting.empty() && waiting.front().time <= now) {
    std::pop_heap(waiting.begin(), waiting.end());
    firing.push_back(std::move(waiting.back()));
    waiting.pop_back();
    firing.back().timer->isWaiting = false;
  }
  for (std::size_t i = 0; i < firing.size(); ++i) {
    const Due entry = firing[i];
    // A callback earlier in this batch may have cancelled or paused this timer.
    if (!entry.timer->isAwaiting(entry)) continue;
    // Began to wait in this very frame: back into the heap until the next one.
    if (entry.madeIn == app().clock.frame()) {
      wait(entry.timer);
    } else {
      entry.timer->fire();
    }
  }
  firing.clear();
}

void Timers::endAll() {
  // The list is taken away first, as freeing a callback may run foreign destructors.
  for (const Due& due : std::exchange(waiting, {})) due.timer->cancel();
  cancelled = 0;
}
