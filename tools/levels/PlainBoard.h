#pragma once

#include <array>
#include <bitset>
#include <cstdint>
#include <optional>

#include "BoardRules.h"
#include "GameLevels.h"
#include "Random.h"
#include "ShapeMatch.h"

class Grid;

/// One cell of a plain board, by its number.
using Place = std::uint8_t;

/// The cells of a chain in the order in which they are linked.
class Links {
 public:
  void add(Place place) { places[count++] = place; }
  int size() const { return static_cast<int>(count); }
  Place head() const { return places[count - 1]; }
  Place previous() const { return places[count - 2]; }
  const Place* begin() const { return places.data(); }
  const Place* end() const { return places.data() + count; }

 private:
  std::array<Place, static_cast<std::size_t>(kGridColumns* kGridRows)> places{};
  std::size_t count = 0;
};

/// A play of a level as its cells alone: kinds, blasts and falls by the rules of the game, without pictures and without
/// time. It is copied and played on in microseconds, so bots can look ahead on it. A test holds it to the real board.
///
///     PlainBoard board(level, random);
///     while (!board.isWon() && board.movesLeft > 0) board.play(chooseChain(board));
class PlainBoard {
 public:
  struct Cell {
    std::int8_t type = kNothing;  ///< a BlockType
    std::int8_t hitPoints = 0;
    bool hasBlaster = false;

    bool operator==(const Cell&) const = default;
  };
  static constexpr std::int8_t kNothing = -1;

  /// Filled and at rest. Chance and level have to live longer.
  PlainBoard(const LevelRecord& level, Random& random);
  /// Takes over what stands on a real board at rest. What has been reached it doesn't know.
  void read(const Grid& grid);

  // --- cells: columns from 1, rows from 1 at the top; above them is the row in which new blocks come in ---

  static constexpr int kWidth = kGridColumns + 2;  // with an edge around
  static constexpr std::size_t kPlaces = static_cast<std::size_t>(kWidth * (kGridRows + 2));
  static constexpr Place placeOf(int col, int row) { return static_cast<Place>(row * kWidth + col); }
  static constexpr GridCell cellOf(Place place) { return {place % kWidth, place / kWidth}; }
  const Cell& at(Place place) const { return cells[place]; }
  bool hasOoze(Place place) const { return ooze[place]; }
  bool isLinkable(Place place) const { return cells[place].type >= 0 && cells[place].type <= kWhiteType; }
  bool isWall(Place place) const { return cells[place].type == kWallType || cells[place].type == kLumpType; }

  // --- playing ---

  void play(const Links& chain);
  /// After a win: fires all blasters, then counts the moves that are left.
  void finish();
  bool isWon() const;

  /// The place of the shape that the chain would complete, from 0; nothing when it would be a common chain.
  std::optional<std::size_t> findShape(const Links& chain) const;

  const LevelRecord* level;
  Random* random;
  bool isRefilled = true;  ///< new blocks come; bots leave them out, since nobody knows them

  int movesLeft = 0, moves = 0;
  int score = 0;
  int shuffles = 0;
  int reactions = 0;  ///< blasters set off by a blast; in the game, some blocks have fallen before they go off
  std::array<int, std::size(kBlockTypeNames)> taken{};
  std::array<int, 3> shapesLeft{};
  int oozeLeft = 0;

  static constexpr std::int8_t kWhiteType = static_cast<std::int8_t>(BlockType::kDoubleBlockType1);
  static constexpr std::int8_t kWallType = static_cast<std::int8_t>(BlockType::kWallBlockType1);
  static constexpr std::int8_t kLumpType = static_cast<std::int8_t>(BlockType::kDestructableWallBlockType1);
  static constexpr std::int8_t kPillType = static_cast<std::int8_t>(BlockType::kBlockerBlockType2);

 private:
  void placeLayout();
  void placeBlock(Place place, BlockType type, int hitPoints = 0);
  void remove(Place place);

  // What a chain does.
  void damageLumpsBeside(const Links& chain);
  void damage(Place place);
  void blastLine(Place head, int step);
  void blastAround(Place middle, int blasters);
  void blast(Place place);
  void makeBlaster();

  // Falling and filling.
  void settle();
  bool fall();
  bool canSlideInto(Place place) const;
  bool collectPills();
  BlockType draw() const;
  BlockType drawByChance() const;
  BlockType drawColour() const;
  std::optional<BlockType> drawMissing() const;
  int countOf(BlockType type) const;

  bool hasMove() const;
  void shuffle();
  void swapSomeBlocks();
  void recolour();
  template <class Test>
  std::optional<Place> randomPlace(int draws, Test isWanted) const;

  static constexpr std::int8_t kOutside = std::size(kBlockTypeNames);

  std::array<Cell, kPlaces> cells{};
  std::bitset<kPlaces> ooze;
  std::optional<int> pillsLeft{};
};

/// From a place to those around it: across, down, then the diagonals.
inline constexpr std::array<int, 8> kAround = {-1,
                                               1,
                                               -PlainBoard::kWidth,
                                               PlainBoard::kWidth,
                                               -PlainBoard::kWidth - 1,
                                               -PlainBoard::kWidth + 1,
                                               PlainBoard::kWidth - 1,
                                               PlainBoard::kWidth + 1};
