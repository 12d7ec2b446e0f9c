#include "SpriteBlock.h"

#include "ImageSheets.h"
#include "Random.h"
#include "Sheets.h"

namespace {

/// The frames of a type, and how long they take in all.
struct Frames {
  std::vector<std::string> names;
  double time = 0;
  int loopCount = kForever;
};

struct Looks {
  Frames idle, selected, deselected, damaged{};
};

/// Of a creature: at rest, with its eyes opening, and awake.
Looks creature(const std::string& name) {
  const std::string frames[] = {name + "_00", name + "_01", name + "_02"};
  return {.idle = {{frames[0]}},
          .selected = {{frames[1], frames[2]}, 300, 1},
          .deselected = {{frames[1], frames[0]}, 300, 1}};
}

Looks wall() { return {.idle = {{"wall"}}, .selected = {{"wall"}, 400}, .deselected = {{"wall"}, 400}}; }

Looks lump() {
  return {.idle = {{"lump"}},
          .selected = {{"lump_damaged"}, 400},
          .deselected = {{"lump"}, 400},
          .damaged = {{"lump_damaged"}}};
}

/// It rests most of the time and blinks at the end. All pills of a run of the program blink alike.
Looks pill() {
  constexpr int kRests = 17;
  Frames idle{std::vector<std::string>(kRests, "nursepill01"), static_cast<double>(app().random.whole(1500, 3500))};
  idle.names.insert(idle.names.end(), {"nursepill02", "nursepill03"});
  const Frames awake{{"nursepill01", "nursepill02", "nursepill03"}, 300};
  return {.idle = idle, .selected = awake, .deselected = awake};
}

Looks looksOf(BlockType type) {
  switch (type) {
    case BlockType::kSingleBlockType1:
      return creature("blue");
    case BlockType::kSingleBlockType2:
      return creature("green");
    case BlockType::kSingleBlockType3:
      return creature("red");
    case BlockType::kSingleBlockType4:
      return creature("orange");
    case BlockType::kSingleBlockType5:
      return creature("purple");
    case BlockType::kSingleBlockType6:
      return creature("aqua");
    case BlockType::kDoubleBlockType1:
      return creature("white");
    case BlockType::kWallBlockType1:
      return wall();
    case BlockType::kDestructableWallBlockType1:
      return lump();
    case BlockType::kBlockerBlockType2:
      return pill();
  }
  throw Error("there is no such type of block");
}

SpriteSequence sequenceOf(const char* name, const Frames& frames, const SheetInfo& info) {
  return {name, frameIndexesFromImageSheetByName(info, frames.names), frames.time, frames.loopCount};
}

}  // namespace

BlockSprites::BlockSprites() : sheet(newImageSheet(kBlocksSheet)) {
  const Ref<SheetInfo> info = SheetDescription(SheetSource(kBlocksSheet).sheetInfo()).info;
  for (std::size_t i = 0; i < sequences.size(); ++i) {
    const Looks looks = looksOf(static_cast<BlockType>(i));
    sequences[i] = {sequenceOf(kBlockIdleSequence, looks.idle, *info),
                    sequenceOf(kBlockSelectedSequence, looks.selected, *info),
                    sequenceOf(kBlockDeselectedSequence, looks.deselected, *info)};
    if (!looks.damaged.names.empty()) {
      sequences[i].push_back(sequenceOf(kBlockDamagedSequence, looks.damaged, *info));
    }
  }
}

Ref<Sprite> BlockSprites::newSprite(BlockType type) const {
  const auto sprite = make<Sprite>(sheet, sequences[static_cast<std::size_t>(type)]);
  sprite->anchorY = type == BlockType::kDestructableWallBlockType1 ? 0.5 : 1;
  return sprite;
}
