#pragma once

#include <string>

#include "LivingGroup.h"
#include "QVStateMachine.h"
#include "QVStyle.h"

enum class TimedButtonState { kStateEnabled, kStateDisabled };
enum class TimedButtonInput { kInputDelay, kInputRestore };

/// A button with a cool-down: `delay()` disables it while a picture sweeps across it, seen through a mask.
///
///     boost = insert(make<QVTimedButton>({.enabledButtonParams = {.style = "boost", .onRelease = [this] { use(); }},
///                                         .disabledButtonParams = {.style = "boostOff"},
///                                         .fillImage = {.name = "shade", .imageSheet = kHudSheet},
///                                         .fillMask = "boost_mask.png"}));
///     void Hud::use() { boost->delay(); ... }
///
/// It pauses with the screen. Once stopped, it is enabled again.
class QVTimedButton : public LivingGroup, private StateMachine<QVTimedButton, TimedButtonState, TimedButtonInput> {
 public:
  /// Where the sweep goes; only the signs count.
  struct SweepDirection {
    double x = 0, y = -1;
  };
  struct Params {
    ButtonStateParams enabledButtonParams{}, disabledButtonParams{};
    ImageParams fillImage{};
    std::string fillMask{};                                   ///< a picture file; empty hides nothing
    double fillOffsetX = 0, fillOffsetY = 0;                  ///< of the mask, and of all that follows
    double fillInitialOffsetX = 0, fillInitialOffsetY = -50;  ///< the sweep begins one picture before that
    double fillFinalOffsetX = 0, fillFinalOffsetY = -50;
    SweepDirection orientation{};
    double delayTime = 1000;  ///< milliseconds
  };

  explicit QVTimedButton(const Params& params);

  /// These two change nothing when it is so already.
  void delay() { transitionWithInput(TimedButtonInput::kInputDelay); }
  void restore() { transitionWithInput(TimedButtonInput::kInputRestore); }
  using Machine::state;

  // The sweep, and whatever else moves it.
  void pause() { pauseAllTransitions(); }
  void resume() { resumeAllTransitions(); }
  void stop() { cancelAllTransitions(); }  ///< it stays disabled until `restore()`

  /// One sweep more, whatever the state. It changes no state, and gives back the name of its transition.
  Key makeDelayAnimation(Callback<> onComplete = {});

  const Ref<StateButton> button;
  const Ref<Group> fillGroup;
  const Ref<Image> fillImage;
  const double initialX, initialY, finalX, finalY;  ///< of the sweep
  const double delayTime;

 protected:
  void onStop() override { restore(); }

 private:
  friend Machine;
  static const Definition kMachine;

  void showEnabled();
  void showDisabled();

  Key sweep = 0;  // the one that ends with the button enabled
};
