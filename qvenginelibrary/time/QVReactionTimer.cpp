#include "QVReactionTimer.h"

#include "Clock.h"

using enum ReactionTimerState;
using enum ReactionTimerInput;

const QVReactionTimer::Definition QVReactionTimer::kMachine = {
    .initialState = kReactionTimerStateStoped,
    .states = {
        {kReactionTimerStateStoped,
         {.transitionTable = {{kStart, kReactionTimerStateStarted, &QVReactionTimer::onStartTransition},
                              {kReset, kReactionTimerStateStoped, &QVReactionTimer::onResetTransition}}}},
        {kReactionTimerStateStarted,
         {.transitionTable = {{kStrikeGoal, kReactionTimerStateGoal, &QVReactionTimer::onReachGoalTransition},
                              {kStop, kReactionTimerStateStoped, &QVReactionTimer::onStopTransition},
                              {kPause, kReactionTimerStateStartedPaused, &QVReactionTimer::onPauseTransition},
                              {kReset, kReactionTimerStateStoped, &QVReactionTimer::onResetTransition}}}},
        {kReactionTimerStateGoal,
         {.transitionTable = {{kStop, kReactionTimerStateStoped, &QVReactionTimer::onStopTransition},
                              {kPause, kReactionTimerStateGoalPaused, &QVReactionTimer::onPauseTransition},
                              {kReset, kReactionTimerStateStoped, &QVReactionTimer::onResetTransition}}}},
        {kReactionTimerStateStartedPaused,
         {.transitionTable = {{kResume, kReactionTimerStateStarted, &QVReactionTimer::onResumeTransition},
                              {kReset, kReactionTimerStateStoped, &QVReactionTimer::onResetTransition}}}},
        {kReactionTimerStateGoalPaused,
         {.transitionTable = {{kResume, kReactionTimerStateGoal, &QVReactionTimer::onResumeTransition},
                              {kReset, kReactionTimerStateStoped, &QVReactionTimer::onResetTransition}}}},
    }};

namespace {

void send(QVReactionTimer& timer, const char* phase) {
  ReactionTimerEvent event(timer, phase);
  app().events.dispatch(event);
}

double now() { return app().clock.now(); }

}  // namespace

ReactionTimerEvent::ReactionTimerEvent(QVReactionTimer& timer, std::string phase)
    : Event("reactionTimer"),
      phase(std::move(phase)),
      target(timer),
      startTime(timer.startTime),
      stopTime(timer.stopTime),
      reactionTime(timer.reactionTime) {}

QVReactionTimer::QVReactionTimer(const Params& params) : StateMachine(*this, kMachine), params(params) {}

void QVReactionTimer::onStartTransition() {
  startTime = now();
  pausedTime = 0;
  startTimer(params.timegoal, [this] { strikeGoal(); });
  send(*this, "start");
}

void QVReactionTimer::onReachGoalTransition() {
  send(*this, "goal");
  startTimer(params.timeout, [this] { stop(); });
}

void QVReactionTimer::onStopTransition() {
  stopAllTimers();
  stopTime = now();
  reactionTime = stopTime - (startTime + params.timegoal + pausedTime);
  send(*this, "stop");
}

void QVReactionTimer::onPauseTransition() {
  pauseStartTime = now();
  pauseAllTimers();
}

void QVReactionTimer::onResumeTransition() {
  pausedTime += now() - pauseStartTime;
  resumeAllTimers();
}

void QVReactionTimer::onResetTransition() {
  startTime = stopTime = reactionTime = pausedTime = 0;
  stopAllTimers();
}
