#include "GridRefill.h"

#include "Grid.h"
#include "QVMath.h"
#include "QVTable.h"

namespace {

constexpr std::size_t kMostColours = kSingleBlockTypes.size();

}  // namespace

void GridRefill::setBlocks(const Wave& wave) {
  colours.clear();
  for (const int number : wave.blocks) {
    if (colours.size() < kMostColours) colours.push_back(kSingleBlockTypes[static_cast<std::size_t>(number) - 1]);
  }
  blockChances = wave.blockChances;
  double rest = 100;
  for (const Wave::Chance& chance : blockChances) rest -= chance.freq;
  blockChances.push_back({.number = colours, .freq = rest});
  blockLimits = wave.blockLimits;
}

BlockType GridRefill::draw(int row) const {
  if (const auto missing = drawMissing()) return *missing;
  BlockType type = drawByChance();
  for (int i = 0; i < kDrawsAgain && isTooMany(type, row); ++i) type = drawByChance();
  // When chance has nothing but pills to give and there are none left, a colour has to do.
  return kBlockerBlockTypes.contains(type) && !mayHavePills() ? drawColour() : type;
}

/// Any, when the wave has none.
BlockType GridRefill::drawColour() const { return colours.empty() ? sortElem(kSingleBlockTypes) : sortElem(colours); }

/// One of those that there are fewer of than there should be.
std::optional<BlockType> GridRefill::drawMissing() const {
  std::vector<BlockType> missing;
  for (const auto& [type, limit] : blockLimits) {
    const bool canCome = !kBlockerBlockTypes.contains(type) || mayHavePills();
    if (canCome && grid.space.blocksCount(type) < limit.minCount) missing.push_back(type);
  }
  return missing.empty() ? std::nullopt : std::optional(sortElem(missing));
}

BlockType GridRefill::drawByChance() const {
  const auto drawn = drawNumberFromDistribution(blockChances);
  return drawn && !drawn->empty() ? sortElem(*drawn) : drawColour();
}

bool GridRefill::isTooMany(BlockType type, int row) const {
  if (kBlockerBlockTypes.contains(type) && (row == grid.space.rows || !mayHavePills())) return true;
  const auto limit = blockLimits.find(type);
  return limit != blockLimits.end() && limit->second.maxCount &&
         grid.space.blocksCount(type) >= *limit->second.maxCount;
}
