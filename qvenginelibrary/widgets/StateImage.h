#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Sprite.h"
#include "StateKey.h"

/// A picture with several states, such as a star that is on or off.
class StateImage : public Sprite {
 public:
  /// The frame of each state. Without an initial state it shows the first one, and `imageState` is absent; without any
  /// states it shows nothing.
  StateImage(const Ref<ImageSheet>& frames, const std::vector<std::pair<StateKey, std::string>>& states,
             const StateKey& initialState = {});

  /// Changes nothing when there is no such state.
  void setImageState(const StateKey& state);
  const StateKey& imageState() const { return shown; }

 private:
  StateKey shown;
};
