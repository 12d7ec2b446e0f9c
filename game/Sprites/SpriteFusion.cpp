#include "SpriteFusion.h"

#include "ImageSheets.h"
#include "Sheets.h"

FusionSprites::FusionSprites() {
  const Ref<SheetInfo> info = SheetDescription(SheetSource(kGameSheet).sheetInfo()).info;
  std::vector<int> frames = frameIndexesFromImageSheetByFormat(*info, "explosion%02d", 1, 7);
  frames.push_back(frames.back());
  sequences = {{kFusionSequence, frames, 600, 1}, {kQuickFusionSequence, frames, 400, 1}};
}

Ref<Sprite> FusionSprites::newSprite() const {
  const auto sprite = make<Sprite>(newImageSheet(kGameSheet), sequences);
  sprite->blendMode = BlendMode::kAdd;
  return sprite;
}
