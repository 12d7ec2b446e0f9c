#include "StateImage.h"

#include "ImageSheets.h"

namespace {

std::vector<SpriteSequence> sequencesOf(const SheetInfo& info,
                                        const std::vector<std::pair<StateKey, std::string>>& states) {
  std::vector<SpriteSequence> sequences;
  for (const auto& [state, frame] : states) {
    sequences.push_back(
        {.name = state.toText(), .frames = frameIndexesFromImageSheetByName(info, frame), .loopCount = 1});
  }
  constexpr int kNoFrame = 0;  // a sprite has at least one
  if (sequences.empty()) sequences.push_back({.name = {}, .frames = {kNoFrame}});
  return sequences;
}

}  // namespace

StateImage::StateImage(const Ref<ImageSheet>& frames, const std::vector<std::pair<StateKey, std::string>>& states,
                       const StateKey& initialState)
    : Sprite(frames, sequencesOf(*frames->info, states)) {
  setImageState(initialState);
}

void StateImage::setImageState(const StateKey& state) {
  setSequence(state.toText());
  if (sequence() == state.toText()) shown = state;
}
