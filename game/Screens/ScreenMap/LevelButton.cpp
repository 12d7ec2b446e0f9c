#include "LevelButton.h"

#include "GameLevels.h"
#include "Sheets.h"

namespace {

constexpr struct {
  MapStopState state;
  const char* style;
} kLooks[] = {
    {MapStopState::kActive, "levelButtonUnlocked"},
    {MapStopState::kLocked, "levelButtonLocked"},
    {MapStopState::kComplete, "levelButtonCompleted"},
};

}  // namespace

LevelButton::LevelButton(Params params)
    : LevelButton(levelFor(params.index).progress(), levelFor(params.index).locked, std::move(params)) {}

LevelButton::LevelButton(const LevelProgress& progress, bool isLocked, Params params)
    : index(params.index),
      starsEarned(progress.stars()),
      lockedWithGate(progress.isBehindGate()),
      gatePrice(progress.gatePrice()) {
  StateButtonParams states;
  for (const auto& [state, style] : kLooks) {
    ButtonStateParams look{.state = nameOf(state),
                           .style = style,
                           .label = std::to_string(index),
                           .id = "btLevel" + std::to_string(index),
                           .onDrag = params.onDrag};
    if (state != MapStopState::kLocked) look.onRelease = [this, onSelect = params.onSelect] { onSelect(*this); };
    states.states.push_back(std::move(look));
  }
  button = insert(QVStyle->newStateButton(states));
  stars = insert(QVStyle->newSprite(
      {.imageSheet = kMapSheet, .sequences = {{.frames = numberedImageNames("lvl_stars%d", 1, 3)}}}));
  stars->isHitTestable = false;  // the button lies under them
  setState(progress.isCompleted() ? MapStopState::kComplete : isLocked ? MapStopState::kLocked : MapStopState::kActive);
}

void LevelButton::setState(MapStopState state) {
  button->setState(nameOf(state));
  stars->isVisible = state == MapStopState::kComplete && starsEarned > 0;
  if (stars->isVisible) stars->setFrame(starsEarned);
}
