#include "CoverWatch.h"

#include <algorithm>
#include <utility>

#include "Application.h"
#include "Clock.h"

namespace {
constexpr char kFingerDown[] = "fingerDown";
}

void CoverWatch::start(std::function<void()> onGone) {
  gone = std::move(onGone);
  opened = app().clock.now();
  openedWall = app().clock.wall();
  app().events.addListener(kFingerDown, *this, &CoverWatch::feelTouch);
}

void CoverWatch::stop() {
  gone = nullptr;
  app().events.removeListener(kFingerDown, *this, &CoverWatch::feelTouch);
}

/// The program's own clock stands still while the system has suspended it, as some covers make it do.
void CoverWatch::feelTouch() {
  const double passed = std::max(app().clock.now() - opened, (app().clock.wall() - openedWall) * 1000);
  if (!gone || passed < kPatience) return;
  const auto tell = std::exchange(gone, nullptr);
  stop();
  tell();
}
