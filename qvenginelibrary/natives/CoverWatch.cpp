#include "CoverWatch.h"

#include <algorithm>
#include <utility>

#include "Clock.h"

namespace {
constexpr char kFingerDown[] = "fingerDown";
}

void CoverWatch::start(std::function<void()> onGone) {
  gone = std::move(onGone);
  opened = app().clock.now();
  returned = opened - kMomentAfterReturn;
  openedWall = app().clock.wall();
  app().events.addListener(kFingerDown, *this, &CoverWatch::feelTouch);
  app().events.addListener("system", *this, &CoverWatch::noteReturn);
}

void CoverWatch::stop() {
  gone = nullptr;
  app().events.removeListener(kFingerDown, *this, &CoverWatch::feelTouch);
  app().events.removeListener("system", *this, &CoverWatch::noteReturn);
}

void CoverWatch::noteReturn(const SystemEvent& event) {
  if (event.type == "resume") returned = app().clock.now();
}

/// The program's own clock stands still while the system has suspended it, as some covers make it do.
void CoverWatch::feelTouch() {
  const double passed = std::max(app().clock.now() - opened, (app().clock.wall() - openedWall) * 1000);
  if (!gone || passed < kPatience || app().clock.now() - returned < kMomentAfterReturn) return;
  const auto tell = std::exchange(gone, nullptr);
  stop();
  tell();
}
