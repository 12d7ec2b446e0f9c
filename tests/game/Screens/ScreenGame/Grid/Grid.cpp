#include "Grid.h"

#include <gmock/gmock.h>

#include "PlayedBoard.h"
#include "Random.h"
#include "Timers.h"

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using enum BlockType;

namespace {

// No colour has a chain but for those that a test names.
constexpr GridLayout kPlain = {
    "aaabcbc",  //
    "bcbcacb",  //
    "cbcbcbc",  //
    "bcacbab",  //
    "cbcbcbc",  //
    "defdefd",  //
    "efdefde",  //
    "ddddddd",  //
    "fedfedf",
};

class GridTest : public PlayedBoard {
 protected:
  GridTest() {
    QVNotification->register_(kGridFirstMoveNotification, [this] { told.push_back("first move"); });
    QVNotification->register_(kMovesChangedNotification, [this](const MovesChange& change) {
      told.push_back("moves " + std::to_string(change.moves));
    });
    QVNotification->register_(kGridJoinedBlocksNotification, [this](const std::vector<Ref<Block>>& blocks) {
      told.push_back("joined " + std::to_string(blocks.size()));
    });
    QVNotification->register_(kGridCompletedShapeNotification, [this](const CompletedShape& shape) {
      told.push_back("shape " + std::to_string(shape.shapeIndex));
    });
    QVNotification->register_(kGridRemovedBlocksNotification, [this](const std::vector<Ref<Block>>& pills) {
      told.push_back("pills " + std::to_string(pills.size()));
    });
    QVNotification->register_(kGridRemovedOozeNotification, [this] { told.push_back("ooze"); });
  }

  std::vector<std::string> told;
};

}  // namespace

TEST_F(GridTest, AChainOfThreeBecomesAWhiteCreature) {
  begin(paramsFor(kPlain));
  told.clear();
  link({{1, 1}, {2, 1}, {3, 1}});
  EXPECT_THAT(told, ElementsAre("first move", "moves 19", "joined 3"));
  advance(250);
  EXPECT_EQ(at({3, 1})->type, kDoubleBlockType1);
  EXPECT_TRUE(rest());
  EXPECT_EQ(grid->space.blocksCount(kDoubleBlockType1), 1);
  EXPECT_THAT(faults(), IsEmpty());
}

TEST_F(GridTest, AFingerGoesBackAndPastNeighboursOfAnotherKind) {
  begin(paramsFor(kPlain));
  draw({{1, 1}, {2, 1}, {3, 1}, {4, 1}});
  EXPECT_EQ(grid->chain.path()->blocksCount(), 3) << "the fourth is of another colour";
  touch(TouchPhase::kMoved, {2, 1});
  EXPECT_EQ(grid->chain.path()->blocksCount(), 2);
  touch(TouchPhase::kMoved, {3, 1}, 2);
  EXPECT_EQ(grid->chain.path()->blocksCount(), 2) << "another finger has no part in it";
  told.clear();
  touch(TouchPhase::kEnded, {2, 1});
  EXPECT_THAT(told, IsEmpty()) << "two are no move";
  EXPECT_TRUE(grid->isAtRest());
}

TEST_F(GridTest, WhoTriesToGoOnFromAWallIsHelped) {
  constexpr GridLayout kWalled = {"aaaObcb", "bcbcacb", "cbcbcbc", "bcacbab", "cbcbcbc",
                                  "defdefd", "efdefde", "ddddddd", "fedfedf"};
  begin(paramsFor(kWalled));
  draw({{4, 1}});
  for (int i = 0; i < 21; ++i) {
    touch(TouchPhase::kMoved, {3, 1});
    advance(500, 50);
  }
  EXPECT_THAT(app().stage.describe(), HasSubstr("powercircle")) << "the hint comes after ten seconds";
}

TEST_F(GridTest, ALongChainSendsAnOrbThatMakesABlaster) {
  constexpr GridLayout kLong = {"aaaaaaa", "aabcbcb", "cbcbcbc", "bcdcbdb", "cbcbcbc",
                                "defdefd", "efdefde", "dfefdfe", "fedfedf"};
  begin(paramsFor(kLong));
  link({{7, 1}, {6, 1}, {5, 1}, {4, 1}, {3, 1}, {2, 1}, {1, 1}, {1, 2}, {2, 2}});
  ASSERT_TRUE(rest());
  std::vector<Ref<Block>> blasters = grid->space.all();
  std::erase_if(blasters, [](const Ref<Block>& block) { return block->powerUp != BoostType::kBoostType1; });
  EXPECT_EQ(blasters.size(), 1);
  EXPECT_THAT(faults(), IsEmpty());
}

TEST_F(GridTest, WhitesBlastALineInEveryDirection) {
  constexpr GridLayout kWhites = {"bcbcbcb", "cbcbcbc", "bcacbab", "cbgggbc", "bcgggcb",
                                  "cbgggbc", "efdefde", "dfefdfe", "fedfedf"};
  struct Line {
    Cell from, to;
    std::vector<Cell> taken;
  } const kLines[] = {
      {{3, 5}, {5, 5}, {{6, 5}, {7, 5}}}, {{5, 5}, {3, 5}, {{2, 5}, {1, 5}}}, {{4, 4}, {4, 6}, {{4, 7}, {4, 9}}},
      {{4, 6}, {4, 4}, {{4, 3}, {4, 1}}}, {{3, 4}, {5, 6}, {{6, 7}, {7, 8}}}, {{5, 6}, {3, 4}, {{2, 3}, {1, 2}}},
      {{5, 4}, {3, 6}, {{2, 7}, {1, 8}}}, {{3, 6}, {5, 4}, {{6, 3}, {7, 2}}},
  };
  for (const auto& [from, to, taken] : kLines) {
    begin(paramsFor(kWhites));
    std::vector<Ref<Block>> blocks;
    for (const Cell& cell : taken) blocks.emplace_back(at(cell));
    link({from, {4, 5}, to});
    EXPECT_TRUE(rest());
    for (const Ref<Block>& block : blocks) {
      EXPECT_TRUE(block->isLeaving) << "towards " << to.col << ", " << to.row;
    }
    EXPECT_THAT(faults(), IsEmpty());
    grid->destroy();
  }
}

TEST_F(GridTest, AShapeIsTakenInsteadOfJoined) {
  begin(paramsFor(kPlain));
  grid->setShapes({{&ShapesConfigurations[3], 1}, {&ShapesConfigurations[2], 1}});
  told.clear();
  link({{3, 1}, {2, 1}, {1, 1}});
  ASSERT_TRUE(rest());
  EXPECT_THAT(told, ElementsAre("first move", "moves 19", "shape 2"));
  EXPECT_EQ(grid->space.blocksCount(kDoubleBlockType1), 0);
  told.clear();
  link({{1, 8}, {2, 8}, {3, 8}});
  EXPECT_THAT(told, ElementsAre("moves 18", "joined 3")) << "it was asked for once";
}

TEST_F(GridTest, LumpsBreakPillsAreCollectedAndOozeGoes) {
  constexpr GridLayout kThings = {"bcbpbcb", "cbcbcbc", "bcacbab", "cbcbcbc", "bcbcbcb",
                                  "cbcbcbc", "LlLdlLl", "aaadefe", "fedddbf"};
  constexpr GridLayout kOoze = {"_______", "_______", "_______", "_______", "_______",
                                "_______", "_______", "OO_____", "_______"};
  GridParams params = paramsFor(kThings);
  params.oozeConfiguration = &kOoze;
  params.maxPills = 1;
  begin(params);
  EXPECT_EQ(grid->getOozeCount(), 2);
  const Ref<Block> strong(at({1, 7})), weak(at({2, 7}));
  link({{1, 8}, {2, 8}, {3, 8}});
  EXPECT_EQ(strong->hitPoints, 1);
  EXPECT_TRUE(weak->isLeaving);
  EXPECT_EQ(grid->getOozeCount(), 2);
  ASSERT_TRUE(rest());
  EXPECT_EQ(grid->getOozeCount(), 0);
  EXPECT_THAT(told, ::testing::Contains("ooze").Times(2));
  EXPECT_THAT(faults(), IsEmpty());
  grid->clear();
  grid->init();
  grid->clear();
  EXPECT_EQ(grid->getOozeCount(), 2) << "an emptied board has not won";
}

TEST_F(GridTest, OozeIsOnlyTakenOnceItLies) {
  constexpr GridLayout kPill = {"aaabcbc", "bcbcacb", "cbcbcbc", "bcacbab", "cbcbcbc",
                                "defdefd", "efdefde", "ddddddd", "pedfedf"};
  constexpr GridLayout kOoze = {"_______", "_______", "_______", "_______", "_______",
                                "_______", "_______", "_______", "O______"};
  GridParams params = paramsFor(kPill);
  params.oozeConfiguration = &kOoze;
  begin(params);
  grid->clear();
  grid->init();
  EXPECT_THAT(told, ::testing::Not(::testing::Contains("ooze"))) << "a new play would be won by its first pill";
}

TEST_F(GridTest, BoostsComeBeforeTheFirstChain) {
  GridParams params = paramsFor(kPlain);
  for (const BoostType boost : {BoostType::kBoostType1, BoostType::kBoostType2, BoostType::kBoostType3}) {
    params.boosts[boost] = true;
  }
  begin(params);
  advance(1000);
  ASSERT_TRUE(rest());
  int blasters = 0, wipers = 0;
  for (const Ref<Block>& block : grid->space.all()) {
    for (const Ref<PowerUp>& token : block->powerUpStack()) {
      (token->name == BoostType::kBoostType1 ? blasters : wipers) += 1;
    }
  }
  EXPECT_EQ(blasters, 3);
  EXPECT_EQ(wipers, 1);
  EXPECT_EQ(grid->boosts.powerUpTrigger(), 8);
}

TEST_F(GridTest, ABoardWithoutAMoveIsShuffled) {
  constexpr GridLayout kStuck = {"OOOOOOO", "OOOOOOO", "OOOOOOO", "OOOOOOO", "OOOOOOO",
                                 "OOOOOOO", "OOOOOOO", "aObOaOb", "bOaObOa"};
  begin(paramsFor(kStuck));
  EXPECT_TRUE(rest()) << "even one that can't be helped comes to rest";
  grid->destroy();

  constexpr GridLayout kMixed = {"abcabca", "cabcabc", "defdefd", "fdefdef", "abcabca",
                                 "cabcabc", "defdefd", "fdefdef", "abcabca"};
  begin(paramsFor(kMixed));
  EXPECT_TRUE(grid->available.checkIfHasMovesAvailable());
  EXPECT_THAT(faults(), IsEmpty());
}

TEST_F(GridTest, NewColoursKeepAllThatACreatureCarries) {
  begin(paramsFor(kPlain));
  for (const BoostType boost : {BoostType::kBoostType2, BoostType::kBoostType1}) {  // an orb has found a wiper
    at({1, 1})->powerUp = boost;
    at({1, 1})->pushPowerUp(make<PowerUp>(boost));
  }
  grid->recolour();
  ASSERT_EQ(at({1, 1})->powerUpStack().size(), 2U);
  EXPECT_EQ(at({1, 1})->powerUpStack().back()->name, at({1, 1})->powerUp);
}

TEST_F(GridTest, AShuffleThatIsCutShortLeavesNothingBehind) {
  constexpr GridLayout kMixed = {"abcabca", "cabcabc", "defdefd", "fdefdef", "abcabca",
                                 "cabcabc", "defdefd", "fdefdef", "abcabca"};
  begin(paramsFor(kMixed));
  advance(1000);
  const std::size_t shown = app().stage.numChildren();
  for (int i = 0; i < 3; ++i) {
    grid->stop();
    grid->clear();
    grid->init();
    advance(300);
    EXPECT_EQ(app().stage.numChildren(), shown + 1) << "there is a banner";
  }
  grid->pause();
  EXPECT_FALSE(app().stage.child(shown + 1)->isVisible) << "it would lie over the popup";
  grid->resume();
  ASSERT_TRUE(rest());
  advance(1000);
  EXPECT_EQ(app().stage.numChildren(), shown);
}

TEST_F(GridTest, OneWiperDoesNotEndAnother) {
  constexpr GridLayout kTwoColours = {"aaaaaaa", "aaaaaaa", "aaaaaaa", "bbbbbbb", "bbbbbbb",
                                      "bbbbbbb", "cdcdcdc", "dcdcdcd", "cdcdcdc"};
  begin(paramsFor(kTwoColours));
  int taken = 0;
  QVNotification->register_(kGridRemovedBlockWithPowerUpNotification, [&] { ++taken; });
  grid->blasts.useBoostType2Boost(*at({1, 1}));
  advance(500);
  grid->blasts.useBoostType2Boost(*at({1, 4}));
  advance(400);
  EXPECT_TRUE(grid->isWorking()) << "the first has ended by now, the second has not";
  ASSERT_TRUE(rest());
  EXPECT_EQ(taken, 42);
  EXPECT_THAT(faults(), IsEmpty());
}

TEST_F(GridTest, AWiperWhoseCreaturesAreTakenMeanwhileKeepsNobodyWaiting) {
  begin(paramsFor(kPlain));
  int taken = 0;
  QVNotification->register_(kGridRemovedBlockWithPowerUpNotification, [&] { ++taken; });
  grid->blasts.useBoostType2Boost(*at({1, 8}));
  advance(100);
  for (const Ref<Block>& block : grid->space.allOf(at({1, 8})->type)) grid->removeBlock(*block);
  EXPECT_TRUE(rest());
  EXPECT_EQ(taken, 0);
  EXPECT_THAT(faults(), IsEmpty());
}

TEST_F(GridTest, AWiperWithNothingLeftToWipeKeepsNobodyWaiting) {
  constexpr GridLayout kLastOfTheirKind = {"aaabcbc", "bcbcbcb", "cbcbcbc", "bcdcbdb", "cbcbcbc",
                                           "defdefd", "efdefde", "ddddddd", "fedfedf"};
  begin(paramsFor(kLastOfTheirKind), {.blocks = {2, 3, 4, 5, 6}});
  at({2, 1})->powerUp = BoostType::kBoostType2;
  at({2, 1})->pushPowerUp(make<PowerUp>(BoostType::kBoostType2));
  link({{1, 1}, {2, 1}, {3, 1}});
  advance(450);
  EXPECT_TRUE(grid->isAtRest()) << "though the light of the join still shows";
  EXPECT_EQ(grid->space.blocksCount(kDoubleBlockType1), 0);
  EXPECT_THAT(faults(), IsEmpty());
}

TEST_F(GridTest, NothingFallsWhileAWiperOrABlasterIsAtWork) {
  constexpr GridLayout kClose = {"aaabcbc", "bcaacbc", "cbcbcbc", "bcdcbdb", "cbcbcbc",
                                 "defdefd", "efdefde", "ddddddd", "fedfedf"};
  for (const bool hasBlaster : {false, true}) {  // it takes what the wiper has marked
    begin(paramsFor(kClose));
    at({3, 1})->powerUp = BoostType::kBoostType2;  // goes off as the head is taken, and again for the chain
    at({3, 1})->pushPowerUp(make<PowerUp>(BoostType::kBoostType2));
    if (hasBlaster) at({1, 1})->pushPowerUp(make<PowerUp>(BoostType::kBoostType1));
    link({{1, 1}, {2, 1}, {3, 1}});
    advance(700);
    EXPECT_EQ(at({3, 1}), nullptr) << hasBlaster;
    EXPECT_TRUE(rest());
    EXPECT_THAT(faults(), IsEmpty());
    grid->destroy();
  }
}

TEST_F(GridTest, ThePlayerGoesOnWhileTheLightsStillShow) {
  constexpr GridLayout kWhites = {"bcbcacb", "cbcbcbc", "bcacbab", "cbcbcbc", "gggcbcb",
                                  "defdefd", "efdefde", "ddddddd", "fedfedf"};
  struct {
    BoostType inLine;
    double settled;
  } const kPlays[] = {{BoostType::kBoostType1, 560}, {BoostType::kBoostType2, 900}};
  for (const auto& [inLine, settled] : kPlays) {
    begin(paramsFor(kWhites));
    at({6, 5})->powerUp = inLine;
    at({6, 5})->pushPowerUp(make<PowerUp>(inLine));
    link({{1, 5}, {2, 5}, {3, 5}});
    advance(settled);
    EXPECT_TRUE(grid->isAtRest()) << "the join shows until 575 ms, a blaster until 967, a wiper until 1090";
    const auto chain = grid->available.findMove();
    draw({{chain[0]->col, chain[0]->row - 9}});
    advance(1000);
    EXPECT_EQ(grid->chain.path()->blocksCount(), 1) << "what ends now leaves the next chain alone";
    EXPECT_THAT(faults(), IsEmpty());
    grid->destroy();
  }
}

TEST_F(GridTest, ADroppedChainGivesEveryBlockItsTokensBack) {
  begin(paramsFor(kPlain));
  const Ref<Block> first(at({1, 1})), second(at({2, 1}));  // a wiper that an orb has found, and a blaster
  for (const auto& [block, boost] :
       {std::pair(first, BoostType::kBoostType1), {second, BoostType::kBoostType2}, {second, BoostType::kBoostType1}}) {
    block->powerUp = boost;
    block->pushPowerUp(make<PowerUp>(boost));
  }
  const auto firstTokens = first->powerUpStack(), secondTokens = second->powerUpStack();
  link({{1, 1}, {2, 1}});
  EXPECT_EQ(first->powerUpStack(), firstTokens);
  EXPECT_EQ(second->powerUpStack(), secondTokens);
}

TEST_F(GridTest, TwoBlastersReachFartherAndStrikeTheEdgeTwice) {
  constexpr GridLayout kLumps = {"bcbcbcb", "cbcbcbc", "bcacbab", "cbcbcbc", "LdLdLef",
                                 "cbcbcbc", "efdefde", "dfefdfe", "fedfedf"};
  begin(paramsFor(kLumps));
  const Ref<Block> atEdge(at({1, 5})), beside(at({3, 5})), farther(at({4, 5})), tooFar(at({5, 5}));
  grid->blasts.useBoostType1Boost(*at({2, 5}), 2);
  ASSERT_TRUE(rest());
  EXPECT_EQ(atEdge->hitPoints, 0);
  EXPECT_EQ(beside->hitPoints, 1);
  EXPECT_TRUE(farther->isLeaving);
  EXPECT_EQ(tooFar->hitPoints, 2);
  EXPECT_THAT(faults(), IsEmpty());
}

TEST_F(GridTest, AfterAWinWhatIsLeftIsFiredAndCounted) {
  const struct {
    bool isFirstEdition;
    int moves, bonus;
  } kWins[] = {{false, 3, 3000}, {false, 0, 0}, {true, 3, 4000}, {true, 0, 1000}};
  int bonus = 0, finished = 0;
  QVNotification->register_(kGridExtraMovesBonus, [&](int score) { bonus += score; });
  QVNotification->register_(kPostWinGameFinishedNotification, [&] { ++finished; });
  for (const auto& [isFirstEdition, moves, expected] : kWins) {
    const GridParams params = paramsFor(kPlain, moves);
    begin(isFirstEdition ? firstEdition(params) : params);
    at({4, 5})->powerUp = BoostType::kBoostType1;
    at({4, 5})->pushPowerUp(make<PowerUp>(BoostType::kBoostType1));
    bonus = finished = 0;
    grid->removeEventListeners();
    grid->initPostWinLoop();
    advance(20000);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(bonus, expected) << moves << " moves";
    grid->destroy();
  }
}

TEST_F(GridTest, TheFirstEditionGivesAWiperAndLetsThePlayerGoOn) {
  begin(firstEdition(paramsFor(kPlain, 1)));
  EXPECT_THAT(takePrinted(), ::testing::StartsWith("7\nupdateGrid\nmoveBlocks\n"));
  advance(200);
  EXPECT_EQ(
      std::ranges::count(grid->space.all(), BoostType::kBoostType2, [](const auto& block) { return block->powerUp; }),
      1);
  bool wasOut = false;
  QVNotification->register_(kMovesChangedNotification, [&] { wasOut |= grid->outOfMoves(); });
  for (int i = 0; i < 2; ++i) {
    const auto chain = grid->available.findMove();
    link({{chain[0]->col, chain[0]->row - 9},
          {chain.back()->col, chain.back()->row - 9},
          {chain[1]->col, chain[1]->row - 9}});
    ASSERT_TRUE(rest());
  }
  EXPECT_FALSE(wasOut);
  EXPECT_TRUE(grid->outOfMoves());
  EXPECT_EQ(grid->movesLeft, -1);
}

namespace {

/// Somebody who plays any level in any way, and interferes with the board at any moment.
class RandomPlay : public GridTest {
 protected:
  RandomPlay() : levels(gameLevels()) {
    // Each repetition plays others: --gtest_repeat=1000 --gtest_random_seed=1
    static auto seed = static_cast<std::uint64_t>(GTEST_FLAG_GET(random_seed));
    dice.seed(++seed);
    app().random.fix(seed);
    trail = "seed " + std::to_string(seed);
  }

  bool happens(double chance) { return dice.real() < chance; }
  Cell someCell() { return {static_cast<int>(dice.whole(1, 7)), static_cast<int>(dice.whole(1, 9))}; }

  void beginSome(int play) {
    const LevelRecord& level = levels[static_cast<std::size_t>(play) % levels.size()];
    GridParams params = paramsFor(kPlain, static_cast<int>(dice.whole(0, 100)));
    params.initialConfiguration = level.gridConfiguration;
    params.oozeConfiguration = level.goalParams.oozeConfiguration;
    if (happens(0.5)) params.maxPills = static_cast<int>(dice.whole(0, 5));
    for (const BoostType boost : {BoostType::kBoostType1, BoostType::kBoostType2, BoostType::kBoostType3}) {
      params.boosts[boost] = happens(0.4);
    }
    if (happens(0.1)) params = firstEdition(params);
    params.isTraced = false;
    params.hintDelay = 10000;
    Wave wave = level.waves.front();
    if (happens(0.5)) wave.blockChances.push_back({.number = {kBlockerBlockType2, kDoubleBlockType1}, .freq = 10});
    trail += "\nlevel " + std::to_string(play % std::ssize(levels) + 1) + ": ";
    begin(params, wave);
    grid->setShapes(level.goalParams.shapes);
  }

  /// A chain that there is, and a few cells more.
  void drawSome() {
    const auto chain = grid->available.findMove();
    if (!chain.empty() && happens(0.8)) {
      draw({{chain[0]->col, chain[0]->row - 9},
            {chain.back()->col, chain.back()->row - 9},
            {chain[1]->col, chain[1]->row - 9}});
    }
    for (int i = 0; i < 6; ++i) touch(TouchPhase::kMoved, someCell(), happens(0.95) ? 1 : 2);
    touch(happens(0.95) ? TouchPhase::kEnded : TouchPhase::kCancelled, someCell());
  }
  /// The same chain as long as it can be.
  void drawLong() {
    const auto chain = grid->available.findMove();
    if (chain.empty()) return;
    touch(TouchPhase::kBegan, {chain[0]->col, chain[0]->row - 9});
    for (int i = 0; i < 4; ++i) {
      for (const Ref<Block>& block : grid->space.allOf(chain[0]->type)) {
        if (!grid->chain.path() || !grid->chain.path()->contains(*block)) {
          touch(TouchPhase::kMoved, {block->col, block->row - 9});
        }
      }
    }
    touch(TouchPhase::kEnded, someCell());
  }

  void interfere() {
    struct Deed {
      const char* name;
      double chance;
      std::function<void()> act;
    };
    const Deed kDeeds[] = {
        {"pause", 0.04,
         [this] {
           grid->pause();
           advance(dice.real() * 900, 50);
           grid->resume();
         }},
        {"give up", 0.01,
         [this] {
           grid->stop();
           advance(dice.real() * 900, 50);
           restartPlay();
         }},
        {"restart", 0.01, [this] { restartPlay(); }},
        {"restart while paused", 0.005,
         [this] {
           grid->pause();
           advance(300, 50);
           restartPlay();
         }},
        {"new ears", 0.02,
         [this] {
           grid->removeEventListeners();
           grid->addEventListeners();
         }},
        {"win", 0.01, [this] { grid->initPostWinLoop(); }},
    };
    for (const Deed& deed : kDeeds) {
      if (!happens(deed.chance)) continue;
      trail += std::string(deed.name) + ", ";
      deed.act();
    }
  }
  void restartPlay() {
    grid->clear();
    expectEmptyBoard();
    grid->init();
  }

  void expectEmptyBoard() {
    constexpr std::size_t kParts = 5;
    EXPECT_EQ(grid->numChildren(), kParts) << trail;
    EXPECT_EQ(grid->blocksLayer->numChildren(), 0U) << trail;
    EXPECT_EQ(grid->effectsLayer->numChildren(), 0U) << trail;
  }

  /// Everything that is shown now.
  void remember(const Group& group) {
    for (std::size_t i = 1; i <= group.numChildren(); ++i) {
      shown.emplace_back(group.child(i));
      if (const auto* const inner = dynamic_cast<const Group*>(group.child(i))) remember(*inner);
    }
  }
  /// What moves or plays would still be held.
  void expectNothingLeft() {
    advance(1000, 50);
    std::string left;
    for (const Weak<DisplayObject>& one : std::exchange(shown, {})) {
      const Ref<DisplayObject> object = one.lock();
      if (object && object != app().stage.scenes)
        left += std::string(object->kindName()) + " " + object->label() + "\n";
    }
    EXPECT_EQ(left, "") << trail;
    EXPECT_EQ(app().stage.numChildren(), 1U) << trail << app().stage.describe();
  }

  const std::vector<LevelRecord> levels;
  Random dice;
  std::string trail;

 private:
  std::vector<Weak<DisplayObject>> shown;
};

}  // namespace

// Whatever the player, the clock and the rest of the game do in between, the board comes to rest and all is in its
// place.
TEST_F(RandomPlay, NothingIsEverLostOrLeftOver) {
  constexpr int kPlays = 100;
  constexpr double kLongestTimer = 11000;
  const std::size_t timers = app().timers.pendingCount();
  for (int play = 0; play < kPlays && !HasFailure(); ++play) {
    beginSome(play);
    for (int turn = 0; turn < 25; ++turn) {
      happens(0.2) ? drawLong() : drawSome();
      advance(dice.real() * 900, happens(0.5) ? 50 : 17);
      interfere();
      if (happens(0.1)) remember(app().stage);
    }
    touch(TouchPhase::kBegan, someCell());  // a chain may still be open
    touch(TouchPhase::kEnded, someCell());
    ASSERT_TRUE(rest()) << trail << "\n" << describe();
    ASSERT_EQ(faults(), "") << trail << "\n" << describe();
    if (happens(0.5)) drawSome(), advance(dice.real() * 900, 50);
    remember(app().stage);
    grid->stop();
    grid->clear();
    expectEmptyBoard();
    std::exchange(grid, {})->destroy();
    expectNothingLeft();
  }
  advance(kLongestTimer, 50);
  EXPECT_EQ(app().timers.pendingCount(), timers);
  EXPECT_THAT(takePrinted(), IsEmpty()) << trail;
}
