#pragma once

#include <optional>
#include <vector>

#include "Callback.h"
#include "Easing.h"
#include "EntryPoint.h"
#include "Ref.h"

class DisplayObject;

/// What to move, where to, and how. What is absent stays as it is.
struct TransitionParams {
  std::optional<double> x{}, y{}, width{}, height{}, xScale{}, yScale{}, alpha{}, rotation{};
  double time = 500;  ///< milliseconds
  double delay = 0;
  bool delta = false;  ///< the values are offsets
  Easing transition{};
  Callback<DisplayObject&> onStart{}, onComplete{}, onCancel{};
};

/// A running transition. The engine keeps it while it runs; what has ended ignores all three calls.
class Transition : public Counted {
 public:
  virtual void cancel() = 0;
  virtual void pause() = 0;
  virtual void resume() = 0;
  virtual bool hasEnded() const = 0;
  /// Ends it without telling anybody: for an owner that is ending itself.
  virtual void endSilently() { cancel(); }

  Weak<Counted> owner;  ///< kept alive while one of its functions runs
};

/// Moves the properties of display objects over time. A transition ends silently when its object leaves the display.
class Transitions {
 public:
  Transitions();
  ~Transitions();

  /// From where the object stands when the delay ends, to the given values.
  EntryPoint<Ref<Transition>(DisplayObject& target, const TransitionParams& params)> to;
  /// From the given values, which are set at once, to where the object stands.
  EntryPoint<Ref<Transition>(DisplayObject& target, const TransitionParams& params)> from;
  /// Fades the source out while the destination becomes wholly visible. Times are in milliseconds.
  EntryPoint<Ref<Transition>(DisplayObject& source, DisplayObject& destination, double duration, double delay)>
      dissolve;

  // --- for the engine ---
  void update();
  /// Ends all without telling anybody.
  void endAll();

 private:
  struct Running;
  struct Dissolving;
  Ref<Transition> start(DisplayObject& target, const TransitionParams& params);

  std::vector<Ref<Running>> running;
};
