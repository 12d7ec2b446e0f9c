#pragma once

#include "QVStateMachine.h"
#include "QVTimer.h"

enum class ReactionTimerState {
  kReactionTimerStateStoped,
  kReactionTimerStateStarted,
  kReactionTimerStateGoal,
  kReactionTimerStateStartedPaused,
  kReactionTimerStateGoalPaused
};
enum class ReactionTimerInput { kStart, kStrikeGoal, kStop, kPause, kResume, kReset };

/// Measures how fast a player reacts: some time after the start comes the goal, and the stop should follow at once. One
/// that comes too early gives a negative time. Pauses don't count. Everything is told to the whole program by a
/// `ReactionTimerEvent`. What does not fit its state is ignored: a paused timer is not stopped.
class QVReactionTimer : public Counted,
                        public TimerControls,
                        private StateMachine<QVReactionTimer, ReactionTimerState, ReactionTimerInput> {
 public:
  struct Params {
    double timegoal = 0;    ///< milliseconds from the start to the goal
    double timeout = 5000;  ///< milliseconds from the goal until it stops by itself
  };

  explicit QVReactionTimer(const Params& params);
  QVReactionTimer() : QVReactionTimer(Params()) {}

  void start() { transitionWithInput(ReactionTimerInput::kStart); }
  /// Brings the goal forward. The reaction is still measured from where it was meant to be.
  void strikeGoal() { transitionWithInput(ReactionTimerInput::kStrikeGoal); }
  void stop() { transitionWithInput(ReactionTimerInput::kStop); }
  void pause() { transitionWithInput(ReactionTimerInput::kPause); }
  void resume() { transitionWithInput(ReactionTimerInput::kResume); }
  void reset() { transitionWithInput(ReactionTimerInput::kReset); }
  using Machine::state;

  const Params params;
  // Milliseconds, by the program's clock; 0 after a reset.
  double startTime = 0, stopTime = 0;
  double reactionTime = 0;  ///< of the last stop
  double pausedTime = 0;    ///< since the last start

 private:
  friend Machine;
  static const Definition kMachine;

  void onStartTransition();
  void onReachGoalTransition();
  void onStopTransition();
  void onPauseTransition();
  void onResumeTransition();
  void onResetTransition();

  double pauseStartTime = 0;
};

struct ReactionTimerEvent : Event {
  ReactionTimerEvent(QVReactionTimer& timer, std::string phase);

  std::string phase;  ///< "start", "goal" or "stop"
  QVReactionTimer& target;
  double startTime, stopTime, reactionTime;  ///< the last two are of the run before, until the stop
};
