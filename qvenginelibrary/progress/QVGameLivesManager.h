#pragma once

#include <cstdint>
#include <limits>
#include <string>

#include "Events.h"

inline constexpr char kLivesEvent[] = "lives";
inline constexpr char kLivesEventPhaseChanged[] = "changed";
inline constexpr char kLivesEventPhaseEnded[] = "ended";

/// Counts lives between two bounds, and tells about them with events of the application.
class QVGameLivesManager : public Counted {
 public:
  static constexpr std::int64_t kUnbounded = std::numeric_limits<std::int32_t>::max();
  struct Params {
    std::int64_t lives = 1;
    std::int64_t maxLives = kUnbounded;
    std::int64_t minLives = 0;  ///< here the lives end
  };

  explicit QVGameLivesManager(const Params& params);
  QVGameLivesManager() : QVGameLivesManager(Params()) {}

  std::int64_t getLives() const { return lives; }
  void setLives(std::int64_t value);
  void increaseLives(std::int64_t value = 1) { setLives(lives + value); }
  void decreaseLives(std::int64_t value = 1) { increaseLives(-value); }
  void resetLives() { setLives(initialLives); }

 private:
  void tell(const char* phase, bool increased);

  const std::int64_t initialLives, maxLives, minLives;
  std::int64_t lives;
};

/// Sent when the lives change, and whenever they are set to the minimum.
struct LivesEvent : Event {
  LivesEvent() : Event(kLivesEvent) {}
  Ref<QVGameLivesManager> target;
  std::int64_t lives = 0, initialLives = 0;
  std::string phase;
  bool increased = false;  ///< in the phase "changed"
};
