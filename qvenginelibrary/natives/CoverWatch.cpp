#include "CoverWatch.h"

#include <utility>

#include "Application.h"
#include "Clock.h"

namespace {
constexpr char kFingerDown[] = "fingerDown";
}

void CoverWatch::start(std::function<void()> onGone) {
  gone = std::move(onGone);
  opened = app().clock.now();
  app().events.addListener(kFingerDown, *this, &CoverWatch::feelTouch);
}

void CoverWatch::stop() {
  gone = nullptr;
  app().events.removeListener(kFingerDown, *this, &CoverWatch::feelTouch);
}

void CoverWatch::feelTouch() {
  if (!gone || app().clock.now() - opened < kPatience) return;
  const auto tell = std::exchange(gone, nullptr);
  stop();
  tell();
}
