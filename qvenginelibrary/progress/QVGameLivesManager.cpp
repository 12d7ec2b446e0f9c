#include "QVGameLivesManager.h"

#include <algorithm>

#include "Application.h"

QVGameLivesManager::QVGameLivesManager(const Params& params)
    : initialLives(params.lives), maxLives(params.maxLives), minLives(params.minLives), lives(params.lives) {
  setLives(initialLives);
}

void QVGameLivesManager::setLives(std::int64_t value) {
  const Ref<QVGameLivesManager> alive(this);  // whoever hears of the last life may end the whole game
  const std::int64_t before = lives;
  lives = std::max(minLives, std::min(maxLives, value));
  const bool isEnded = lives == minLives;
  if (lives != before) tell(kLivesEventPhaseChanged, lives > before);
  if (isEnded) tell(kLivesEventPhaseEnded, false);
}

void QVGameLivesManager::tell(const char* phase, bool increased) {
  LivesEvent event;
  event.target = Ref<QVGameLivesManager>(this);
  event.lives = lives;
  event.initialLives = initialLives;
  event.phase = phase;
  event.increased = increased;
  app().events.dispatch(event);
}
