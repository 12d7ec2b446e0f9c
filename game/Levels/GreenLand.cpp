// The green land: levels 58 to 75.

#include "LevelDesign.h"

using enum GoalKind;

namespace {

// 58. A present tied with a ribbon of lumps: open it, let the pills out, wipe off the ooze inside.
constexpr GridLayout Grid58 = layout(
    "dlldlld"
    "ddlLldd"
    "eeeLeee"
    "apeLepa"
    "aaaLaaa"
    "LLLLLLL"
    "aaaLaaa"
    "eeeLeee"
    "eeeLeee");
constexpr GridLayout Ooze58 = layout(
    "_______"
    "_______"
    "_______"
    "OOOOOOO"
    "O__O__O"
    "OOOOOOO"
    "O__O__O"
    "O__O__O"
    "_OOOOO_");
LevelRecord level58() {
  return {.moves = 20,
          .threeStarsScore = 16000,
          .gridConfiguration = &Grid58,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze58},
          .waves = {{.blocks = {kBlue, kRed, kOrange, kPurple}}},
          .tutorial = explained("Lumps, nursepills and ooze in one present: open it and wipe it clean!")};
}

// 59. A mirror: the same picture on both sides of the glass; only the whites shoot through it, so make some and use
// them.
constexpr GridLayout Grid59 = layout(
    "cbdcdbc"
    "ddbObdd"
    "dadOdad"
    "ccaOacc"
    "bdaOadb"
    "dbdOdbd"
    "bcaOacb"
    "acaOaca"
    "cdcdcdc");
LevelRecord level59() {
  return {.moves = 30,
          .threeStarsScore = 17500,
          .gridConfiguration = &Grid59,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kBlue, 30}, {kGreen, 30}, {kWhite, 10}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange}}}};
}

// 60. A maze of lumps with pills in its chambers: find the cheapest way down for each of them.
constexpr GridLayout Grid60 = layout(
    "bpcpcpb"
    "bllcllb"
    "abeleba"
    "LeLlLeL"
    "aepbpea"
    "cllbllc"
    "cpaLapc"
    "LaLlLaL"
    "eabebae");
LevelRecord level60() {
  return {.moves = 21,
          .threeStarsScore = 15500,
          .gridConfiguration = &Grid60,
          .type = kGoalCollect,
          .goalParams = {.amount = 6},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kPurple}}}};
}

// 61. Fireworks behind the gate: white rays burst from the middle, and more whites fall like sparks.
constexpr GridLayout Grid61 = layout(
    "eeegeee"
    "geegeeg"
    "fgegegf"
    "ffgdgff"
    "gggdggg"
    "ffgdgff"
    "fgegegf"
    "geegeeg"
    "eeegeee");
LevelRecord level61() {
  return {.moves = 26,
          .threeStarsScore = 27000,
          .gridConfiguration = &Grid61,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kWhite, 50}}},
          .waves = {{.blocks = {kRed, kOrange, kPurple, kAqua}, .blockChances = {{.number = {kWhite}, .freq = 14}}}},
          .savedInfos = LevelProgress::closedGate(1000)};
}

// 62. A kite with a tail: there is little room in it, so look at the shapes before the first link.
constexpr GridLayout Grid62 = layout(
    "OOdadOO"
    "OccdccO"
    "bbcacbb"
    "dbdadbd"
    "OacacaO"
    "OOdddOO"
    "OOOaOOO"
    "OObdbOO"
    "OOObOOO");
LevelRecord level62() {
  return {.moves = 25,
          .threeStarsScore = 16500,
          .gridConfiguration = &Grid62,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kShapeV, 6}, {kShapeL, 6}, {kLineOfFour, 2}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange}}}};
}

// 63. A tortoise has crept through ooze: lift the plates of its shell and wash what is below.
constexpr GridLayout Grid63 = layout(
    "OOfffOO"
    "OfffffO"
    "fLlLlLf"
    "fldldlf"
    "OLdcdLO"
    "fldldlf"
    "fLlLlLf"
    "OOLLLOO"
    "OOOfOOO");
constexpr GridLayout Ooze63 = layout(
    "_______"
    "_______"
    "_OOOOO_"
    "_OOOOO_"
    "_OOOOO_"
    "_OOOOO_"
    "_OOOOO_"
    "__OOO__"
    "_______");
LevelRecord level63() {
  return {.moves = 23,
          .threeStarsScore = 15000,
          .gridConfiguration = &Grid63,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze63},
          .waves = {{.blocks = {kBlue, kRed, kOrange, kPurple, kAqua}}}};
}

// 64. A staircase: the further right a pill comes down, the longer is its way, so look after those first.
constexpr GridLayout Grid64 = layout(
    "fffabba"
    "apabfae"
    "bbapebb"
    "Oebfapa"
    "OObffea"
    "OOOaafa"
    "OOOOebb"
    "OOOOOeb"
    "OOOOOOb");
LevelRecord level64() {
  return {.moves = 29,
          .threeStarsScore = 23000,
          .gridConfiguration = &Grid64,
          .type = kGoalCollect,
          .goalParams = {.amount = 7},
          .waves = {{.blocks = {kBlue, kGreen, kPurple, kAqua},
                     .blockChances = {{.number = {kPill}, .freq = 4}},
                     .blockLimits = {{kPill, {.minCount = 2}}}}}};
}

// 65. A thunderstorm: whites pour out of the cloud round a flash of lumps; send them sideways to break it.
constexpr GridLayout Grid65 = layout(
    "aggggga"
    "ggggggg"
    "aeaeLea"
    "aeaLaea"
    "aeLLLea"
    "aeaeLea"
    "aeaLaea"
    "aeLeaea"
    "aLaeaea");
LevelRecord level65() {
  return {.moves = 27,
          .threeStarsScore = 22500,
          .gridConfiguration = &Grid65,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kWhite, 28}, {kAqua, 20}}},
          .waves = {{.blocks = {kBlue, kGreen, kOrange, kPurple, kAqua},
                     .blockChances = {{.number = {kWhite}, .freq = 12}}}}};
}

// 66. An hourglass: all that falls below comes through a neck of one cell; its first nine grains make a blaster.
constexpr GridLayout Grid66 = layout(
    "cbcacbc"
    "acaaaca"
    "OdddddO"
    "OOdddOO"
    "OOOdOOO"
    "OOaaaOO"
    "OcdcdcO"
    "bdbcbdb"
    "cbdcdbc");
LevelRecord level66() {
  return {.moves = 27,
          .threeStarsScore = 24500,
          .gridConfiguration = &Grid66,
          .goalParams = {.score = 20000},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange}}}};
}

// 67. A windmill: four sails of hard lumps turn over a red tower; every shape counts, none may be wasted.
constexpr GridLayout Grid67 = layout(
    "LaaaaaL"
    "aLaaaLa"
    "aaLaLaa"
    "aaacaaa"
    "aaLcLaa"
    "aLcccLa"
    "LacccaL"
    "aacccaa"
    "bcccccb");
LevelRecord level67() {
  return {.moves = 27,
          .threeStarsScore = 20000,
          .gridConfiguration = &Grid67,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kShapeV, 5}, {kShapeL, 5}, {kLineOfFour, 3}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kPurple}}}};
}

// 68. A fountain of pills: they spring up in the middle and rain down on all sides.
constexpr GridLayout Grid68 = layout(
    "bppbppb"
    "pafpfap"
    "pffpffp"
    "bfapafb"
    "baafaab"
    "fbfffbf"
    "fffffff"
    "OfffffO"
    "OOOfOOO");
LevelRecord level68() {
  return {.moves = 27,
          .threeStarsScore = 34400,
          .gridConfiguration = &Grid68,
          .type = kGoalCollect,
          .goalParams = {.amount = 16},
          .waves = {{.blocks = {kBlue, kGreen, kAqua},
                     .blockChances = {{.number = {kPill}, .freq = 14}},
                     .blockLimits = {{kPill, {.minCount = 5}}}}}};
}

// 69. A snail's shell: the ooze winds to its middle; break the wall where it saves the most steps.
constexpr GridLayout Grid69 = layout(
    "fdbdbdf"
    "dllllld"
    "blebelb"
    "blblblb"
    "bldlllb"
    "cldddec"
    "clllllc"
    "bbbcbbb"
    "cbdddbc");
constexpr GridLayout Ooze69 = layout(
    "_______"
    "_______"
    "__OOO__"
    "__O_O__"
    "__O____"
    "__OOOOO"
    "______O"
    "OOOOOOO"
    "_______");
LevelRecord level69() {
  return {.moves = 20,
          .threeStarsScore = 13500,
          .gridConfiguration = &Grid69,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze69},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kPurple, kAqua}}}};
}

// 70. A butterfly: each of its four wings is one link of nine, and every nine makes a blaster against its body of
// lumps.
constexpr GridLayout Grid70 = layout(
    "ddacadd"
    "dedLded"
    "dddLddd"
    "addLdda"
    "cfeLefc"
    "feeLeef"
    "eedLdee"
    "eeeLeee"
    "aecfcea");
LevelRecord level70() {
  return {.moves = 29,
          .threeStarsScore = 22500,
          .gridConfiguration = &Grid70,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kPurple, 36}, {kOrange, 36}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kPurple, kAqua}}}};
}

// 71. A crossword: between its walls there is room for lines and corners only.
constexpr GridLayout Grid71 = layout(
    "dcdcdcd"
    "abbcbba"
    "aOaOaOa"
    "abacaba"
    "bOdOdOb"
    "babcbab"
    "aOaOaOa"
    "cacbcac"
    "abbcbba");
LevelRecord level71() {
  return {.moves = 25,
          .threeStarsScore = 15000,
          .gridConfiguration = &Grid71,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kLineOfThree, 5}, {kLineOfFour, 3}, {kShapeL, 5}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange}}}};
}

// 72. A tower with prisoners on two floors: break the sills of its windows and let all of them down.
constexpr GridLayout Grid72 = layout(
    "bObObOb"
    "fddcddf"
    "dpcpcpd"
    "clflflc"
    "dddbddd"
    "bpfpfpb"
    "dLcLcLd"
    "cfcbcfc"
    "fcbObcf");
LevelRecord level72() {
  return {.moves = 26,
          .threeStarsScore = 21500,
          .gridConfiguration = &Grid72,
          .type = kGoalCollect,
          .goalParams = {.amount = 6},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kAqua}}}};
}

// 73. A golden crown on its cushion: everything comes in over its points, and three kinds are asked for at once.
constexpr GridLayout Grid73 = layout(
    "aOOcOOa"
    "dOdddOd"
    "ddddddd"
    "dgdcdgd"
    "ddddddd"
    "fbfbfbf"
    "bfbfbfb"
    "fbfbfbf"
    "bfbfbfb");
LevelRecord level73() {
  return {.moves = 28,
          .threeStarsScore = 27500,
          .gridConfiguration = &Grid73,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kBlue, 31}, {kRed, 30}, {kWhite, 16}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kAqua}}}};
}

// 74. The last fireworks: three colours, rings of one kind, and blasters without end.
constexpr GridLayout Grid74 = layout(
    "ccccccc"
    "cdddddc"
    "cdeeedc"
    "cdegedc"
    "cdegedc"
    "cdegedc"
    "cdeeedc"
    "cdddddc"
    "ccccccc");
LevelRecord level74() {
  return {.moves = 19,
          .threeStarsScore = 48000,
          .gridConfiguration = &Grid74,
          .goalParams = {.score = 40000},
          .waves = {{.blocks = {kRed, kOrange, kPurple}}}};
}

// 75. The great zIbb weeps under stone and ooze: its hair is the first blaster; open its eyes, dry its tears, free its
// smile.
constexpr GridLayout Grid75 = layout(
    "OeeeeeO"
    "ceeeeec"
    "cLLdLLc"
    "cLgbgLc"
    "cpblbpc"
    "adalada"
    "LaaeaaL"
    "OLeceLO"
    "OOLLLOO");
constexpr GridLayout Ooze75 = layout(
    "_OOOOO_"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "_OOOOO_"
    "__OOO__");
LevelRecord level75() {
  return {.moves = 28,
          .threeStarsScore = 19500,
          .gridConfiguration = &Grid75,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze75},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kPurple}}},
          .tutorial = explained("The great zIbb is ill. Open its eyes, dry its tears, bring back its smile!")};
}

}  // namespace

std::vector<LevelRecord> greenLand() {
  return {level58(), level59(), level60(), level61(), level62(), level63(), level64(), level65(), level66(),
          level67(), level68(), level69(), level70(), level71(), level72(), level73(), level74(), level75()};
}
